#pragma once

#include <QWidget>
#include <vector>

class CSaSession;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QPushButton;

/// The display and the merging of an interface, and the scenes with which its areas begin.
class CSaDeviceOptionsTab : public QWidget {
public:
    explicit CSaDeviceOptionsTab(CSaSession &session);

    /// Its dialog is the program's business.
    QPushButton *const dimmerButton;

private:
    void AddDefaultScenes(QGridLayout *grid, int firstColumn);
    void SetMerge(bool on);
    void SetDefaultScene(int area, int entry);
    void ShowOptions();
    void ShowDefaultScenes();

    CSaSession &session;
    QCheckBox *const displayOff, *const merge;
    std::vector<QComboBox *> defaultScenes;  ///< by area
};
