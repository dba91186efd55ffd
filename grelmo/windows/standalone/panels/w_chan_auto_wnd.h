#pragma once

#include <QWidget>

#include "grelmo/project/settings/options_store.h"

class CHSlider;
class QButtonGroup;
class QCheckBox;
class QLabel;
class QPushButton;

/// Edits how a controller derives a white or ultraviolet output from red, green and blue: not at all, by a share of
/// each, or along a curve. It stores nothing: its owner reads the values on OK.
class CWChanAutoWnd : public QWidget {
public:
    using Automation = COptionsStore::WhiteAutomation;

    CWChanAutoWnd();

    void SetValues(const Automation &values);
    Automation Values() const;

    QPushButton *const okButton;

private:
    struct Share {
        QCheckBox *box = nullptr;
        CHSlider *slider = nullptr;
        QLabel *label = nullptr;
        int percent = 0;  ///< comes back when the box is checked again
    };

    QLayout *BuildModes();
    void BuildShares();
    void ShowValues();

    QButtonGroup *const modes;
    QLabel *const curve;
    QWidget *const balance;
    std::array<Share, 3> shares;
};
