/*
 * Turns a colour, or one component of it, into channel levels of fixtures and stores them where
 * the user is editing. The Set calls for a selection pack the work into three callbacks, for the
 * layer, the effect scene and the steps, and CEditLevels::Apply decides which of them run. Record
 * and Release go channel by channel through CEditLevels and need FinishRecording at the end to
 * refresh the output. SetFixtureColor writes a single head and leaves refresh and undo to
 * FinishDrawing, so many heads can be drawn as one edit.
 */
#include "tarvik/document/editing/color_edit.h"

#include <QtCore/QScopedValueRollback>

#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"

namespace {

// The same value as kAllComponents, and negative like an invalid index, so the methods that take a
// head from outside must refuse negative numbers before they pass it on.
constexpr int kAllHeads = -1;
constexpr int kAllComponents = -1;
constexpr int kWhite = 3;

const QString kUndoName = QStringLiteral("Color");

// Null for a head that this profile doesn't have: a selection can mix fixtures with one head and
// with many, and the callers then skip the fixture. The pointer leads into the profile's own
// table.
const ColorHead *FindHead(const CFixture &fixture, int head, Heads heads) {
    const auto &all = fixture.profile->ColorHeads(heads);
    return head >= 0 && size_t(head) < all.size() ? &all[size_t(head)] : nullptr;
}

/// Calls use(channel, isFine) for the channels that the components of one head, or of all, have.
template <class Use>
void ForEachChannel(const CFixture &fixture, int head, int component, Heads heads, Use use) {
    const ProfileTables &tables = fixture.profile->tables;
    const auto useSlot = [&](const ChannelSlot &slot) {
        if (slot.channel) {
            use(*slot.channel, false);
        }
        // A fine channel may be in the table while the profile doesn't treat its heads as 16 bit;
        // then it is left alone.
        if (slot.fine && tables.heads16Bit) {
            use(*slot.fine, true);
        }
    };
    // A head number beyond the table matches no entry, so use isn't called and the fixture stays
    // as it is.
    const auto &all = fixture.profile->ColorHeads(heads);
    for (size_t i = 0; i < all.size(); ++i) {
        if (head != kAllHeads && size_t(head) != i) {
            continue;
        }
        for (int c = 0; c < kWhite; ++c) {
            if (component == c || component == kAllComponents) {
                useSlot(all[i].color[size_t(c)]);
            }
        }
        // White lies outside the three-colour array and needs the profile's flag too. Without it,
        // component 3 reaches no channel.
        if (tables.headsHaveWhite && (component == kWhite || component == kAllComponents)) {
            useSlot(all[i].white);
        }
    }
}

// kAllComponents fails this test, so a caller can't set red, green, blue and white to one level by
// passing -1.
bool IsComponent(int component) {
    return component >= 0 && component <= kWhite;
}

/// Fixtures that mix in different ways are given red, green and blue together.
ColorModel ConversionFor(const CShow &show, const CFixture &fixture) {
    const bool isRgb = ColorModel(show.Content().selectionInfo.colorMode) == ColorModel::Rgb;
    return isRgb ? fixture.profile->tables.colorModel : ColorModel::Rgb;
}

// Takes the colour by value because the conversion works in place; the caller's colour has to stay
// unconverted for the next fixture, which may mix in another way.
HeadColor ColorFor(const CShow &show, const CFixture &fixture, HeadColor color) {
    ConvertToModel(ConversionFor(show, fixture), color.c1, color.c2, color.c3);
    return color;
}

// The counterpart of ColorFor for a single component. On a CMY fixture with the selection in RGB
// mode, a red of 200 is stored as a cyan of 255 - 200 = 55. White isn't part of the colour model
// and keeps its level, as does any component when no conversion to CMY applies.
quint8 LevelFor(const CShow &show, const CFixture &fixture, int component, quint8 level) {
    return component != kWhite && ConversionFor(show, fixture) == ColorModel::Cmy ? quint8(255 - level) : level;
}

}  // namespace

