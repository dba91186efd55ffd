/*
 * Delegates that edit table cells as a choice, a number or a time, and paint selected cells. Qt
 * calls createEditor, then setEditorData to load the cell's text, and setModelData to write it
 * back. The combo box and the time editor also end their edit themselves: they emit commitData,
 * where the value is to be kept, and then closeEditor.
 */
#include "common/widgets/tables/delegates.h"

#include <QApplication>
#include <QComboBox>
#include <QPainter>
#include <QTimer>

#include "common/base/shown_time.h"
#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/theme.h"
#include "common/widgets/times/clock_edit.h"

namespace {

constexpr int kLeastTimeEditWidth = 140;
constexpr int kOpeningMs = 10;

class CTimeCellEdit : public CSpinBoxTimeEdit {
public:
    explicit CTimeCellEdit(QWidget *parent) : CSpinBoxTimeEdit(parent, true) { EditCell(); }

    // Reads the time back from the fields, since they may not hold all of it: 01:05:07 loses its
    // hour here, and IsChanged has to compare with the 5 minutes and 7 seconds that are left.
    void Show(const QTime &time) {
        SetTime(time);
        shown = GetTime();
    }
    /// A time that is too long for it shows as a shorter one, and stays as it is.
    bool IsChanged() const { return GetTime() != shown; }

private:
    QTime shown;
};

QString CellText(const QModelIndex &index) {
    return index.data(Qt::EditRole).toString();
}

}  // namespace

CComboDelegate::CComboDelegate(std::function<QStringList()> items, QObject *parent)
    : QItemDelegate(parent), items(std::move(items)) {}

QWidget *CComboDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &) const {
    auto *combo = new QComboBox(parent);
    // Filled before the signals are connected: the first item added becomes the current one and
    // would count as a choice.
    combo->addItems(items());
    auto *self = const_cast<CComboDelegate *>(this);  // signals aren't const, though this function has to be
    const auto choose = [self, combo](int index) {
        // The same choice comes as both signals if it is a new one.
        combo->disconnect(self);
        emit self->comboChanged(index);
        // The commit reads the text from the editor, so it has to come before the close.
        emit self->commitData(combo);
        emit self->closeEditor(combo);
    };
    connect(combo, qOverload<int>(&QComboBox::currentIndexChanged), self, choose);
    connect(combo, qOverload<int>(&QComboBox::activated), self, choose);
    // Once the table has put the editor into its cell, and the mouse is let go: its release would choose at once.
    auto *opener = new QTimer(combo);
    // Asks again every 10 ms until no button is held. As a child of the combo box the timer ends
    // with it, should the edit close first.
    opener->callOnTimeout([combo, opener] {
        if (QApplication::mouseButtons() == Qt::NoButton) {
            opener->stop();
            combo->showPopup();
        }
    });
    opener->start(kOpeningMs);
    return combo;
}

void CComboDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const {
    auto *combo = static_cast<QComboBox *>(editor);
    // Without this the loaded text would itself count as a choice and end the edit at once. A text
    // that isn't in the list gives index -1, which selects nothing.
    const QSignalBlocker silent(combo);
    combo->setCurrentIndex(combo->findText(CellText(index)));
}

void CComboDelegate::setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const {
    model->setData(index, static_cast<QComboBox *>(editor)->currentText(), Qt::EditRole);
}

QStringList InOutItems() {
    return {QStringLiteral("In"), QStringLiteral("Out")};
}

QStringList FadeItems() {
    return {Translate(Text::Static), Translate(Text::Dynamic)};
}

QStringList UniverseItems(int universes) {
    QStringList items;
    for (int i = 1; i <= universes; ++i) {
        items += QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(i);
    }
    return items;
}

QWidget *CSpinBoxDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &) const {
    auto *box = new CNumberBox(parent);
    box->setRange(1, 100);
    return box;
}

void CSpinBoxDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const {
    // Text that is no number becomes 0, which the box raises to its minimum of 1.
    static_cast<QSpinBox *>(editor)->setValue(CellText(index).toInt());
}

void CSpinBoxDelegate::setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const {
    model->setData(index, QString::number(static_cast<QSpinBox *>(editor)->value()), Qt::EditRole);
}

QWidget *CTimeBoxDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &) const {
    auto *edit = new CTimeCellEdit(parent);
    // The cell's own text would show through the editor otherwise.
    edit->setAutoFillBackground(true);
    edit->setMinimumWidth(kLeastTimeEditWidth);  // it reaches over the next cell where its own is too narrow
    auto *self = const_cast<CTimeBoxDelegate *>(this);
    connect(edit, &CClockEdit::cellLeft, self, [self, edit](bool keep) {
        if (keep) {
            emit self->commitData(edit);
        }
        emit self->closeEditor(edit);
    });
    return edit;
}

void CTimeBoxDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const {
    static_cast<CTimeCellEdit *>(editor)->Show(ToMinutes(CellText(index)));
}

void CTimeBoxDelegate::setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const {
    const auto &edit = *static_cast<CTimeCellEdit *>(editor);
    // Opening and leaving a cell must not replace a longer time by the part of it that the fields
    // could show.
    if (edit.IsChanged()) {
        // Sent before the model is written, so a slot that is called directly still finds the old
        // text there.
        emit const_cast<CTimeBoxDelegate *>(this)->timeChanged(edit.GetTime(), index.row());
        model->setData(index, MinutesText(edit.GetTime()), Qt::EditRole);
    }
}

/// Qt's own would end the edit with every Tab; the editor tells when it ends.
bool CTimeBoxDelegate::eventFilter(QObject *editor, QEvent *event) {
    // False lets the key go on to the editor, whose cellLeft then ends the edit.
    return event->type() != QEvent::KeyPress && QItemDelegate::eventFilter(editor, event);
}

void CPlainSelectionDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                    const QModelIndex &index) const {
    QStyleOptionViewItem plain(option);
    if (highlight && (option.state & QStyle::State_Selected)) {
        painter->fillRect(option.rect, option.palette.highlight());
        // The base class paints without the selected state below and so takes the Text colour; a
        // cell with a ForegroundRole still gets its own.
        plain.palette.setBrush(QPalette::Text, option.palette.highlightedText());
    }
    // Replaces all flags, so the style draws no selection, focus or hover, and a disabled cell
    // looks enabled.
    plain.state = QStyle::State_Enabled;
    QStyledItemDelegate::paint(painter, plain, index);
}

void CFrameDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const {
    QItemDelegate::paint(painter, option, index);
    if (option.state & QStyle::State_Selected) {
        painter->save();
        painter->setPen(QPen(Theme().Color(Col::SelectedEntry), 2));
        painter->setBrush(Qt::NoBrush);
        // In a 100 x 20 cell at the origin this runs from (3, 1) to (96, 17), which leaves room
        // for the pen's width of 2.
        painter->drawRect(QRect(option.rect.topLeft() + QPoint(3, 1), option.rect.bottomRight() - QPoint(3, 2)));
        painter->restore();
    }
}
