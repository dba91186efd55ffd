#pragma once

#include "common/widgets/pictures/direction_pad.h"

enum class Direction { None, Left, Right, Up, Down };

/// Four arrows, or only those to the left and right. Its values are Directions.
class CDirectionCtrl : public CDirectionPad {
public:
    CDirectionCtrl(bool fourWay, Direction direction, QWidget *parent = nullptr);

    void SetFourWay(bool on);
    bool IsFourWay() const { return fourWay; }

private:
    QPixmap PictureOf(int direction) const;

    bool fourWay;
};

/// Eight arrows around a centre. Its values are 0 for the centre, then clockwise from the left.
class CFullDirectionCtrl : public CDirectionPad {
public:
    explicit CFullDirectionCtrl(int direction, QWidget *parent = nullptr);
};
