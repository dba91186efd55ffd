#include "common/widgets/dialog_copy.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QEvent>
#include <QMetaProperty>
#include <QToolButton>

QVariantList FieldValues(const QWidget &part) {
    QVariantList values;
    QList<const QWidget *> fields{&part};
    for (const QWidget *child : part.findChildren<QWidget *>()) {
        fields.append(child);
    }
    for (const QWidget *field : qAsConst(fields)) {
        // What is selected in a list, or which tool is down, changes nothing yet.
        const QMetaProperty value = field->metaObject()->userProperty();
        if (value.isValid() && !qobject_cast<const QAbstractItemView *>(field) &&
            !qobject_cast<const QToolButton *>(field)) {
            values.append(value.read(field));
        }
    }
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
