#pragma once

#include <QDialog>

class QVBoxLayout;

/// A small dialog with Ok and Cancel below what it asks for. The keyboard stays with its fields: Return accepts and
/// Escape rejects, wherever it is. One in which work would be lost has a CDialogCopy.
class CEntryDlg : public QDialog {
    Q_OBJECT

public:
    CEntryDlg(const QString &title, QWidget *parent);

protected:
    QVBoxLayout &Content() { return *content; }
    void keyPressEvent(QKeyEvent *event) override;

private:
    QVBoxLayout *content;
};
