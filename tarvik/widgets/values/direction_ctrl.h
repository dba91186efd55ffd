#pragma once

#include "common/widgets/pictures/direction_pad.h"

/// 0 none, then left, right, up, down.
class CDirectionCtrl : public CDirectionPad {
    Q_OBJECT

public:
    explicit CDirectionCtrl(int direction, QWidget *parent = nullptr);
};

/// 0 for the centre, then clockwise from the left to the lower left corner.
class CFullDirectionCtrl : public CDirectionPad {
    Q_OBJECT

public:
    explicit CFullDirectionCtrl(int direction, QWidget *parent = nullptr);
};