// Cell colours are refused while an effect drives the colour; other kinds of heads still go
// through. The callbacks hold references to the caller's arguments, which works because
// CEditLevels::Apply runs them before it returns and doesn't store them.
void CColorEdit::Apply(Heads heads, SelectionEdit edit) {
    if (heads == Heads::Cell && show.effectMarks.drivesColor) {
        return;
    }
    edit.fixtures = show.selection.Fixtures();
    edit.undoKind = UndoKind::Color;
    edit.undoName = kUndoName;
    show.edit.Apply(edit);
}

void CColorEdit::SetColor(const HeadColor &color, Heads heads) {
    SelectionEdit edit;
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        fixture.SetColor(ColorFor(show, fixture, color), heads, layer);
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetAllColor(fixture, ColorFor(show, fixture, color), heads);
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) { step.SetAllFixturesColor(color, heads); };
    Apply(heads, std::move(edit));
}

void CColorEdit::SetHeadColor(int head, const HeadColor &color, Heads heads) {
    SelectionEdit edit;
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        // A mask takes only what the cell selection means.
        const ColorHead *found = FindHead(fixture, head, heads);
        if (found && (layer != EditLayer::Mask || fixture.UsesChannel(*found->color[0].channel))) {
            fixture.SetHeadColor(head, ColorFor(show, fixture, color), heads, layer);
        }
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetHeadColor(fixture, head, ColorFor(show, fixture, color), heads);
    };
    // Called once per step and not once per fixture, so it has to walk the selection itself.
    // Fixtures without this head are passed over.
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            if (FindHead(*fixture, head, heads)) {
                step.SetFixtureColor(*fixture, head, ColorFor(show, *fixture, color), heads);
            }
        }
    };
    Apply(heads, std::move(edit));
}

void CColorEdit::SetColorChannel(int component, quint8 value, quint8 fine, Heads heads) {
    SetComponent(kAllHeads, component, value, fine, heads);
}

void CColorEdit::SetHeadColorChannel(int head, int component, quint8 value, quint8 fine, Heads heads) {
    // Without this check a head of -1 would read as kAllHeads and recolour the whole fixture.
    if (head >= 0) {
        SetComponent(head, component, value, fine, heads);
    }
}

// Shared by the calls for one head and for all heads. The three callbacks visit the same channels
// and compute the same levels, so layer, effect scene and steps agree; a change to the level rule
// belongs in all three.
void CColorEdit::SetComponent(int head, int component, quint8 value, quint8 fine, Heads heads) {
    if (!IsComponent(component)) {
        return;
    }
    SelectionEdit edit;
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        ForEachChannel(fixture, head, component, heads, [&](const CProfileChannel &channel, bool isFine) {
            fixture.SetChannelValue(channel, isFine ? fine : LevelFor(show, fixture, component, value), layer);
        });
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        ForEachChannel(fixture, head, component, heads, [&](const CProfileChannel &channel, bool isFine) {
            scene.SetFixtureLevel(fixture, channel, isFine ? fine : LevelFor(show, fixture, component, value));
        });
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            ForEachChannel(*fixture, head, component, heads, [&](const CProfileChannel &channel, bool isFine) {
                step.SetFixtureChannel(*fixture, channel, isFine ? fine : LevelFor(show, *fixture, component, value),
                                       true);
            });
        }
    };
    Apply(heads, std::move(edit));
}

void CColorEdit::RecordColorChannel(int component, quint8 value, quint8 fine, Heads heads) {
    Record(kAllHeads, component, value, fine, heads);
}

void CColorEdit::RecordHeadColorChannel(int head, int component, quint8 value, quint8 fine, Heads heads) {
    if (head >= 0) {
        Record(head, component, value, fine, heads);
    }
}

// Unlike SetComponent, this passes over channels that the fixture doesn't use in the current
// selection, and records each channel separately through CEditLevels.
void CColorEdit::Record(int head, int component, quint8 value, quint8 fine, Heads heads) {
    if (IsComponent(component)) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            ForEachChannel(*fixture, head, component, heads, [&](const CProfileChannel &channel, bool isFine) {
                if (fixture->UsesChannel(channel)) {
                    show.edit.RecordFixtureChannel(*fixture, channel.index,
                                                   isFine ? fine : LevelFor(show, *fixture, component, value));
                }
            });
        }
    }
    // Comes once after the last channel, because RecordFixtureChannel neither refreshes the output
    // nor reports the changed steps.
    show.edit.FinishRecording(kUndoName);
}

