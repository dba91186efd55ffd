#pragma once

#include "common/widgets/bars/grab_popup.h"

class CVNSlider;

/// The volume below the sound button of the tool bar.
class CSoundMenuWnd : public CGrabPopup {
    Q_OBJECT

public:
    explicit CSoundMenuWnd(QWidget *parent = nullptr);

    void ShowAt(const QPoint &global);  ///< its upper left corner

signals:
    void muteToggled();
    void volumeChanged(int percent);

private:
    CVNSlider *slider;
};
