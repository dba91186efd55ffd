/*
 * Moves scenes, transitions, selections and trigger buttons between the project content and XML.
 * The templates that take an io name attributes and limits once, and run with an AttributeReader
 * to load or an AttributeWriter to save, so both directions stay in step. The current element of
 * the file is state shared by all these functions: code that adds children has to go back before
 * it writes more to the parent. Trigger entries refer to scenes and transitions by their place in
 * the lists, so those lists have to be read before the trigger buttons.
 */
#include "grelmo/project/file/sections.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/project/output/universe_store.h"

// Scenes, transitions, selections and trigger buttons.

namespace {

constexpr int kFarthestCell = 10'000;  // of a panel
constexpr int kMostCells = 100;        // of a transition

// Kept apart from ForLook because scenes and transitions take their place from the file just when
// it is opened, while the look of a scene is read on an import too.
template <class Io, class Button>
void ForPlace(const Io &io, Button &button) {
    io("VNPosX", button.column, -1, kFarthestCell);
    io("VNPosY", button.row, -1, kFarthestCell);
}

// Carries the stored values alone. After reading, the caller has to run UpdatePicture on the look,
// once size, colour and picture are in.
template <class Io, class Look>
void ForLook(const Io &io, Look &look) {
    io("VNButtonSize", look.size, 0);
    io("VNDisplayClr", look.color);
    io("VNDefaultButPic", look.defaultPicture);
    io.Optional("VNButPic", look.picture);
}

template <class Io, class Transition>
void ForTransitionKind(const Io &io, Transition &transition) {
    // The family goes first, because the limit of the kind depends on it: in a family of 5 kinds,
    // the kind may run from 0 to 4.
    io("VNFamily", transition.family, TransitionFamily::Circles);
    io("Type", transition.kind, 0, KindCount(transition.family) - 1);
    io("VNParam", transition.number, 1, kMostCells);
}

template <class Io, class Transition>
void ForTransitionTime(const Io &io, Transition &transition) {
    io.Time("VNDuration", transition.duration);
    io("VNREVERSE", transition.reverse);
}

// ForLook doesn't fit here: the colour belongs to the selection itself and not to its button, and
// no picture is stored.
template <class Io, class Selection>
void ForSelection(const Io &io, Selection &selection) {
    io("VNName", selection.name);
    io("VNShape", selection.shape, CMatrixSelection::kOwnShape);
    ForPlace(io, selection.button);
    io("VNButtonSize", selection.button.size, 0);
    io("VNDisplayClr", selection.color);
    io("VNDisplayName", selection.showName);
}

// Appends to the layers that the scene already has, so ReadScene empties them before. An effect
// whose type MakeEffect can't build is skipped, and the layers after it move up.
void ReadLayers(CProjectXml &file, CMatrixScene &scene) {
    file.ForEachIn("VNEffects", "VNEffect", [&] {
        int number = int(EffectType::None);
        file.ReadInt("Type", number);
        if (EffectType(number) == EffectType::BlackOut) {
            // Either branch has to leave the new layer at the end of the list, since Load below
            // goes to the last one.
            scene.AddBlackOutLayer();
        } else if (std::unique_ptr<CEffect> effect = MakeEffect(EffectType(number))) {
            scene.layers.push_back(std::move(effect));
        } else {
            return;
        }
        scene.layers.back()->Load(file);
    });
}

// Empty slots and layers of type None aren't stored, so gaps close: colour, empty, black-out is
// written as two effects and comes back as layers 0 and 1. They are counted first because the list
// element takes its count when it is made, and with none there is no list.
void WriteLayers(CProjectXml &file, ElementRef element, const CMatrixScene &scene) {
    const auto isEffect = [](const auto &layer) { return layer && layer->type != EffectType::None; };
    const auto count = int(std::count_if(scene.layers.begin(), scene.layers.end(), isEffect));
    if (count == 0) {
        return;
    }
    const ElementRef list = file.AddList(element, "VNEffects", count);
    for (const auto &layer : scene.layers) {
        if (isEffect(layer)) {
            // Saving the layer before may have moved the current element, so each one starts from
            // the list again.
            file.GoTo(list);
            layer->Save(file);
        }
    }
}

std::unique_ptr<CMatrixScene> ReadScene(CProjectXml &file, Reading reading) {
    // Stays an ordinary scene if the file gives no type. Any type besides the two below yields
    // null, and ReadScenes leaves that scene out.
    int type = int(SceneType::Scene);
    file.ReadInt("Type", type);
    if (SceneType(type) != SceneType::Scene && SceneType(type) != SceneType::ColorControl) {
        return nullptr;
    }
    auto scene =
        SceneType(type) == SceneType::Scene ? std::make_unique<CMatrixScene>() : CMatrixScene::MakeColorControl();
    const AttributeReader io{file};
    io("VNName", scene->name);
    io("VNIntensity", scene->intensity, 0, kFullIntensity);
    ForLook(io, scene->look);
    scene->look.UpdatePicture();
    scene->triggers.Load(file);
    // An import keeps the place that a new scene has, and takes no static levels over.
    if (reading == Reading::Open) {
        ForPlace(io, scene->look);
        file.ForEachIn("VNStaticLevels", "VNStaticLevel", [&] {
            // Longer data is cut to one universe; shorter data is kept at its length.
            if (QByteArray levels; file.ReadDecimalBytes("VNDmxBuffer", levels)) {
                scene->staticLevels.push_back(levels.left(kUniverseChannels));
            }
        });
    }

    // The layers a new scene is made with are taken out, or those of the file would be added
    // behind them. They are kept for a colour control that finds no usable layer in the file.
    EffectLayers ofNewScene = std::exchange(scene->layers, {});
    ReadLayers(file, *scene);
    // A colour control has exactly one layer, and that is a colour effect. Colour followed by
    // black-out keeps the colour; black-out followed by colour is dropped altogether, and the
    // layers of the new scene come back. The resize then cuts off what is left behind the first.
    if (scene->IsColorControl()) {
        const CEffect *first = scene->layers.First();
        if (!first || first->type != EffectType::Color) {
            scene->layers = std::move(ofNewScene);
        }
        scene->layers.resize(1);
    } else if (scene->layers.empty()) {
        // An ordinary scene has at least one slot, even if it is empty. WriteLayers leaves such a
        // slot out again.
        scene->layers.emplace_back();
    }
    return scene;
}

void ReadTriggerEntry(CProjectXml &file, const ProjectContent &content, CTriggerEntry &entry) {
    AttributeReader{file}("Type", entry.type, CTriggerEntry::Type::StartAndStop);
    entry.scene = ReadReference(file, "VNScene", content.scenes);
    entry.fadeIn = ReadReference(file, "VNFadeIn", content.transitions);
    entry.fadeOut = ReadReference(file, "VNFadeOut", content.transitions);
    if (!content.layout.is3D) {
        // In 3D no selection is stored for an entry, which keeps the one that AddEntry was given.
        ReadSelectionChild(file, entry.selection);
    }
}

void WriteTriggerEntry(CProjectXml &file, const ProjectContent &content, const CTriggerEntry &entry) {
    // A negative index means that the entry refers to nothing in that list, such as no fade. The
    // attribute is then left out instead of storing the number.
    const auto writeIndex = [&file](const char *name, int index) {
        if (index >= 0) {
            file.WriteInt(name, index);
        }
    };
    file.WriteInt("Type", int(entry.type));
    writeIndex("VNScene", content.scenes.IndexOf(entry.scene));
    writeIndex("VNFadeIn", content.transitions.IndexOf(entry.fadeIn));
    writeIndex("VNFadeOut", content.transitions.IndexOf(entry.fadeOut));
    if (!content.layout.is3D) {
        WriteSelectionChild(file, entry.selection);
    }
}

}  // namespace

