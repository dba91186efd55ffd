/*
 * Turns pan and tilt input into edits of the selected fixtures. The Set methods work out a value
 * for each fixture, wrap it in callbacks for the layer, the effect scene and the steps, and hand
 * these through Apply to show.edit, which decides where they go. The Record and Release methods
 * skip that way: they add or drop single channels through show.edit and close with one
 * FinishRecording. SetPanTiltFan writes a preview straight into the levels of the edited scene.
 */
#include "tarvik/document/editing/pan_tilt_edit.h"

#include <QtCore/QHash>
#include <QtCore/QScopedValueRollback>

#include "common/effects/fixture_spread.h"
#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/settings/options_store.h"

namespace {

// Both wildcards are -1, so a negative head or subChannel from a caller would widen an edit to
// everything. The public methods for one head, SetChannel and Record refuse such numbers for this
// reason.
constexpr int kAllHeads = -1;
constexpr int kAllChannels = -1;
enum Axis { Pan, Tilt };

const QString kUndoName = QStringLiteral("Pan Tilt");

/// Calls use(fixture, k) for each fixture with its place in the fan.
template <class Use>
void ForEachFanned(const QVector<CFixture *> &fixtures, int reference, Use use) {
    const int count = fixtures.size();
    for (int k = 0; k < count; ++k) {
        // The walk starts at the reference and wraps around: with four fixtures and reference 1
        // the order is 1, 2, 3, 0, while k runs from 0 to 3. With no fixtures the loop body never
        // runs, so there is no division by zero.
        use(fixtures[(reference + k) % count], k);
    }
}

// Pan and tilt are fanned separately but share k, so the reference fixture has place 0 on both
// axes. The map is keyed by fixture because the callbacks receive fixtures without their place in
// the fan.
QHash<const CFixture *, PanTilt> GetFannedPositions(const QVector<CFixture *> &fixtures, const PanTilt &position,
                                                    const Fan &fan) {
    QHash<const CFixture *, PanTilt> positions;
    ForEachFanned(fixtures, fan.reference, [&](const CFixture *fixture, int k) {
        // Starting from a copy keeps whatever else the position holds besides the two fanned
        // values.
        PanTilt own = position;
        own.pan = GetFannedLevel(position.pan, fan.pan, k, fixtures.size());
        own.tilt = GetFannedLevel(position.tilt, fan.tilt, k, fixtures.size());
        positions[fixture] = own;
    });
    return positions;
}

/// Calls use(channel, fine) for the pan or tilt channels of one head, or of all: for the one with the number that each
/// head counts, or for all. `fine` is null where the profile doesn't use fine channels.
template <class Use>
void ForEachChannel(const CFixture &fixture, int head, int axis, int number, Heads heads, Use use) {
    const auto &pairs = fixture.profile->Pairs(heads);
    for (size_t i = 0; i < pairs.size(); ++i) {
        // A head number past the last pair matches nothing, so a fixture with fewer heads is
        // passed over without an error.
        if (head != kAllHeads && size_t(head) != i) {
            continue;
        }
        const auto &channels = axis == Pan ? pairs[i].pans : pairs[i].tilts;
        for (size_t n = 0; n < channels.size(); ++n) {
            // The number counts within one head. With all heads and number 1, the second pan
            // channel of every head is used, and heads with a single pan channel are left out.
            if (number == kAllChannels || size_t(number) == n) {
                use(*channels[n].channel, fixture.profile->tables.pairs16Bit ? channels[n].fine : nullptr);
            }
        }
    }
}

}  // namespace

// Fills in what all pan and tilt edits have in common; callers supply only the callbacks. These
// hold references to locals of the caller, so they must not be kept beyond this call.
void CPanTiltEdit::Apply(Heads heads, SelectionEdit edit) {
    // Only cell positions are blocked while an effect drives pan and tilt; edits with another
    // Heads value still pass.
    if (heads == Heads::Cell && show.effectMarks.drivesPanTilt) {
        return;
    }
    edit.fixtures = show.selection.Fixtures();
    edit.undoKind = UndoKind::PanTilt;
    edit.undoName = kUndoName;
    edit.refreshesOutput = false;
    show.edit.Apply(edit);
}

