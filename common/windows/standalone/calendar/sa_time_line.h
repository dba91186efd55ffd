#pragma once

#include <QWidget>

class CSaSession;
class CSaTimeScaleCtrl;
class QLabel;
class QPushButton;
class QSpinBox;

/// Shows for a year, a month or a day when the calendar of an interface will start the scenes of the memory, one row
/// for each area. It edits nothing.
class CSaTimeLine : public QWidget {
public:
    explicit CSaTimeLine(CSaSession &session);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QLayout *LayOutPanel();
    void Zoom(int by);
    void TakeDate();
    void ShowPeriod();

    CSaTimeScaleCtrl *const scale;
    QPushButton *const zoomIn, *const zoomOut;
    QSpinBox *const day, *const month, *const year;
    QLabel *const dateText;
};
