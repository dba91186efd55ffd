#pragma once

#include "common/widgets/bars/entry_dlg.h"

class QCheckBox;
class QComboBox;
class QGridLayout;
class QSpinBox;

/// How often a recording of a video or another medium takes a picture, and when it stops by itself. Accepting writes
/// the settings.
class CVideoOptDlg : public CEntryDlg {
    Q_OBJECT

public:
    explicit CVideoOptDlg(QWidget *parent = nullptr);

    void accept() override;

private:
    struct Limit {
        QCheckBox *on;
        QSpinBox *value;
    };

    Limit AddLimit(QGridLayout &grid, bool isOn, int value, int most, const QString &unit);

    QComboBox *period;
    Limit time{}, steps{};
};
