#pragma once

#include <QDialog>

class CDMXLevelsWnd;
class CSelUniverseCtrl;
class QLabel;
class QSpinBox;

/// The floating monitor of one universe. A program's subclass lays its parts out and feeds the grid. It opens again
/// where it was closed, and leaves all keys but Escape to the main window, whose triggers they may be.
class CLevelsDlg : public QDialog {
    Q_OBJECT

public:
    int Universe() const;
    CDMXLevelsWnd &Grid() const { return *grid; }
    void Toggle() { setVisible(!isVisible()); }
    void setVisible(bool visible) override;

signals:
    void shownChanged(bool shown);
    /// The title of the universe selector was pressed.
    void optionsWanted();

protected:
    /// `rows` is the program's setting, which is changed in place.
    CLevelsDlg(int &rows, int usableUniverses, int totalUniverses, QWidget *mainWindow);

    QLabel *rowsLabel;
    QSpinBox *rowsBox;
    CDMXLevelsWnd *grid;
    CSelUniverseCtrl *universes;

private:
    void Retranslate();

    QRect place;
};
