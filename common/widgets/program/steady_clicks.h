#pragma once

#include <QObject>
#include <QPoint>

class QWidget;

/// A hand moves the mouse a little while it clicks. No widget hears of that, or it would take the click for a drag, or
/// find what lies beside it.
class CSteadyClicks : public QObject {
public:
    explicit CSteadyClicks(QObject *application);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QPoint pressPoint;  // on the screen
    bool mayBeClick = false;
};

/// For faders and their like: they go with the hand from the first pixel on, as all sliders of Qt do.
void FollowHand(QWidget &widget);

/// For programs on a touch screen: many of these pass a finger off as a mouse.
void ExpectFingers();
