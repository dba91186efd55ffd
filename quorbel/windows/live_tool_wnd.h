#pragma once

#include <QWidget>

class CLiveState;
class CWideSlider;
class QPushButton;

// The column beside the buttons.

/// A framed part of the column.
class CLiveToolWnd : public QWidget {
public:
    using QWidget::QWidget;

protected:
    /// Flat, and never takes the keyboard.
    QPushButton *NewButton(int side, int iconSide);
    void paintEvent(QPaintEvent *event) override;
};

class CColorWnd : public CLiveToolWnd {
public:
    CColorWnd(CLiveState &state, bool isSmall, QWidget *parent);
};

/// Black-out, full white, next and pause.
class CLiveToolBarWnd : public CLiveToolWnd {
public:
    CLiveToolBarWnd(CLiveState &state, QWidget *parent);
};

/// The dimmer or the speed, with a button that puts it back to the middle.
class CLevelWnd : public CLiveToolWnd {
public:
    enum Kind { Dimmer, Speed };

    CLevelWnd(Kind kind, CLiveState &state, QWidget *parent);
};
