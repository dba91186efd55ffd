/*
 * Shows the state of channels as a small tile and turns mouse presses into a wish for on or off.
 * What "on" means at the moment comes from GetStateAfterEdit, which asks the show how it is being
 * edited. A press changes the tile at once and then emits modeChanged; SetState alone stays
 * silent.
 */
#include "tarvik/windows/presets/preset_mode_ctrl.h"

#include <QMouseEvent>

#include "common/widgets/form.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/tile.h"

namespace {

constexpr int kHeight = 15;

struct StateLook {
    Form::CCaption text;
    SkinColor color;
};

/// By PresetState.
const StateLook kLooks[] = {{Text::On, SkinColor::StateOn},
                            {Text::Off, SkinColor::Text},
                            {"0/1", SkinColor::StateLive},
                            {"live", SkinColor::StateLive},
                            {"Fx", SkinColor::StateEffect}};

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
    OfferTip(this, Text::TurnOnOff);
}

void CPresetModeCtrl::SetState(PresetState newState) {
    if (state != newState) {
        state = newState;
        update();
    }
}

void CPresetModeCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // The state is the index, so kLooks needs one entry for each PresetState, in the order of the
    // enum.
    const StateLook &look = kLooks[int(state)];
    DrawTile(painter, rect());
    DrawTileText(painter, rect(), look.text(), CSkinManager::Color(look.color));
}

void CPresetModeCtrl::mousePressEvent(QMouseEvent *event) {
    const PresetState edited = GetStateAfterEdit();
    // A channel that an effect drives can't be switched by hand, and where edits are refused an
    // Off tile has nothing to change to.
    if (state == PresetState::Effect || (state == PresetState::Off && edited == PresetState::Off)) {
        return;
    }
    // While a scene is edited, On goes to Off, and Off or Live goes to On. Mixed goes to On with
    // the left button and to Off with the right one. Where edits are refused, edited is itself
    // Off, so a press can only switch off.
    const bool goesOff = state == edited || (state == PresetState::Mixed && event->button() == Qt::RightButton);
    SetState(goesOff ? PresetState::Off : edited);
    emit modeChanged(state != PresetState::Off);
}
