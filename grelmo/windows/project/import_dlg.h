#pragma once

#include "common/widgets/bars/entry_dlg.h"

class QListWidget;

/// Asks which of the scenes and transitions of another project are wanted.
class CImportDlg : public CEntryDlg {
public:
    CImportDlg(const QStringList &sceneNames, const QStringList &transitionNames, QWidget *parent);

    // Indexes in the lists of names.
    QVector<int> ChosenScenes() const;
    QVector<int> ChosenTransitions() const;

private:
    QListWidget *scenes, *transitions;
};
