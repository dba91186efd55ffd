#pragma once

#include <QToolBar>
#include <QToolButton>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_pictures.h"

/// A button that shows only its icon and leaves the keyboard where it is. Icon and tool tip follow skin and language.
class CSkinButton : public QToolButton {
public:
    CSkinButton(SkinPicture icon, const Form::CCaption &tip, int size, int iconSize);

    void SetIcon(SkinPicture newIcon);
    void SetTip(const Form::CCaption &newTip);

private:
    void ShowLook();

    SkinPicture picture;
    Form::CCaption tip;
};

/// A tool bar inside a window, in the colours of the skin.
class CSkinToolBar : public QToolBar {
public:
    explicit CSkinToolBar(QWidget *parent = nullptr);

    /// Red, while edited levels don't reach the DMX output.
    void SetWarning(bool on);
    /// It takes the room that the others leave.
    void AddStretching(QWidget *widget);

private:
    bool warns = false;
};
