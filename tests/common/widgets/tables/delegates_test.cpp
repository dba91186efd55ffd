#include "common/widgets/tables/delegates.h"

#include <gtest/gtest.h>

#include <QComboBox>
#include <QPainter>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTableWidget>
#include <QtTest>

#include "common/widgets/times/clock_edit.h"

namespace {

/// A table of one cell that is being edited.
struct EditedCell {
    EditedCell(QAbstractItemDelegate &delegate, const QString &text) : table(1, 1) {
        table.setItem(0, 0, new QTableWidgetItem(text));
        table.setItemDelegate(&delegate);
        table.resize(400, 200);
        table.show();
        table.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&table));
        table.editItem(table.item(0, 0));
    }

    template <class Editor>
    Editor *Find() {
        return table.viewport()->findChild<Editor *>();
    }
    QString Text() { return table.item(0, 0)->text(); }
    bool WaitForText(const QString &text) {
        return QTest::qWaitFor([&] { return Text() == text; });
    }

    QTableWidget table;
};

QImage Paint(const QAbstractItemDelegate &delegate, bool selected) {
    QTableWidget table(1, 1);
    table.setItem(0, 0, new QTableWidgetItem("A"));
    table.item(0, 0)->setBackground(Qt::red);
    QImage image(60, 20, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    QStyleOptionViewItem option;
    option.rect = image.rect();
    option.palette.setColor(QPalette::Highlight, Qt::green);
    option.state = QStyle::State_Enabled;
    option.state.setFlag(QStyle::State_Selected, selected);
    delegate.paint(&painter, option, table.model()->index(0, 0));
    return image;
}

}  // namespace

TEST(ComboDelegate, AChoiceEndsTheEdit) {
    CComboDelegate delegate([] { return QStringList{"One", "Two", "Three"}; });
    QSignalSpy choices(&delegate, &CComboDelegate::comboChanged);
    struct Case {
        const char *before;
        int moves;
        const char *after;
        int choice;
    };
    const Case cases[] = {{"Two", 1, "Three", 2}, {"Two", 0, "Two", 1}, {"One", 1, "Two", 1}};
    for (const Case &one : cases) {
        SCOPED_TRACE(one.before);
        choices.clear();
        EditedCell cell(delegate, one.before);
        auto *combo = cell.Find<QComboBox>();
        ASSERT_TRUE(combo);
        ASSERT_TRUE(QTest::qWaitFor([combo] { return combo->view()->isVisible(); })) << "the list opens by itself";
        for (int i = 0; i < one.moves; ++i) {
            QTest::keyClick(combo->view(), Qt::Key_Down);
        }
        QTest::keyClick(combo->view(), Qt::Key_Return);
        EXPECT_TRUE(QTest::qWaitFor([&cell] { return !cell.Find<QComboBox>(); }));
        EXPECT_EQ(cell.Text(), one.after);
        ASSERT_EQ(choices.size(), 1);
        EXPECT_EQ(choices[0][0].toInt(), one.choice);
    }
}

TEST(ComboDelegate, UnknownTextChoosesNothing) {
    CComboDelegate delegate([] { return UniverseItems(128); });
    EditedCell cell(delegate, "other");
    EXPECT_EQ(cell.Find<QComboBox>()->count(), 128);
    EXPECT_EQ(cell.Find<QComboBox>()->currentIndex(), -1);
}

TEST(SpinBoxDelegate, KeepsNumbersInRange) {
    CSpinBoxDelegate delegate;
    QSignalSpy changes(&delegate, &CSpinBoxDelegate::valueChanged);
    EditedCell cell(delegate, "250");
    auto *box = cell.Find<QSpinBox>();
    EXPECT_EQ(box->value(), 100);
    EXPECT_EQ(changes.size(), 0);
    box->selectAll();
    QTest::keyClicks(box, "7");
    EXPECT_EQ(changes.size(), 1);
    QTest::keyClick(box, Qt::Key_Return);
    EXPECT_TRUE(cell.WaitForText("7"));
}

TEST(TimeBoxDelegate, ReadsAndWritesTimes) {
    CTimeBoxDelegate delegate;
    EditedCell cell(delegate, "01m 05s 040");
    auto *edit = cell.Find<CClockEdit>();
    ASSERT_TRUE(edit);
    EXPECT_EQ(edit->GetTime(), QTime(0, 1, 5, 40));
    // The first field has the keyboard, and Return ends the edit from there.
    QWidget *field = QApplication::focusWidget();
    ASSERT_TRUE(edit->isAncestorOf(field));
    QTest::keyClick(field, Qt::Key_Up);
    QTest::keyClick(field, Qt::Key_Return);
    EXPECT_TRUE(cell.WaitForText("02m 05s 040"));
    EXPECT_TRUE(QTest::qWaitFor([&cell] { return !cell.Find<CClockEdit>(); }));
}

TEST(SelectionDelegates, KeepTheColorsOfTheCell) {
    const QPoint corner(1, 1);
    const QPoint frame(3, 10);
    EXPECT_EQ(Paint(CPlainSelectionDelegate(false), true), Paint(CPlainSelectionDelegate(false), false));
    EXPECT_EQ(Paint(CFrameDelegate(), false).pixelColor(corner), QColor(Qt::red));
    EXPECT_NE(Paint(CFrameDelegate(), true).pixelColor(frame), Paint(CFrameDelegate(), true).pixelColor(corner));
}
