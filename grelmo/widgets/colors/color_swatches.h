#pragma once

#include <QAbstractButton>

#include "grelmo/widgets/buttons/icon_buttons.h"

/// A square of one colour, to be clicked.
class CColorDisplay : public QAbstractButton {
public:
    CColorDisplay(const QColor &color, int size, QWidget *parent = nullptr);

    QColor Color() const { return color; }
    void SetColor(const QColor &newColor);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QColor color;
};

/// A framed preview. It is hatched while its colour is fully transparent, as it is at first.
class CColorViewer : public CColorDisplay {
public:
    explicit CColorViewer(QWidget *parent = nullptr) : CColorDisplay(QColor(0, 0, 0, 0), 48, parent) {}

protected:
    void paintEvent(QPaintEvent *event) override;
};

/// Keeps the colour of a button of a panel.
class CColorButton : public CIconButton {
public:
    explicit CColorButton(const QColor &color, QWidget *parent = nullptr);

    QColor Color() const { return color; }
    void SetColor(const QColor &newColor);
    /// Returns when the user has chosen; false if he cancelled. `suggested` is offered among the dialog's colours.
    bool ChooseColor(const QColor &suggested);

private:
    QColor color;
};
