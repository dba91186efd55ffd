#pragma once

#include <QDialog>

/// Shows how master and slaves are wired.
class CMSHelpDlg : public QDialog {
public:
    explicit CMSHelpDlg(QWidget *parent);

    /// A help button that opens it.
    static QWidget *NewButton();
};
