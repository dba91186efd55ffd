/*
 * Shows the levels of one universe as a grid, with a coloured strip on the channels that something
 * drives, and turns a press on a channel into a flip of its live enable flag in the show. A press,
 * a change of universe, a timer tick and shownChanged end in RefreshLevels, which reads levels and
 * marks afresh from the show. The dialog itself keeps just the last merged levels:
 * OnUniverseMerged stores them, TimerTick counts their time down, and once it is 0 the grid goes
 * back to the show's output levels.
 */
#include "tarvik/windows/levels/dmx_levels_dlg.h"

#include <QBoxLayout>
#include <QLabel>
#include <QSpinBox>

#include "common/widgets/numbers/universe_selector.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page_scene.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/caption_wnd.h"

namespace {

constexpr QRgb kMidi = qRgb(100, 160, 255);
constexpr QRgb kDmxIn = qRgb(255, 165, 74);
constexpr QRgb kActive = qRgb(80, 255, 120);
constexpr QRgb kMask = qRgb(255, 255, 0);
constexpr QRgb kLive = qRgb(238, 136, 136);

constexpr int kMergedMs = 250;  // ten passes of the DMX thread
constexpr QSize kLeastSize(450, 430);
constexpr QSize kFirstSize(820, 480);  // large enough for the numbers
constexpr int kRowsBoxWidth = 60;

// Channels that aren't marked keep the strip they had, so the order of calls in GetMarks decides
// which colour wins.
void MarkChannels(CDMXLevelsWnd::Marks &marks, const Levels &marked, QRgb color) {
    for (size_t channel = 0; channel < marks.size(); ++channel) {
        if (marked[channel]) {
            marks[channel].strip = color;
        }
    }
}

void MarkSceneChannels(CDMXLevelsWnd::Marks &marks, const CScene &scene, int universe) {
    if (const Levels *active = scene.active.Row(universe)) {
        MarkChannels(marks, *active, kActive);
    }
    // Masks come second, so a channel that is both active in the scene and part of one of its
    // masks ends up in the mask colour.
    for (const Mask *mask : scene.masks) {
        for (const Mask::Channel &channel : mask->channels) {
            // The cast turns a negative address into a huge number, so one comparison rejects both
            // ends of the range.
            if (channel.universe == universe && size_t(channel.address) < marks.size()) {
                marks[size_t(channel.address)].strip = kMask;
            }
        }
    }
}

void MarkTriggers(CDMXLevelsWnd::Marks &marks, const ShowContent &content, int universe) {
    for (const auto &trigger : content.channelTriggers) {
        if (trigger->universe != universe || size_t(trigger->address) >= marks.size()) {
            continue;
        }
        // MIDI is asked first: a channel with both kinds of trigger gets the MIDI colour, and one
        // with neither keeps its strip.
        if (trigger->triggers.midiIn.kind != CMidiTrigger::None) {
            marks[size_t(trigger->address)].strip = kMidi;
        } else if (trigger->triggers.dmxIn.kind != CDmxTrigger::None) {
            marks[size_t(trigger->address)].strip = kDmxIn;
        }
    }
}

}  // namespace

CDMXLevelsDlg::CDMXLevelsDlg(QWidget *mainWindow)
    : CLevelsDlg(GetOptions()->nbDmxRows, GetShow()->UniverseCount(), kMaxUniverses, mainWindow) {
    CreateLayout();
    connect(this, &CLevelsDlg::shownChanged, this, &CDMXLevelsDlg::RefreshLevels);
    connect(universes, &CSelUniverseCtrl::universeChanged, this, [this] {
        // The merged levels belong to the universe shown before. Without this they could stand
        // under the new one for up to 250 ms.
        mergedMsLeft = 0;
        RefreshLevels();
    });
    connect(grid, &CDMXLevelsWnd::channelPressed, this, [this](int channel) {
        quint8 &isEnabled = GetShow()->layers.liveEnable[size_t(Universe())][size_t(channel)];
        isEnabled = !isEnabled;
        RefreshLevels();
    });
}

void CDMXLevelsDlg::CreateLayout() {
    rowsBox->setWrapping(true);
    rowsBox->setFixedWidth(kRowsBoxWidth);
    auto *top = new QHBoxLayout;
    top->setContentsMargins(0, 3, 0, 3);
    top->addStretch();
    top->addWidget(rowsLabel);
    top->addWidget(rowsBox);
    top->addStretch();

    auto *side = new QVBoxLayout;
    side->addWidget(universes);
    side->addWidget(new CCaptionWnd(this));
    auto *row = new QHBoxLayout;
    row->addWidget(grid, 1);
    row->addLayout(side);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addLayout(top);
    column->addLayout(row, 1);
    setMinimumSize(kLeastSize);
    resize(kFirstSize);
}

void CDMXLevelsDlg::OnUniverseMerged(int universe, const Levels &levels) {
    if (universe == Universe()) {
        merged = levels;
        mergedMsLeft = kMergedMs;
    }
}

void CDMXLevelsDlg::TimerTick(int elapsedMs) {
    // Stops at 0: with ticks of 100 ms, 250 goes to 150, 50 and 0. A new merge sets it back to
    // 250.
    mergedMsLeft = std::max(mergedMsLeft - elapsedMs, 0);
    RefreshLevels();
}

void CDMXLevelsDlg::RefreshLevels() {
    if (isVisible()) {
        grid->SetLevels((mergedMsLeft > 0 ? merged : GetShow()->layers.outputLevels[size_t(Universe())]).data());
        grid->SetMarks(GetMarks());
    }
}

/// What comes later lies over what came before.
CDMXLevelsWnd::Marks CDMXLevelsDlg::GetMarks() const {
    const ShowContent &content = GetShow()->Content();
    const CLevelLayers &layers = GetShow()->layers;
    const int universe = Universe();
    CDMXLevelsWnd::Marks marks;
    for (size_t channel = 0; channel < marks.size(); ++channel) {
        marks[channel].isCrossed = !layers.liveEnable[size_t(universe)][channel];
    }
    MarkTriggers(marks, content, universe);
    // In this mode scenes and live levels get no strip: just triggers, with the masks over them.
    if (GetDesk().state.pagesMode == PagesMode::Masks) {
        MarkChannels(marks, layers.maskMarks[size_t(universe)], kMask);
        return marks;
    }
    for (const CPageScene *entry : content.playingEntries) {
        MarkSceneChannels(marks, *entry->scene, universe);
    }
    // The edited scene is marked after the playing ones, so its colours win. Live marks appear
    // only while no scene is being edited.
    if (content.editScene) {
        MarkSceneChannels(marks, *content.editScene, universe);
    } else {
        MarkChannels(marks, layers.liveMarks[size_t(universe)], kLive);
    }
    return marks;
}
