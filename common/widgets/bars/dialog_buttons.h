#pragma once

#include <QMargins>
#include <QWidget>

#include "common/widgets/theme.h"

class QPushButton;

enum DialogButton { kOkButton = 1, kCancelButton = 2, kApplyButton = 4, kOkCloseButton = 8 };

/// The picture buttons at the lower right of a dialog. Their owner connects to pressed(); they take no focus, so that
/// the keyboard stays with what is being edited.
class CCustomButtonBox : public QWidget {
    Q_OBJECT

public:
    /// `buttons` adds up DialogButtons.
    explicit CCustomButtonBox(int buttons = kOkButton | kCancelButton, const QMargins &margins = {0, 0, 6, 0},
                              QWidget *parent = nullptr);

    // Null when not asked for.
    QPushButton *okButton = nullptr;
    QPushButton *cancelButton = nullptr;
    QPushButton *applyButton = nullptr;
    QPushButton *okCloseButton = nullptr;

private:
    QPushButton *NewButton(Pic role);
    void ShowTexts();
};
