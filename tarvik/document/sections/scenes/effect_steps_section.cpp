/*
 * Stores the steps that an effect made as the effect itself, its fixtures and the levels saved
 * with its first step, and computes the steps anew on loading. Writing puts the effect with its
 * fixtures and cells below the step, and the step's levels beside it. Reading follows the same
 * order, then sets the show's selection to the effect's fixtures and hands effect and levels to
 * the show's effectSteps, which fills the scene. Part of the work goes through GetShow() and not
 * through the content passed in, so the current show must be the one being loaded.
 */
#include "tarvik/document/sections/scenes/effect_steps_section.h"

#include <QtCore/QSet>

#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/scenes/scene.h"

namespace {

// An entry without a fixture is written with id -1, not left out, so the entries after it keep
// their places.
int IdOf(const CFixture *fixture) {
    return fixture ? fixture->id : -1;
}

void WriteStepFixtures(CTarvikFile &file, const CStepRenderer &step, const std::function<void()> &breathe) {
    const ElementRef list = file.AddElement("VNStepFixts");
    file.WriteInt("VNNumber", int(step.Writers().size()));
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        const CFixture &fixture = writer.Fixture();
        file.AddElement(list, "VNStepFixt");
        file.WriteInt("VNId", fixture.id);
        // Single channels need universe and address too, as ReadStepFixture finds them by these
        // and not by their id.
        if (fixture.IsChannelRecord()) {
            file.WriteInt("VNUniverse", fixture.Universe());
            file.WriteInt("VNAddress", fixture.Address());
        }
        file.WriteDecimalBytes("VNDmxBuffer",
                               QByteArray(reinterpret_cast<const char *>(writer.Levels()), writer.Count()));
        breathe();
    }
}

/// Null when the show doesn't have the fixture.
CFixture *ReadStepFixture(const CTarvikFile &file, const CFixtureIds &fixtures, QByteArray &levels) {
    // The defaults matter: if universe or address is missing in the file, the channel is looked up
    // with -1.
    int id = 0, universe = -1, address = -1;
    if (!file.ReadInt("VNId", id) || !file.ReadDecimalBytes("VNDmxBuffer", levels)) {
        return nullptr;
    }
    // Ids from 0 up belong to patched fixtures, negative ones to single channels, which the show's
    // patch provides.
    if (id >= 0) {
        return fixtures.Find(id);
    }
    file.ReadInt("VNUniverse", universe);
    file.ReadInt("VNAddress", address);
    return GetShow()->patch.GetChannelFixture(universe, address);
}

/// The effect plays on the cells that were selected when it was made, if it is one of those.
void UseSelectedCells(CEffect &effect) {
    // The cast is valid only after the IsMatrixEffect() check. A matrix effect must already have
    // its matrix here, which ReadEffectStep makes sure of. If no selection matrix results, the
    // effect keeps the one it has.
    if (!effect.IsMatrixEffect() || !static_cast<CMatrixColorEffect &>(effect).appliesToSelection) {
        return;
    }
    if (std::unique_ptr<CMatrix> selected = effect.Matrix()->CreateSelectionMatrix()) {
        effect.SetMatrix(std::move(selected));
    }
}

}  // namespace

void WriteEffectStep(CTarvikFile &file, const CStepRenderer &step, const std::function<void()> &breathe) {
    const ElementRef stepElement = file.CurrentElement();
    file.AddEffect(step.effect->Type());
    step.effect->WriteXml(file);
    file.SelectEffect();
    WriteEffectFixtures(file, *step.effect, breathe);
    // The effect's fixtures went below VNEffect, but VNStepFixts belongs directly below the step,
    // where ReadStepFixtures looks for it.
    file.GoTo(stepElement);
    WriteStepFixtures(file, step, breathe);
    file.GoTo(stepElement);
}

