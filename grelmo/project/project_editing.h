#pragma once

#include <QtGui/QColor>

#include "grelmo/project/forward.h"

/// Takes things out of the project so that nothing is left pointing to them or naming them by an old number. An index
/// outside its list does nothing. The caller marks the project as modified and refreshes its windows.
class CProjectEditing {
public:
    explicit CProjectEditing(CProject &project) : project(project) {}
    Q_DISABLE_COPY(CProjectEditing)

    /// False while the scene plays.
    bool RemoveScene(int index);
    /// Appends the copy.
    bool DuplicateScene(int index);
    /// False while anything plays. Selections keep what they have of other matrices; those of the list go without any.
    bool RemoveMatrix(int index);
    /// Before others take their place; what names a matrix by number isn't touched.
    void ClearMatrices();
    void RemoveTriggerButton(int index);
    void RemoveSelection(int index);
    void RemoveTransition(int index);

    /// Makes it the shape of the current selection too; see MakeShapeMask. False when the picture can't be read.
    bool AddCustomShape(const QString &path, const QColor &key, int tolerance);
    /// Selections that had it are without a shape afterwards.
    bool RemoveCustomShape(int index);

private:
    CProject &project;
};
