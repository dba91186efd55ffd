/*
 * Couples the grid that shows the effect's path with four faders for the selected point. Positions
 * have 16 bits in the grid and are split into coarse and fine bytes for faders and fixtures. A
 * change on either side ends in the grid's positionChanged and goes on as posChanged, with
 * `isFaderMoving` telling who began it. During the preview the player sets the pace: each tick can
 * write the computed frames to the heads and moves the cursor along the path.
 */
#include "tarvik/windows/effects/editors/channels/pan_tilt_wnd.h"

#include <QGridLayout>
#include <QScopedValueRollback>

#include "common/effects/fixture_spread.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"

namespace {

constexpr int kSpacing = 2;

// The high byte is the coarse level and the low byte the fine one: 4660 becomes 18 and 52, as 18 *
// 256 + 52 = 4660.
PanTilt Split(int pan, int tilt) {
    return {quint8(pan >> 8), quint8(tilt >> 8), quint8(pan), quint8(tilt)};
}

}  // namespace

CPanTiltWnd::CPanTiltWnd(const CEffectRuntime &runtime, CPanTiltEffect &effect, QWidget *parent)
    : QWidget(parent), runtime(runtime), effect(effect), grid(new CPanTiltGrid(&effect.shape, effect.start, this)) {
    grid->SetPrecision(GetOptions()->ptPrecision);
    auto *places = new QGridLayout(this);
    places->setContentsMargins(0, 0, 0, 0);
    places->setSpacing(kSpacing);
    places->addWidget(grid, 0, 0, 2, 1);
    // The captions follow the order of the Fader enum, which also gives the places: coarse faders
    // in the upper row, fine ones below.
    const char *const captions[kFaders] = {"X", "Y", "uX", "uY"};
    for (size_t i = 0; i < faders.size(); ++i) {
        faders[i] = new CProSliderCtrl(QLatin1String(captions[i]), {}, this);
        faders[i]->setObjectName(QLatin1String(captions[i]));
        places->addWidget(faders[i], int(i) / 2, 1 + int(i) % 2);
        connect(faders[i], &CProSliderCtrl::valueChanged, this, &CPanTiltWnd::TakeFaders);
    }
    setFixedHeight(grid->height());
    ShowPosition();

    connect(grid, &CPanTiltGrid::positionChanged, this, [this] {
        // The faders already show a position that came from them, so they are not set again while
        // one is moving.
        if (!isFaderMoving) {
            ShowPosition();
            ApplyFan();
        }
        emit posChanged();
    });
}

void CPanTiltWnd::ShowFineControls(bool on) {
    faders[kFinePan]->setVisible(on);
    faders[kFineTilt]->setVisible(on);
    static_cast<QGridLayout *>(layout())->setRowStretch(0, on ? 0 : 1);  // the coarse ones take the room
}

void CPanTiltWnd::ShowPosition() {
    const PanTilt position = Split(grid->Position().x(), grid->Position().y());
    const quint8 levels[kFaders] = {position.pan, position.tilt, position.panFine, position.tiltFine};
    for (size_t i = 0; i < faders.size(); ++i) {
        faders[i]->Slider().SetValue(levels[i], false);
    }
}

void CPanTiltWnd::TakeFaders() {
    // The flag must cover the whole call, as the grid's signal arrives within it.
    const QScopedValueRollback<bool> moving(isFaderMoving, true);
    const auto join = [this](Fader coarse, Fader fine) {
        return faders[coarse]->Slider().Value() << 8 | faders[fine]->Slider().Value();
    };
    grid->SetPosition(join(kPan, kFinePan), join(kTilt, kFineTilt));
}

void CPanTiltWnd::ApplyFan() {
    // While the preview plays it moves the heads, and the selected point must not interfere.
    if (!player.IsPlaying()) {
        GetShow()->panTilt.SetPanTiltFan(Split(grid->Position().x(), grid->Position().y()),
                                         {effect.panOffset, effect.tiltOffset, effect.offsetReference});
    }
}

// --- The preview

void CPanTiltWnd::StartPreview() {
    player.SetSteps(effect.shape.path.size(), effect.pointTime);
    player.Start(true);
    grid->StartPreview();
}

void CPanTiltWnd::StopPreview() {
    player.Stop();
    grid->StopPreview();
}

void CPanTiltWnd::PreviewTick(int elapsedMs) {
    const QVector<QPoint> &path = effect.shape.path;
    if (path.isEmpty()) {
        return;
    }
    // Set on each tick, since the path and the step time can be edited while the preview runs.
    player.SetSteps(path.size(), effect.pointTime);
    player.Tick(elapsedMs);
    // After a change of shape the runtime may still hold frames of the old path, and a step of the
    // new one could lie beyond their end.
    if (GetOptions()->dmxEditOutput && runtime.FrameCount() == path.size()) {
        WriteHeads();
    }
    const auto pointAt = [&](int step) {
        // With 10 points and start 8, step 3 is index 11 forwards, which wraps to 1, and index 5
        // backwards.
        return path[WrapFrame(qint64(effect.start) + (effect.backwards ? -step : step), path.size())];
    };
    const QPoint from = pointAt(player.Step()), to = pointAt(player.Next());
    grid->MoveCursor(player.Blend(from.x(), to.x()), player.Blend(from.y(), to.y()));
}

void CPanTiltWnd::WriteHeads() const {
    const auto blend = [this](const QByteArray &coarse, const QByteArray &fine) {
        // The bytes go through quint8 because a plain char may be signed, which would turn levels
        // above 127 negative.
        const auto levelAt = [&](int step) { return quint8(coarse[step]) << 8 | quint8(fine[step]); };
        const int from = levelAt(player.Step()), to = levelAt(player.Next());
        return from == to ? from : player.Blend(from, to);
    };
    for (const PanTiltCell &cell : runtime.PanTiltCells()) {
        if (cell.fixture && cell.head >= 0) {
            const PanTilt position = Split(blend(cell.pan, cell.panFine), blend(cell.tilt, cell.tiltFine));
            // A cell can stand for several heads, and each of them gets the same position.
            cell.fixture->profile->ForEachOfCell(CellUnit::PanTiltPair, cell.head, [&](size_t head) {
                cell.fixture->SetHeadPanTilt(int(head), position, Heads::Cell, EditLayer::Scene);
            });
        }
    }
}