void CPanTiltEdit::SetPanTilt(const PanTilt &position, const Fan &fan, Heads heads) {
    // Worked out once, before any callback runs, so that the layer, the effect scene and every
    // step get the same position for a fixture.
    const auto positions = GetFannedPositions(show.selection.Fixtures(), position, fan);
    SelectionEdit edit;
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) { fixture.SetPanTilt(positions[&fixture], heads, layer); };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetAllPanTilt(fixture, positions[&fixture], heads);
    };
    // Called once for each step, not for each fixture, so it loops over the selection itself. The
    // other two callbacks get one fixture at a time.
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            step.SetFixturePanTilt(*fixture, positions[fixture], heads);
        }
    };
    Apply(heads, std::move(edit));
}

void CPanTiltEdit::SetHeadPanTilt(int head, const PanTilt &position, const Fan &fan, Heads heads) {
    const auto positions = GetFannedPositions(show.selection.Fixtures(), position, fan);
    SelectionEdit edit;
    // The fan still runs over fixtures, not heads: each fixture gets its own position, and only
    // the given head takes it.
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        fixture.SetHeadPanTilt(head, positions[&fixture], heads, layer);
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        scene.SetHeadPanTilt(fixture, head, positions[&fixture], heads);
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        for (CFixture *fixture : show.selection.Fixtures()) {
            step.SetFixtureHeadPanTilt(*fixture, head, positions[fixture], heads);
        }
    };
    Apply(heads, std::move(edit));
}

void CPanTiltEdit::SetPanTiltChannel(int channel, int subChannel, quint8 level, quint8 fine, int offset, int reference,
                                     Heads heads) {
    SetChannel(kAllHeads, channel, subChannel, level, fine, offset, reference, heads);
}

void CPanTiltEdit::SetHeadPanTiltChannel(int head, int channel, int subChannel, quint8 level, quint8 fine, int offset,
                                         int reference, Heads heads) {
    // Without this test head -1 would equal kAllHeads and move every head.
    if (head >= 0) {
        SetChannel(head, channel, subChannel, level, fine, offset, reference, heads);
    }
}

void CPanTiltEdit::SetChannel(int head, int axis, int subChannel, quint8 level, quint8 fine, int offset, int reference,
                              Heads heads) {
    // An unknown axis would otherwise be treated as tilt by ForEachChannel, and subChannel -1 as
    // all channels.
    if ((axis != Pan && axis != Tilt) || subChannel < 0) {
        return;
    }
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    QHash<const CFixture *, quint8> levels;
    ForEachFanned(selected, reference, [&](const CFixture *fixture, int k) {
        // Only the coarse level is fanned. The fine value goes unchanged to every fixture, so
        // neighbours differ by coarse steps alone.
        levels[fixture] = GetFannedLevel(level, offset, k, selected.size());
    });
    // Calls set(channel, value) for each channel of the fixture that takes a value.
    const auto forEachLevel = [&](const CFixture &fixture, const auto &set) {
        // One walk serves all three callbacks, so they reach the same channels with the same
        // values. For level 100 and fine 20 the reference fixture is at place 0 of the fan, and
        // its fine channel, if used, gets 20.
        ForEachChannel(fixture, head, axis, subChannel, heads,
                       [&](const CProfileChannel &channel, const CProfileChannel *fineChannel) {
                           set(channel, levels[&fixture]);
                           if (fineChannel) {
                               set(*fineChannel, fine);
                           }
                       });
    };
    SelectionEdit edit;
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) {
        forEachLevel(fixture, [&](const CProfileChannel &channel, quint8 value) {
            fixture.SetChannelValue(channel, value, layer);
        });
    };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        forEachLevel(fixture, [&](const CProfileChannel &channel, quint8 value) {
            scene.SetFixtureLevel(fixture, channel, value);
        });
    };
    edit.toStep = [&](CStepRenderer &step, CScene &) {
        // The selection is held by reference, so it must stay as it is until the edit is done; a
        // fixture added later would have no entry in levels.
        for (CFixture *fixture : selected) {
            forEachLevel(*fixture, [&](const CProfileChannel &channel, quint8 value) {
                step.SetFixtureChannel(*fixture, channel, value, true);
            });
        }
    };
    Apply(heads, std::move(edit));
}

