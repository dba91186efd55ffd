/*
 * Implements small controls that are painted as tiles. The handlers and setters only change a
 * member and schedule a repaint; paintEvent then picks the colour, text or icons from it. A press
 * on the trigger bar leaves its marks alone: they change when its owner calls ShowTriggers or
 * ShowMarks.
 */
#include "tarvik/widgets/values/tile_buttons.h"

#include "common/base/texts.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/tile.h"

CVNButton::CVNButton(const QString &text, QWidget *parent) : QWidget(parent), text(text) {
    setFixedHeight(20);
}

// The signal comes with the press, of whichever mouse button, and not with the release, which only
// puts the colour back.
void CVNButton::mousePressEvent(QMouseEvent *) {
    active = true;
    update();
    emit pressed();
}

void CVNButton::mouseReleaseEvent(QMouseEvent *) {
    active = false;
    update();
}

void CVNButton::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawTile(painter, rect());
    DrawTileText(painter, rect(), text, CSkinManager::Color(active ? SkinColor::StateEffect : SkinColor::Text));
}

COnOffCtrl::COnOffCtrl(QWidget *parent) : QWidget(parent) {
    setFixedHeight(19);
    OfferTip(this, Text::TurnOnOff);
}

void COnOffCtrl::SetState(bool on) {
    state = on;
    update();
}

void COnOffCtrl::mousePressEvent(QMouseEvent *) {
    // The state changes before the signal, so a slot that asks State() gets the new one. SetState
    // emits nothing, so a slot may call it without starting a loop.
    SetState(!state);
    emit stateChanged(state);
}

void COnOffCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawTile(painter, rect());
    DrawTileText(painter, rect(), Translate(state ? Text::On : Text::Off),
                 CSkinManager::Color(state ? SkinColor::StateOn : SkinColor::Text));
}

CSliderTriggerCtrl::CSliderTriggerCtrl(QWidget *parent) : QWidget(parent) {
    setFixedHeight(19);
    OfferTip(this, Text::Triggers);
}

void CSliderTriggerCtrl::ShowTriggers(const CTriggerSet &triggers) {
    // MIDI input and output share one mark; for DMX only the input counts.
    ShowMarks(triggers.midiIn.kind != CMidiTrigger::None || triggers.midiOut.kind != CMidiTrigger::None,
              triggers.dmxIn.kind != CDmxTrigger::None);
}

void CSliderTriggerCtrl::ShowMarks(bool midi, bool dmx) {
    // Repaints only on a real change, so it can be called often.
    if (midiMark != midi || dmxMark != dmx) {
        midiMark = midi;
        dmxMark = dmx;
        update();
    }
}

void CSliderTriggerCtrl::mousePressEvent(QMouseEvent *) {
    emit pressed();
}

void CSliderTriggerCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawTile(painter, rect());
    // Where a single icon of 16 pixels starts: at 22 in a bar of 60. If both are shown, DMX starts
    // at 4 and MIDI at 39, which leaves 5 pixels free at the right.
    const int middle = (width() - 16) / 2;
    if (dmxMark) {
        painter.drawPixmap(midiMark ? 4 : middle, 2, CSkinManager::Picture(Icon16::DmxTrigger));
    }
    if (midiMark) {
        painter.drawPixmap(dmxMark ? width() - 21 : middle, 2, CSkinManager::Picture(Icon16::Midi));
    }
    if (!dmxMark && !midiMark) {
        painter.setPen(CSkinManager::Color(SkinColor::Text));
        painter.drawText(rect(), Qt::AlignCenter, QStringLiteral("..."));
    }
}