void CColorEdit::ReleaseColorChannel(int component, Heads heads) {
    Release(kAllHeads, component, heads);
}

void CColorEdit::ReleaseHeadColorChannel(int head, int component, Heads heads) {
    if (head >= 0) {
        Release(head, component, heads);
    }
}

void CColorEdit::Release(int head, int component, Heads heads) {
    // Here a number outside 0 to 3 widens the call instead of cancelling it: component 7 becomes
    // -1 and releases all components of the head.
    const int released = IsComponent(component) ? component : kAllComponents;
    for (CFixture *fixture : show.selection.Fixtures()) {
        ForEachChannel(*fixture, head, released, heads, [&](const CProfileChannel &channel, bool) {
            if (fixture->UsesChannel(channel)) {
                show.edit.ReleaseFixtureChannel(*fixture, channel.index);
            }
        });
    }
    show.edit.FinishRecording();
}

// The colour goes to the fixture's own model whatever the selection's colour mode is, as the
// caller hands over plain RGB.
void CColorEdit::SetFixtureColor(CFixture &fixture, int head, const HeadColor &rgb) {
    const ColorHead *found = FindHead(fixture, head, Heads::Cell);
    if (show.editBusy || show.effectMarks.drivesColor || !found) {
        return;
    }
    // Holds off edits that check this flag, such as CEditLevels::Apply, until the head is written.
    // It falls back on each way out, also on the early returns below.
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    HeadColor color = rgb;
    ConvertToModel(fixture.profile->tables.colorModel, color.c1, color.c2, color.c3);

    const EditLayer layer = show.edit.Target();
    if (layer == EditLayer::Mask && !fixture.UsesChannel(*found->color[0].channel)) {
        return;
    }
    fixture.SetHeadColor(head, color, Heads::Cell, layer);
    // Masks and live levels end here. Past this point CanRecordIntoScene has also established that
    // there is an edited scene, which the next line dereferences.
    if (layer == EditLayer::Mask || !show.edit.CanRecordIntoScene()) {
        return;
    }
    CScene &scene = *show.Content().editScene;
    if (scene.IsEffectScene()) {
        static_cast<CEffectScene &>(scene).SetHeadColor(fixture, head, color, Heads::Cell);
    } else {
        // While an effect has a backdrop, the colour goes into the backdrop's selected steps and
        // not into those of the edited scene.
        const CScene *backdrop = show.effectSteps.Backdrop();
        for (CStepRenderer *step : backdrop ? backdrop->selectedSteps : qAsConst(scene.selectedSteps)) {
            step->SetFixtureColor(fixture, head, color, Heads::Cell);
        }
    }
}

// The effect scene's levels are loaded first, since other selected fixtures of the same profile
// share what was drawn on one of them; the output then refreshes with those levels in place.
// StepsChanged comes last and reports the whole drawing as one edit.
void CColorEdit::FinishDrawing() {
    show.edit.LoadEffectSceneLevels();
    GetDesk().state.levelsChanged = true;
    show.output.RefreshOutput();
    show.edit.StepsChanged(UndoKind::Color, kUndoName);
}

void CColorEdit::WriteFixtureColor(const CColorEffect &effect, const CFixture &fixture, int cell, quint8 red,
                                   quint8 green, quint8 blue, quint8 white) {
    SpreadCellColor(
        *fixture.profile, effect.channel, cell, {red, green, blue, white},
        [&fixture](const CProfileChannel &channel) { return fixture.UsesChannel(channel); },
        [&](const CProfileChannel &channel, quint8 level) {
            const int address = fixture.Address() + channel.index;
            // A fixture near the end of a universe can have channels that fall outside it, so the
            // address is checked before it indexes the layer. Only the level is written; the edit
            // mark stays as it was.
            if (show.Content().IsChannel(fixture.Universe(), address)) {
                show.layers.sceneEditLevels[size_t(fixture.Universe())][size_t(address)] = level;
            }
        });
}
