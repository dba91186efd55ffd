#pragma once

#include <QDialog>
#include <QVariant>

#include "common/widgets/working_copy.h"

/// What stands in a part's fields, the part itself included. A control of one's own counts when its value is a USER
/// property.
QVariantList FieldValues(const QWidget &part);

/// The working copy of a dialog that keeps it with accept().
class CDialogCopy : public CWorkingCopy {
public:
    CDialogCopy(QDialog &dialog, std::function<bool()> isChanged);
};

/// The same for a dialog that is nothing but what stands in its fields: they have changed when they show something else
/// than at the beginning.
class CFieldsCopy : public CDialogCopy {
public:
    explicit CFieldsCopy(QDialog &dialog) : CFieldsCopy(dialog, dialog) {}
    /// Only the fields within a part of the dialog count.
    CFieldsCopy(QDialog &dialog, const QWidget &part);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    const QWidget &fields;
    QVariantList values;
    bool isShown = false;
};
