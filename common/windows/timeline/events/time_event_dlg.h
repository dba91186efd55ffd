#pragma once

#include <QDialog>

class TimeLineHost;

/// The window in which the list of time events floats.
class CTimeEventDlg : public QDialog {
    Q_OBJECT

public:
    CTimeEventDlg(TimeLineHost &host, QWidget *parent);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;

private:
    TimeLineHost &host;
};