void ReadScenes(CProjectXml &file, OwnedList<CMatrixScene> &scenes, Reading reading) {
    file.ForEachIn("VNScenes", "VNScene", [&] {
        if (std::unique_ptr<CMatrixScene> scene = ReadScene(file, reading)) {
            scenes.Append(std::move(scene));
        }
    });
}

void WriteScene(CProjectXml &file, const CMatrixScene &scene) {
    // Remembered as the parent of the two lists below. The scene's own attributes have to be
    // written before those, as adding list elements moves the current element away.
    const ElementRef element = file.CurrentElement();
    const AttributeWriter io{file};
    io("VNName", scene.name);
    ForPlace(io, scene.look);
    io("Type", int(scene.type));
    io("VNIntensity", scene.intensity);
    ForLook(io, scene.look);
    scene.triggers.Save(file);
    if (!scene.staticLevels.empty()) {
        const ElementRef list = file.AddList(element, "VNStaticLevels", int(scene.staticLevels.size()));
        for (const QByteArray &levels : scene.staticLevels) {
            file.AddElement(list, "VNStaticLevel");
            file.WriteDecimalBytes("VNDmxBuffer", levels);
        }
    }
    WriteLayers(file, element, scene);
}

void WriteScenes(CProjectXml &file, const ProjectContent &content) {
    WriteList(file, "VNScenes", "VNScene", content.scenes, [&](const CMatrixScene &scene) { WriteScene(file, scene); });
}

