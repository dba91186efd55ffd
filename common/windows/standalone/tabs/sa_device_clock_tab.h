#pragma once

#include <QWidget>
#include <vector>

class CClockEdit;
class CSaSession;
class QCheckBox;
class QPushButton;

/// Reads, sets and calibrates the clock of the current interface. Unlike the other tabs it talks to the interface at
/// once, and is disabled until that has answered.
class CSaDeviceClockTab : public QWidget {
public:
    explicit CSaDeviceClockTab(CSaSession &session);

private:
    void ChooseDate();
    void SendClock();
    void SendCurrentTime();
    void ReadCalibration();
    void Calibrate(int steps);
    void EditSummerDates();
    void ShowClock();

    CSaSession &session;
    CClockEdit *const time;
    QPushButton *const date;
    QCheckBox *const summerTime;
    std::vector<QWidget *> needingClock;
};
