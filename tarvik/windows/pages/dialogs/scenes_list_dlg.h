#pragma once

#include <QVector>

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/model/forward.h"

/// Chooses the scenes of a page that another one stops when it starts.
class CScenesListDlg : public CEntryDlg {
    Q_OBJECT

public:
    CScenesListDlg(const CPage &page, const CScene &scene, QWidget *parent);

    /// In the order in which they were ticked.
    const QVector<CScene *> &Chosen() const { return chosen; }

    /// Asks for the scene's own list. False when the user cancelled; the list is then as before.
    static bool EditReleaseList(const CPage &page, CScene &scene, QWidget *parent);

private:
    QVector<CScene *> chosen;
};
