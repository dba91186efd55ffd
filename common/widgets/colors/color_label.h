/*
 * Shows one colour and signals a press of the mouse; being the USER property, the colour is what
 * FieldValues reads from it.
 */
#pragma once

#include <QColor>
#include <QLabel>

/// A label filled with a colour, to be clicked.
class CColorLabel : public QLabel {
    Q_OBJECT
    Q_PROPERTY(QColor color READ Color WRITE SetColor USER true)

public:
    CColorLabel(const QColor &color, bool sunken, QWidget *parent = nullptr);

    void SetColor(const QColor &newColor);
    QColor Color() const { return color; }

signals:
    void pressed();

protected:
    void mousePressEvent(QMouseEvent *event) override;

private:
    QColor color;
};