void ReadStepFixtures(CTarvikFile &file, CStepRenderer &step, const CFixtureIds &fixtures) {
    if (!file.SelectElement("VNStepFixts")) {
        return;
    }
    // A fixture gets one writer per step. If it occurs twice in the file, the first levels count
    // and the later ones are skipped.
    QSet<const CFixture *> taken;
    for (int i = 0; file.SelectElement("VNStepFixt", i); ++i) {
        QByteArray levels;
        CFixture *fixture = ReadStepFixture(file, fixtures, levels);
        if (fixture && !taken.contains(fixture)) {
            taken.insert(fixture);
            step.AddWriter(*fixture, reinterpret_cast<const quint8 *>(levels.constData()), levels.size());
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

std::unique_ptr<CEffect> ReadEffect(CTarvikFile &file) {
    if (!file.SelectElement("VNEffect")) {
        return nullptr;
    }
    const ElementRef element = file.CurrentElement();
    int type = 0;
    file.ReadInt("VNEType", type);
    std::unique_ptr<CEffect> effect = CreateEffect(type);
    if (effect) {
        effect->ReadXml(file);
    }
    // ReadXml may have moved the cursor. With an effect it ends on VNEffect, so that the caller
    // can read fixtures or static levels below it; for an unknown type it goes back up, as if
    // there had been no element.
    file.GoTo(element);
    if (!effect) {
        file.SelectElement("..");
    }
    return effect;
}

void ReadEffectStep(CTarvikFile &file, CScene &scene, const ShowContent &content, const CFixtureIds &fixtures) {
    const ElementRef stepElement = file.CurrentElement();
    std::unique_ptr<CEffect> effect = ReadEffect(file);
    if (effect) {
        ReadEffectFixtures(file, *effect, content, fixtures);
    }
    file.GoTo(stepElement);
    // A preset makes no steps here, and a matrix effect can't be computed without a matrix, for
    // example when the stored id led to none. The cursor is back on the step by now, so returning
    // is enough.
    const bool canPlay =
        effect && effect->Type() != EffectType::Preset && (!effect->IsMatrixEffect() || effect->Matrix());
    if (!canPlay) {
        return;
    }
    // The selection comes first: UseSelectedCells may replace the matrix by one made of the
    // selected cells. This changes the selection of the whole show, not just of this scene.
    GetShow()->selection.SelectEffectFixtures(*effect);
    UseSelectedCells(*effect);
    // A scene that exists only to carry the step with the stored levels. It is declared before
    // `under` and so outlives it.
    CScene stored{QString()};
    CStepRenderer under(stored);
    ReadStepFixtures(file, under, fixtures);
    // The steps go in at the end: with 4 steps in the scene, the position passed is 4.
    GetShow()->effectSteps.ComputeEffect(std::move(effect), scene, scene.steps.Count(), &under);
}

void WriteEffectFixtures(CTarvikFile &file, const CEffect &effect, const std::function<void()> &breathe) {
    const ElementRef element = file.CurrentElement();
    if (const CMatrix *matrix = effect.Matrix()) {
        file.AddElement(element, "VNEMatrix");
        file.WriteInt("VNMatrixId", matrix->id);
        file.WriteBool("VNVirtualMatrix",
                       effect.IsMatrixEffect() && static_cast<const CMatrixColorEffect &>(effect).appliesToSelection);
    }
    const ElementRef fixtures = file.AddElement(element, "VNEFixts");
    file.WriteInt("VNNumber", int(effect.fixtures.size()));
    for (const EffectFixture &entry : effect.fixtures) {
        file.AddElement(fixtures, "VNEFixt");
        file.WriteInt("VNId", IdOf(entry.fixture));
        file.WriteBool("VNESel", entry.enabled);
        breathe();
    }
    const ElementRef cells = file.AddElement(element, "VNEBeamFixts");
    file.WriteInt("VNNumber", int(effect.cells.size()));
    for (const EffectCell &cell : effect.cells) {
        file.AddElement(cells, "VNEBeamFixt");
        file.WriteInt("VNId", IdOf(cell.fixture));
        file.WriteInt("VNBeamIndex", cell.head);
        file.WriteBool("VNESel", cell.enabled);
        breathe();
    }
    file.GoTo(element);
}

void ReadEffectFixtures(CTarvikFile &file, CEffect &effect, const ShowContent &content, const CFixtureIds &fixtures) {
    // The effect may come with fixtures, as the clones in ReadPlayingEffects do; without clearing,
    // the stored entries would be added to them.
    effect.ClearFixtures();
    if (file.SelectElement("VNEMatrix")) {
        int id = -1;
        if (file.ReadInt("VNMatrixId", id)) {
            effect.SetMatrix(content.allFixturesGroup->FindMatrix(id));
        }
        if (effect.IsMatrixEffect()) {
            file.ReadBool("VNVirtualMatrix", static_cast<CMatrixColorEffect &>(effect).appliesToSelection);
        }
        file.SelectElement("..");
    }
    if (file.SelectElement("VNEFixts")) {
        for (int i = 0; file.SelectElement("VNEFixt", i); ++i) {
            int id = -1;
            EffectFixture entry;
            if (file.ReadInt("VNId", id) && file.ReadBool("VNESel", entry.enabled)) {
                entry.fixture = fixtures.Find(id);
                // An entry whose fixture isn't found stays in the list, but disabled. Only an
                // entry with a missing attribute is dropped.
                entry.enabled &= entry.fixture != nullptr;
                effect.fixtures.push_back(entry);
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
    if (file.SelectElement("VNEBeamFixts")) {
        for (int i = 0; file.SelectElement("VNEBeamFixt", i); ++i) {
            int id = -1;
            EffectCell cell;
            if (file.ReadInt("VNId", id) && file.ReadInt("VNBeamIndex", cell.head) &&
                file.ReadBool("VNESel", cell.enabled)) {
                cell.fixture = fixtures.Find(id);
                // A fixture with 4 selectable cells takes heads 0 to 3. Head 4, a negative head or
                // an unknown fixture gives a default cell in the same place, so the cells after it
                // aren't shifted.
                if (!cell.fixture || cell.head < 0 || cell.head >= cell.fixture->selectedCells.size()) {
                    cell = {};
                }
                effect.cells.push_back(cell);
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
}
