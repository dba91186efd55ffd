/*
 * Lets the user edit a vector of three numbers inside a cell that holds it as text. The delegate
 * parses the text into three boxes when an edit starts and writes it back when the view commits.
 * Until then each change in a box is passed on as valueChanged, while the model keeps the old
 * text.
 */
#include "grelmo/widgets/entries/vector_box.h"

#include <QBoxLayout>

#include "common/widgets/numbers/number_box.h"

QString VectorText(const QVector3D &vector) {
    return QStringLiteral("%1 ; %2 ; %3").arg(vector.x()).arg(vector.y()).arg(vector.z());
}

// The spaces belong to the separator, so "10;0;45" is one part and gives the null vector. A part
// that isn't a whole number becomes 0.
QVector3D VectorFromText(const QString &text) {
    const QStringList parts = text.split(QStringLiteral(" ; "));
    return parts.size() == 3 ? QVector3D(parts[0].toInt(), parts[1].toInt(), parts[2].toInt()) : QVector3D();
}

CSpinBoxVectorEdit::CSpinBoxVectorEdit(int minimum, int maximum, QWidget *parent) : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(0);
    for (QSpinBox *&box : boxes) {
        box = new CNumberBox(this);
        box->setRange(minimum, maximum);
        box->setWrapping(true);
        row->addWidget(box);
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [this] { emit valueChanged(GetValue()); });
    }
    setFocusProxy(boxes.front());
}

QVector3D CSpinBoxVectorEdit::GetValue() const {
    return QVector3D(boxes[0]->value(), boxes[1]->value(), boxes[2]->value());
}

void CSpinBoxVectorEdit::SetValue(const QVector3D &value) {
    // Silences only this widget: the boxes still signal and their lambdas run, but the
    // valueChanged they emit goes nowhere.
    const QSignalBlocker silent(this);
    for (int axis = 0; axis < 3; ++axis) {
        QSpinBox &box = *boxes[size_t(axis)];
        const int number = int(value[axis]);
        // With a range of 0 to 100, a value of -5 makes it -5 to 100. Otherwise setValue would
        // clamp the number, and committing would store the clamped one.
        box.setRange(std::min(box.minimum(), number), std::max(box.maximum(), number));
        box.setValue(number);
    }
}

QWidget *CVectorBoxDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &) const {
    auto *edit = new CSpinBoxVectorEdit(minimum, maximum, parent);
    edit->setAutoFillBackground(true);
    edit->setMinimumWidth(edit->sizeHint().width());  // it reaches over the next cell where its own is too narrow
    connect(edit, &CSpinBoxVectorEdit::valueChanged, this, &CVectorBoxDelegate::valueChanged);
    return edit;
}

void CVectorBoxDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const {
    static_cast<CSpinBoxVectorEdit *>(editor)->SetValue(VectorFromText(index.data(Qt::EditRole).toString()));
}

void CVectorBoxDelegate::setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const {
    model->setData(index, VectorText(static_cast<CSpinBoxVectorEdit *>(editor)->GetValue()), Qt::EditRole);
}
