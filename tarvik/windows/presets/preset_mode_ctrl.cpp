#include "tarvik/windows/presets/preset_mode_ctrl.h"

#include <QMouseEvent>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/tile.h"

namespace {

constexpr int kHeight = 15;

struct StateLook {
    const char *text;
    QColor color;  // invalid: that of the skin's texts
};

/// By PresetState.
const StateLook kLooks[] = {
    {"on", {0, 255, 0}}, {"off", {}}, {"0/1", {255, 0, 0}}, {"live", {255, 0, 0}}, {"Fx", {80, 80, 255}}};

}  // namespace

PresetState GetStateAfterEdit() {
    const EditState state = GetShow()->edit.GetEditState();
    if (state == EditState::Refused) {
        return PresetState::Off;
    }
    return state == EditState::Live ? PresetState::Live : PresetState::On;
}

CPresetModeCtrl::CPresetModeCtrl(QWidget *parent) : QWidget(parent) {
    setFixedHeight(kHeight);
}

void CPresetModeCtrl::SetState(PresetState newState) {
    if (state != newState) {
        state = newState;
        update();
    }
}

void CPresetModeCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const StateLook &look = kLooks[int(state)];
    DrawTile(painter, rect());
    DrawTileText(painter, rect(), QString::fromLatin1(look.text),
                 look.color.isValid() ? look.color : CSkinManager::Color(SkinColor::Text));
}

void CPresetModeCtrl::mousePressEvent(QMouseEvent *event) {
    const PresetState edited = GetStateAfterEdit();
    if (state == PresetState::Effect || (state == PresetState::Off && edited == PresetState::Off)) {
        return;
    }
    const bool goesOff = state == edited || (state == PresetState::Mixed && event->button() == Qt::RightButton);
    SetState(goesOff ? PresetState::Off : edited);
    emit modeChanged(state != PresetState::Off);
}
