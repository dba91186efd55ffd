/*
 * Gives tool buttons and tool bars a look that comes from the skin. Each object stores what its
 * look depends on, and both its setters and the callback given to Form::Follow apply the look from
 * there.
 */
#include "tarvik/widgets/panels/skin_tool_bar.h"

#include "common/widgets/bars/tool_button_style.h"
#include "tarvik/widgets/skin_manager.h"

CSkinButton::CSkinButton(SkinPicture icon, const Form::CCaption &tip, int size, int iconSize)
    : picture(icon), tip(tip) {
    setFixedSize(size, size);
    setIconSize({iconSize, iconSize});
    setAutoRaise(true);
    setFocusPolicy(Qt::NoFocus);
    UseToolButtonStyle(this);
    Form::Follow(this, [this] { ShowLook(); });
}

void CSkinButton::SetIcon(SkinPicture newIcon) {
    picture = newIcon;
    ShowLook();
}

void CSkinButton::SetTip(const Form::CCaption &newTip) {
    tip = newTip;
    ShowLook();
}

void CSkinButton::ShowLook() {
    setIcon(CSkinManager::Picture(picture));
    // The tip is stored as a callable and called here, so its text is made anew each time.
    setToolTip(tip());
}

CSkinToolBar::CSkinToolBar(QWidget *parent) : QToolBar(parent) {
    // Passes the stored state, so that a renewed look doesn't switch the warning off.
    Form::Follow(this, [this] { SetWarning(warns); });
}

void CSkinToolBar::SetWarning(bool on) {
    warns = on;
    setStyleSheet(CSkinManager::StyleSheet(on ? SkinSheet::ToolBarNoDmx : SkinSheet::ToolBar));
}

void CSkinToolBar::AddStretching(QWidget *widget) {
    widget->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    addWidget(widget);
}