// A transition is appended before its attributes are read, so each element yields one, however
// little it holds, and the indexes agree with the file.
void ReadTransitions(CProjectXml &file, OwnedList<CTransition> &transitions, Reading reading) {
    const AttributeReader io{file};
    file.ForEachIn("VNTransitions", "VNTransition", [&] {
        CTransition &transition = *transitions.Append(std::make_unique<CTransition>());
        io("VNName", transition.name);
        if (reading == Reading::Open) {
            ForPlace(io, transition.button);
        }
        // Before there were families, "Type" meant something else.
        if (file.HasAttribute("VNFamily")) {
            // Without a family the stored kind is ignored too, and the transition keeps the
            // family, kind and number it was made with.
            ForTransitionKind(io, transition);
        }
        ForTransitionTime(io, transition);
        transition.triggers.Load(file);
    });
}

void WriteTransitions(CProjectXml &file, const ProjectContent &content) {
    const AttributeWriter io{file};
    WriteList(file, "VNTransitions", "VNTransition", content.transitions, [&](const CTransition &transition) {
        io("VNName", transition.name);
        ForPlace(io, transition.button);
        ForTransitionKind(io, transition);
        ForTransitionTime(io, transition);
        transition.triggers.Save(file);
    });
}

// There is no Reading to pass, unlike for scenes and transitions: the place of the button is
// always taken from the file.
void ReadSelections(CProjectXml &file, ProjectContent &content) {
    file.ForEachIn("VNSelections", "VNSelection", [&] {
        CMatrixSelection &selection = *content.selections.Append(std::make_unique<CMatrixSelection>());
        ForSelection(AttributeReader{file}, selection);
        selection.triggers.Load(file);
        selection.Load(file);
    });
}

void WriteSelections(CProjectXml &file, const ProjectContent &content) {
    WriteList(file, "VNSelections", "VNSelection", content.selections, [&](const CMatrixSelection &selection) {
        ForSelection(AttributeWriter{file}, selection);
        selection.triggers.Save(file);
        selection.Save(file);
    });
}

void ReadTriggerButtons(CProjectXml &file, ProjectContent &content) {
    const AttributeReader io{file};
    // Taken from the layout once for all buttons, so the layout has to be complete by now. Each
    // entry starts with it, and in a flat project the stored selection is then read over it.
    const CMatrixSelection whole = content.layout.WholeSelection();
    file.ForEachIn("VNTriggerButtons", "VNTriggerButton", [&] {
        CTriggerButtonData &button = *content.triggerButtons.Append(std::make_unique<CTriggerButtonData>());
        io("VNName", button.name);
        ForPlace(io, button.look);
        ForLook(io, button.look);
        button.look.UpdatePicture();
        button.triggers.Load(file);
        file.ForEachIn("VNTriggerGroups", "VNTriggerGroup",
                       [&] { ReadTriggerEntry(file, content, button.AddEntry(whole)); });
        button.timeTrigger.Load(file);
    });
}

void WriteTriggerButtons(CProjectXml &file, const ProjectContent &content) {
    const AttributeWriter io{file};
    WriteList(file, "VNTriggerButtons", "VNTriggerButton", content.triggerButtons,
              [&](const CTriggerButtonData &button) {
                  const ElementRef element = file.CurrentElement();
                  io("VNName", button.name);
                  ForPlace(io, button.look);
                  ForLook(io, button.look);
                  button.triggers.Save(file);
                  const ElementRef list = file.AddList(element, "VNTriggerGroups", int(button.entries.size()));
                  for (const CTriggerEntry &entry : button.entries) {
                      file.AddElement(list, "VNTriggerGroup");
                      WriteTriggerEntry(file, content, entry);
                  }
                  if (button.timeTrigger.hasStart) {
                      // The loop above leaves the last trigger group as the current element, and
                      // the time trigger would end up in there.
                      file.GoTo(element);
                      button.timeTrigger.Save(file);
                  }
              });
}

// For a selection nested in another element, which has a shape and areas but no name, button or
// triggers.
void ReadSelectionChild(CProjectXml &file, CMatrixSelection &selection) {
    file.Within("VNSelection", [&] {
        AttributeReader{file}("VNShape", selection.shape, CMatrixSelection::kOwnShape);
        selection.Load(file);
    });
}

void WriteSelectionChild(CProjectXml &file, const CMatrixSelection &selection) {
    const ElementRef parent = file.CurrentElement();
    file.AddElement("VNSelection");
    file.WriteInt("VNShape", selection.shape);
    selection.Save(file);
    // Callers may go on writing to their own element afterwards, so the position is put back.
    file.GoTo(parent);
}
