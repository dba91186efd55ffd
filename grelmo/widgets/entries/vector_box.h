#pragma once

#include <QItemDelegate>
#include <QVector3D>

class QSpinBox;

/// "10 ; 0 ; 45", as cells hold it.
QString VectorText(const QVector3D &vector);
/// The null vector unless there are three parts.
QVector3D VectorFromText(const QString &text);

/// Three whole numbers side by side.
class CSpinBoxVectorEdit : public QWidget {
    Q_OBJECT

public:
    CSpinBoxVectorEdit(int minimum, int maximum, QWidget *parent = nullptr);

    QVector3D GetValue() const;
    /// Without a signal. The range grows to hold the value, so that looking at a cell never changes it.
    void SetValue(const QVector3D &value);

signals:
    void valueChanged(const QVector3D &value);

private:
    std::array<QSpinBox *, 3> boxes;
};

/// Edits cells that hold a vector.
class CVectorBoxDelegate : public QItemDelegate {
    Q_OBJECT

public:
    CVectorBoxDelegate(int minimum, int maximum, QObject *parent = nullptr)
        : QItemDelegate(parent), minimum(minimum), maximum(maximum) {}

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;

signals:
    /// While it is edited.
    void valueChanged(const QVector3D &value);

private:
    const int minimum, maximum;
};
