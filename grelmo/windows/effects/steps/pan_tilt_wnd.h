#pragma once

#include <QWidget>
#include <array>

#include "common/effects/pan_tilt_shape.h"

class CPanTiltGrid;
class CVSliderCtrl;

/// The path of a movement on its grid, below the buttons of the shapes and beside sliders for the chosen point.
class CPanTiltWnd : public QWidget {
public:
    /// The shape must outlive it. start: the point of the path at which the movement begins.
    CPanTiltWnd(PanTiltShape &shape, int start, QWidget *parent = nullptr);

    CPanTiltGrid &Grid() const { return *grid; }
    void ShowFineControls(bool on);

private:
    enum Part { kPan, kFinePan, kTilt, kFineTilt, kParts };

    QLayout *CreateShapeButtons();
    void ChooseShape(const PanTiltShapeChoice &choice);
    void ShowPosition(int pan, int tilt);
    void TakeSliders();

    PanTiltShape &shape;
    CPanTiltGrid *grid;
    std::array<CVSliderCtrl *, kParts> sliders;
};
