#pragma once

#include <QDialog>

#include "common/widgets/working_copy.h"

class QVBoxLayout;

/// A small dialog with Ok and Cancel below what it asks for. The keyboard stays with its fields: Return accepts and
/// Escape rejects, wherever it is. Where something would be lost, Escape and the cross ask first.
class CEntryDlg : public QDialog {
    Q_OBJECT

public:
    CEntryDlg(const QString &title, QWidget *parent);

protected:
    QVBoxLayout &Content() { return *content; }
    void keyPressEvent(QKeyEvent *event) override;

    /// Whether Cancel would drop something that the user has made.
    virtual bool IsChanged() const { return false; }
    /// As Ok does. False when that wasn't possible.
    virtual bool Keep();

private:
    QVBoxLayout *content;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }};
};