void CPanTiltEdit::RecordPanTiltChannel(int channel, int subChannel, quint8 level, quint8 fine, Heads heads) {
    Record(kAllHeads, channel, subChannel, level, fine, heads);
}

void CPanTiltEdit::RecordHeadPanTiltChannel(int head, int channel, int subChannel, quint8 level, quint8 fine,
                                            Heads heads) {
    if (head >= 0) {
        Record(head, channel, subChannel, level, fine, heads);
    }
}

// Unlike SetChannel there is no fan: every selected fixture records the same level and fine value.
void CPanTiltEdit::Record(int head, int axis, int subChannel, quint8 level, quint8 fine, Heads heads) {
    if ((axis != Pan && axis != Tilt) || subChannel < 0) {
        return;
    }
    for (CFixture *fixture : show.selection.Fixtures()) {
        ForEachChannel(*fixture, head, axis, subChannel, heads,
                       [&](const CProfileChannel &channel, const CProfileChannel *fineChannel) {
                           if (!fixture->UsesChannel(channel)) {
                               // Leaves only this channel and its fine channel out; the walk goes
                               // on with the next head or fixture.
                               return;
                           }
                           show.edit.RecordFixtureChannel(*fixture, channel.index, level);
                           if (fineChannel) {
                               show.edit.RecordFixtureChannel(*fixture, fineChannel->index, fine);
                           }
                       });
    }
    // Closes the recording once, after all fixtures, as RecordFixtureChannel requires.
    show.edit.FinishRecording(kUndoName);
}

void CPanTiltEdit::ReleasePanTiltChannel(int channel, int subChannel, Heads heads) {
    Release(kAllHeads, channel, subChannel, heads);
}

void CPanTiltEdit::ReleaseHeadPanTiltChannel(int head, int channel, int subChannel, Heads heads) {
    if (head >= 0) {
        Release(head, channel, subChannel, heads);
    }
}

void CPanTiltEdit::Release(int head, int channel, int subChannel, Heads heads) {
    // A channel that is neither 0 nor 1 releases both axes, and subChannel is then ignored.
    // Channel 0 with subChannel 1 releases only the second pan channel of each head concerned.
    const bool all = channel != Pan && channel != Tilt;
    for (CFixture *fixture : show.selection.Fixtures()) {
        for (const int axis : {Pan, Tilt}) {
            if (all || channel == axis) {
                ForEachChannel(*fixture, head, axis, all ? kAllChannels : subChannel, heads,
                               [&](const CProfileChannel &released, const CProfileChannel *fineChannel) {
                                   if (!fixture->UsesChannel(released)) {
                                       return;
                                   }
                                   show.edit.ReleaseFixtureChannel(*fixture, released.index);
                                   // The fine channel goes with its coarse one; left behind, it
                                   // would keep holding its part of the position.
                                   if (fineChannel) {
                                       show.edit.ReleaseFixtureChannel(*fixture, fineChannel->index);
                                   }
                               });
            }
        }
    }
    // Called without a name, so the undo entry gets the default one for releases.
    show.edit.FinishRecording();
}

void CPanTiltEdit::SetPanTiltFan(const PanTilt &position, const Fan &fan) {
    if (show.editBusy || !GetOptions()->dmxEditOutput) {
        return;
    }
    // Holds off edits that check editBusy while the preview is written, and restores the old value
    // on every way out.
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    const auto positions = GetFannedPositions(selected, position, fan);
    for (const CFixture *fixture : selected) {
        // Written directly instead of through show.edit, so this call itself adds no undo entry
        // and changes neither steps nor an effect scene.
        fixture->SetPanTilt(positions[fixture], Heads::Cell, EditLayer::Scene);
    }
}
