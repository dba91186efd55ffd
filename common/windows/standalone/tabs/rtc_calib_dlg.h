#pragma once

#include <QDialog>

class QLabel;
class SaHost;

/// Asks by how many steps the clock of an interface is to run faster or slower.
class CRtcCalibDlg : public QDialog {
public:
    CRtcCalibDlg(const SaHost &host, int steps, QWidget *parent);

    int Steps() const { return steps; }

private:
    void SetSteps(int wanted);

    QLabel *const label;
    int steps = 0;
};
