#include "common/widgets/dialog_copy.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QEvent>
#include <QMetaProperty>
#include <QToolButton>
#include <map>

namespace {

/// By their fields, whose order changes: what a tab shows comes last among its like.
using Values = std::map<const QWidget *, QVariant>;

void AddFieldValues(const QWidget &field, Values &values) {
    // What is selected in a list, or which tool is down, changes nothing yet.
    const QMetaProperty value = field.metaObject()->userProperty();
    if (value.isValid() && !qobject_cast<const QAbstractItemView *>(&field) &&
        !qobject_cast<const QToolButton *>(&field)) {
        values[&field] = value.read(&field);
    }
    if (qobject_cast<const QComboBox *>(&field)) {
        return;  // what it is made of comes and goes
    }
    for (const QWidget *part : field.findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly)) {
        AddFieldValues(*part, values);
    }
}

}  // namespace

QVariantList FieldValues(const QWidget &part) {
    Values values;
    AddFieldValues(part, values);
    QVariantList list;
    for (const auto &[field, value] : values) {
        list.append(value);
    }
    return list;
}

CDialogCopy::CDialogCopy(QDialog &dialog, std::function<bool()> isChanged)
    : CWorkingCopy(dialog, std::move(isChanged), [&dialog] {
          dialog.accept();
          return !dialog.isVisible();
      }) {}

CFieldsCopy::CFieldsCopy(QDialog &dialog, const QWidget &part)
    : CDialogCopy(dialog, [this] { return isShown && FieldValues(fields) != values; }), fields(part) {}

bool CFieldsCopy::eventFilter(QObject *object, QEvent *event) {
    if (event->type() == QEvent::Show && !isShown) {
        values = FieldValues(fields);
        isShown = true;
    }
    return CDialogCopy::eventFilter(object, event);
}
