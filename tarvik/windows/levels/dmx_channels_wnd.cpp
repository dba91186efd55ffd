/*
 * Shows one page of a universe's channels as faders, made only when they come into sight. Place p
 * in faders stands for address first + p, and is null until PlaceFaders has made its fader. A new
 * universe or page goes through Rebind, which gives the existing faders new channels. Refresh then
 * brings them up to date and sends changed levels to the triggers' outputs.
 */
#include "tarvik/windows/levels/dmx_channels_wnd.h"

#include <QEvent>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/windows/levels/dmx_slider_ctrl.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/presets/edited_levels.h"

namespace {

constexpr int kStep = CDmxSliderCtrl::kWidth + 1;
constexpr int kLeastHeight = 240;

}  // namespace

CDmxChannelsWnd::CDmxChannelsWnd(QWidget *parent) : QWidget(parent) {
    setMinimumHeight(kLeastHeight);
}

void CDmxChannelsWnd::SetUniverse(int newUniverse) {
    universe = newUniverse;
    Rebind();
}

void CDmxChannelsWnd::SetChannels(int firstChannel, int channelCount) {
    first = firstChannel;
    // Places beyond the new count lose their faders before resize drops the pointers. Places that
    // are added start as null.
    for (size_t place = size_t(channelCount); place < faders.size(); ++place) {
        delete faders[place];
    }
    faders.resize(size_t(channelCount));
    setMinimumWidth(channelCount * kStep);
    Rebind();
}

CDmxSliderCtrl *CDmxChannelsWnd::Fader(int address) const {
    // An address before the page gives a negative difference, which becomes a huge size_t and
    // fails the test. Null also means that the fader hasn't been made yet.
    return size_t(address - first) < faders.size() ? faders[size_t(address - first)] : nullptr;
}

void CDmxChannelsWnd::Rebind() {
    for (size_t place = 0; place < faders.size(); ++place) {
        if (faders[place]) {
            faders[place]->SetChannel(universe, first + int(place));
        }
    }
    // Forgets what was sent for the old page, so Refresh sends each held level above 0 that has a
    // trigger again.
    reported.fill(0);
    PlaceFaders();
}

void CDmxChannelsWnd::PlaceFaders() {
    if (!isVisible()) {
        return;
    }
    // The parent's area in own coordinates: scrolled to x = -300 in a parent 200 wide, the places
    // from 300 to 499 are in sight. Faders once made stay when they scroll out.
    const QRect sight = parentWidget() ? parentWidget()->rect().translated(-pos()) : rect();
    for (size_t place = 0; place < faders.size(); ++place) {
        const QRect area(int(place) * kStep, 0, CDmxSliderCtrl::kWidth, height());
        if (!faders[place] && area.intersects(sight)) {
            faders[place] = new CDmxSliderCtrl(universe, first + int(place), this);
        }
        if (faders[place]) {
            faders[place]->setGeometry(area);
            // A child made after its parent was shown stays hidden without this.
            faders[place]->show();
        }
    }
    Refresh();
}

bool CDmxChannelsWnd::event(QEvent *event) {
    // Done on show because the scroll area gives this window another parent after construction.
    // Installing the same filter again doesn't double it.
    if (event->type() == QEvent::Show && parentWidget()) {
        parentWidget()->installEventFilter(this);
    }
    // Scrolling arrives as Move, which brings further faders into sight.
    if (event->type() == QEvent::Show || event->type() == QEvent::Move || event->type() == QEvent::Resize) {
        PlaceFaders();
    }
    return QWidget::event(event);
}

/// The parent may grow while this window stays as it is.
bool CDmxChannelsWnd::eventFilter(QObject *watched, QEvent *event) {
    if (event->type() == QEvent::Resize) {
        PlaceFaders();
    }
    return QWidget::eventFilter(watched, event);
}

void CDmxChannelsWnd::Refresh() {
    const ShowContent &content = GetShow()->Content();
    std::array<const CTriggerSet *, kUniverseChannels> triggers{};
    for (const auto &trigger : content.channelTriggers) {
        if (trigger->universe == universe && content.IsChannel(universe, trigger->address)) {
            triggers[size_t(trigger->address)] = &trigger->triggers;
        }
    }

    using Ground = CDmxSliderCtrl::Ground;
    const CEditedLevels edited;
    const CFixture *former = nullptr;
    Ground ground = Ground::OtherFixture;
    for (size_t place = 0; place < faders.size(); ++place) {
        const size_t address = size_t(first) + place;
        const CFixture *fixture = content.addressFixtures[size_t(universe)][address];
        // The ground changes with each new fixture: channels of A, A, B get Fixture, Fixture,
        // OtherFixture. Unpatched channels don't touch former, so a gap within one fixture doesn't
        // change its ground.
        if (fixture && std::exchange(former, fixture) != fixture) {
            ground = ground == Ground::Fixture ? Ground::OtherFixture : Ground::Fixture;
        }
        if (faders[place]) {
            faders[place]->Refresh(edited, driven, triggers[address], fixture ? ground : Ground::Unpatched);
        }

        // Feedback covers the whole page, also places without a fader. A channel that is no longer
        // held reports 0, and a level is sent only when it differs from the last.
        const bool isHeld = edited.Holds(universe, int(address));
        const quint8 level = isHeld ? edited.Level(universe, int(address)) : quint8(0);
        if (std::exchange(reported[address], level) != level && triggers[address]) {
            GetMainWnd().Feedback().SendTriggerValue(*triggers[address], level, 0, 255);
        }
    }
}
