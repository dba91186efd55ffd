#pragma once

#include <QItemDelegate>
#include <QStringList>
#include <QStyledItemDelegate>
#include <QTime>
#include <functional>

// How cells of tables and lists are edited and painted. All of them keep a cell's value as text under Qt::EditRole.

/// A cell whose text is chosen from a list, which opens at once. A choice ends the edit.
class CComboDelegate : public QItemDelegate {
    Q_OBJECT

public:
    /// The items are asked for each time that a list opens.
    explicit CComboDelegate(std::function<QStringList()> items, QObject *parent = nullptr);

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;

signals:
    /// Comes before the cell has its new text.
    void comboChanged(int index);

private:
    std::function<QStringList()> items;
};

// Lists that several tables offer.

QStringList InOutItems();
QStringList FadeItems();                   ///< static, dynamic
QStringList UniverseItems(int universes);  ///< numbered from 1

/// A number between 1 and 100.
class CSpinBoxDelegate : public QItemDelegate {
    Q_OBJECT

public:
    explicit CSpinBoxDelegate(QObject *parent = nullptr) : QItemDelegate(parent) {}

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;
};

/// A time such as "01m 05s 040".
class CTimeBoxDelegate : public QItemDelegate {
    Q_OBJECT

public:
    explicit CTimeBoxDelegate(QObject *parent = nullptr) : QItemDelegate(parent) {}

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;

signals:
    /// At the end of the edit, if it is a new one. By then the table may have another current row.
    void timeChanged(const QTime &time, int row);

protected:
    bool eventFilter(QObject *editor, QEvent *event) override;
};

/// Selected cells keep their own colours: on a plain highlight, or without any mark.
class CPlainSelectionDelegate : public QStyledItemDelegate {
    Q_OBJECT

public:
    explicit CPlainSelectionDelegate(bool highlight = true, QObject *parent = nullptr)
        : QStyledItemDelegate(parent), highlight(highlight) {}

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override;

private:
    bool highlight;
};

/// Selected entries have a frame as well.
class CFrameDelegate : public QItemDelegate {
    Q_OBJECT

public:
    explicit CFrameDelegate(QObject *parent = nullptr) : QItemDelegate(parent) {}

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
};
