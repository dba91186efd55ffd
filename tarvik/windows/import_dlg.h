#pragma once

#include "common/widgets/bars/entry_dlg.h"

class QCheckBox;

/// Lets the user choose what of another file joins the show. All is chosen at first.
class CImportDlg : public CEntryDlg {
    Q_OBJECT

public:
    /// `items` says what the names stand for: "Scenes". With `pageOption` it also asks for a page of their own.
    CImportDlg(const QString &items, const QStringList &names, bool pageOption, QWidget *parent);

    QVector<bool> Chosen() const;  // by name
    bool OnNewPage() const;

private:
    QVector<QCheckBox *> boxes;
    QCheckBox *pageBox = nullptr;
};
