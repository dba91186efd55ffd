#pragma once

#include <QDialog>

/// The window in which the list of time events floats.
class CTimeEventDlg : public QDialog {
public:
    explicit CTimeEventDlg(QWidget *parent);
};
