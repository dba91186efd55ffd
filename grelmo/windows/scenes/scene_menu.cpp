/*
 * Builds menu entries that act on whichever scene is current when they are clicked, not when the
 * menu was filled. Each entry goes through Add, which wraps its command in the same steps: check
 * the lock, look up the scene, run the command. Only a command that returns true leads to a new
 * layout and marks the project as modified, so a command must return false when it was cancelled
 * or refused.
 */
#include "grelmo/windows/scenes/scene_menu.h"

#include <QMenu>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/custom_color_button.h"

namespace {

// While a box is open another project may be opened from outside, so the scene is asked for again afterwards.

bool Rename(CScenesWnd &panel, CMatrixScene &scene) {
    const QString name = AskText(&panel, Translate(Text::Rename), Translate(Text::Name) + " :", scene.name);
    if (name.isEmpty() || !panel.CurrentScene()) {
        return false;
    }
    panel.CurrentScene()->name = name;
    return true;
}

bool Remove(CScenesWnd &panel, CMatrixScene &scene) {
    // The list is put together before the box opens, while the scene is sure to exist. Trimming
    // drops the line break that would be left when no time line uses it.
    QString things = NameThings({}, {scene.name});
    if (TimeLineFace *timeLine = GetMainWnd().timeLine) {
        things = (things + '\n' + timeLine->UsesOf(scene)).trimmed();
    }
    if (!AskToRemove(&panel, things) || !panel.CurrentScene()) {
        return false;
    }
    if (GetProject()->editing.RemoveScene(panel.Selected())) {
        return true;
    }
    ShowInformation(&panel, Translate(Text::Warning), Translate(Text::StopAllButtonsFirst));
    return false;
}

// Takes the preview from what plays, if the scene does, and otherwise from its first layer. Either
// way the project counts as changed.
bool UpdatePreview(CScenesWnd &, CMatrixScene &scene) {
    if (GetProject()->playback.IsScenePlaying(scene)) {
        GetProject()->choices.UpdatePlayingPreview(scene);
    } else {
        scene.SetPreviewFromFirstLayer();
    }
    return true;
}

bool SwitchSound(CScenesWnd &, CMatrixScene &scene) {
    auto *shader = dynamic_cast<CShaderEffect *>(scene.layers.First());
    if (shader) {
        shader->SetSound(!shader->UsesSound());
        GetProject()->choices.SyncSceneSound(scene);
    }
    // The pointer turns into false when the first layer is no shader, so nothing is marked as
    // modified then.
    return shader;
}

void Check(QAction *entry, bool on) {
    entry->setCheckable(true);
    entry->setChecked(on);
}

}  // namespace

QAction *CSceneMenu::Add(QMenu &to, SkinPicture icon, const QString &text, LockFeature lock, const Command &command) {
    // Lock and command are copied because this object is gone when the entry is clicked. With the
    // panel as context, the connection ends when the panel does.
    return to.addAction(CSkinManager::Picture(icon), text, &panel, [&scenes = panel, lock, command] {
        if (GetMainWnd().Lock().CheckLock(lock) && scenes.CurrentScene() && command(scenes, *scenes.CurrentScene())) {
            scenes.Relayout();
            GetMainWnd().SetModified();
        }
    });
}

void CSceneMenu::AddTriggersAndPreview() {
    Add(menu, Icon24::Triggers, Translate(Text::Triggers), kLockEditButtons,
        [](CScenesWnd &scenes, CMatrixScene &scene) {
            return GetMainWnd().Triggers().EditTrigger(scene.triggers, &scenes);
        });
    Add(menu, Icon16::Refresh, Translate(Text::Preview), kLockEditButtons, UpdatePreview);
}

void CSceneMenu::AddRenameAndDuplicate() {
    Add(menu, Icon16::Rename, Translate(Text::Rename), kLockEditButtons, Rename);
    Add(menu, Icon16::Copy, Translate(Text::Duplicate), kLockAddButtons, [](CScenesWnd &scenes, CMatrixScene &) {
        const bool added = GetProject()->editing.DuplicateScene(scenes.Selected());
        scenes.ShowAdded();
        return added;
    });
}

void CSceneMenu::AddRemove() {
    Add(menu, Icon16::Remove, Translate(Text::Remove), kLockAddButtons, Remove);
}

void CSceneMenu::AddBeatOrSound() {
    // Needs a current scene when the menu is filled; its first layer may still be null.
    const CEffect *layer = panel.CurrentScene()->layers.First();
    if (const auto *shader = dynamic_cast<const CShaderEffect *>(layer); shader && shader->IsSoundShader()) {
        Check(Add(menu, {}, Translate(Text::Sound), kLockEditButtons, SwitchSound), shader->UsesSound());
    }
    if (!layer || !layer->CanStepOnBeat()) {
        return;
    }
    QMenu &modes = *menu.addMenu(CSkinManager::Picture(Icon32::Beat), Translate(Text::BeatMode));
    const QString names[] = {Translate(Text::None), Translate(Text::Steps), Translate(Text::Fade),
                             Translate(Text::CompleteFade)};
    // The loop number is cast to BeatMode, so the names must stand in the order of that enum. A
    // layer that isn't a step effect is offered the modes up to Beat only.
    for (int i = 0; i <= int(layer->IsStepEffect() ? BeatMode::FullFadeOnBeat : BeatMode::Beat); ++i) {
        const auto choose = [mode = BeatMode(i)](CScenesWnd &, CMatrixScene &scene) {
            // The first layer is looked up again, as it may have been replaced since the menu was
            // filled. Only the mode is captured.
            if (CEffect *first = scene.layers.First()) {
                first->beatMode = mode;
                GetProject()->choices.SyncSceneBeatMode(scene);
            }
            return true;
        };
        Check(Add(modes, {}, names[i], kLockEditButtons, choose), layer->beatMode == BeatMode(i));
    }
}

void CSceneMenu::AddDisplay(CCustomColorButton &face) {
    // It names what it switches to, as in the colour window.
    Add(menu, {}, Translate(Text::Display) + " : " + Translate(face.ShowsPalette() ? Text::ColorPicker : Text::Palette),
        kLockEditButtons, [&face](CScenesWnd &, CMatrixScene &) {
            face.SwitchColorDisplay();
            // Which display the face shows is no change to the project, so the layout and the
            // modified mark are left alone.
            return false;
        });
}
