#pragma once

#include <QDialog>

/// Asks for the number of points of a pan/tilt shape, 2 to 19: a click on a number takes it at once.
class CNbPTPointsDlg : public QDialog {
    Q_OBJECT

public:
    CNbPTPointsDlg(const QString &title, int proposed, QWidget *parent = nullptr);

    int Number() const { return number; }

private:
    int number;
};
