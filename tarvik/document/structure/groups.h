#pragma once

#include <QtCore/QString>

#include "tarvik/model/forward.h"

/// The fixture groups. Each has a place in the list of layouts of every fixture and matrix.
class CGroups {
public:
    explicit CGroups(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CGroups)

    CGroup &CreateGroup(const QString &name);  // of the selection; becomes the current one
    void AddSelectionToGroup(int index);       // becomes the current one; not the first group
    void RemoveGroup(int index);               // not the first one
    void SwapGroups(int a, int b);             // not the first one
    /// The selected fixtures, and their matrices as a whole, leave the current group; not the first one.
    void RemoveSelectionFromGroup();

private:
    CShow &show;
};
