/*
 * Drives the cell delegates as a user would, with real key and mouse events on a shown table, and
 * reads the result back from the cell's text and the delegate's signals. EditedCell opens an
 * editor on a one-cell table, and its lookups find that editor among the viewport's children.
 * Editors close through the event loop, so the tests poll with qWaitFor instead of checking at
 * once. Paint needs no window: it renders a cell into an image whose pixels are then compared.
 */
#include "common/widgets/tables/delegates.h"

#include <gtest/gtest.h>

#include <QComboBox>
#include <QLineEdit>
#include <QPainter>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTableWidget>
#include <QtTest>

#include "common/widgets/times/clock_edit.h"

namespace {

/// A table of one cell that is being edited.
struct EditedCell {
    // The delegate must be set before editItem, since it creates the editor. The table does not
    // own it, so callers declare the delegate before the cell and it outlives the table. The
    // window has to be active before editing starts, or the editor could miss the keyboard focus.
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
    // Runs the event loop until the text matches or the default timeout ends, so a commit that
    // arrives a little after the key press still counts.
    bool WaitForText(const QString &text) {
        return QTest::qWaitFor([&] { return Text() == text; });
    }

    QTableWidget table;
};

// Red background, green highlight and white canvas are three distinct colors, so a pixel tells
// which of them the delegate let through. The selected flag is the one thing that differs between
// two calls.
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
    // The choice is a zero-based index: from "Two" (1) one step down gives "Three" (2). In the
    // second case the entry stays the same, yet Return still has to end the edit and report 1.
    const Case cases[] = {{"Two", 1, "Three", 2}, {"Two", 0, "Two", 1}, {"One", 1, "Two", 1}};
    for (const Case &one : cases) {
        SCOPED_TRACE(one.before);
        choices.clear();
        EditedCell cell(delegate, one.before);
        auto *combo = cell.Find<QComboBox>();
        ASSERT_TRUE(combo);
        // The keys below go to the list's view, so they would be of no use before it is visible.
        ASSERT_TRUE(QTest::qWaitFor([combo] { return combo->view()->isVisible(); })) << "the list opens by itself";
        for (int i = 0; i < one.moves; ++i) {
            QTest::keyClick(combo->view(), Qt::Key_Down);
        }
        QTest::keyClick(combo->view(), Qt::Key_Return);
        // A closed editor is deleted later by the event loop; the cell's text is compared once it
        // is gone.
        EXPECT_TRUE(QTest::qWaitFor([&cell] { return !cell.Find<QComboBox>(); }));
        EXPECT_EQ(cell.Text(), one.after);
        ASSERT_EQ(choices.size(), 1);
        EXPECT_EQ(choices[0][0].toInt(), one.choice);
    }
}

TEST(ComboDelegate, TheListWaitsForTheMouseAndStaysOpen) {
    CComboDelegate delegate([] { return QStringList{"One", "Two", "Three"}; });
    QTableWidget table(1, 1);
    table.setItem(0, 0, new QTableWidgetItem("Two"));
    table.setItemDelegate(&delegate);
    table.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&table));
    QWindow *window = table.windowHandle();
    // The events go to the window, so the cell's center is mapped from the viewport to the table,
    // which is the top-level widget here.
    const QPoint cell = table.viewport()->mapTo(&table, table.visualItemRect(table.item(0, 0)).center());
    QTest::mousePress(window, Qt::LeftButton, {}, cell);
    table.editItem(table.item(0, 0));
    const auto isOpen = [&table] {
        auto *combo = table.viewport()->findChild<QComboBox *>();
        return combo && combo->view()->isVisible();
    };
    // A wait that is meant to fail: the list has to stay closed for the full 200 ms while the
    // button is down.
    EXPECT_FALSE(QTest::qWaitFor(isOpen, 200)) << "the button that is still held would choose";
    QTest::mouseRelease(window, Qt::LeftButton, {}, cell);
    ASSERT_TRUE(QTest::qWaitFor(isOpen));
    // The reverse check: once open, the list must not close again within 200 ms, so the release
    // itself chooses nothing.
    EXPECT_FALSE(QTest::qWaitFor([&] { return !isOpen(); }, 200));
}

TEST(ComboDelegate, UnknownTextChoosesNothing) {
    CComboDelegate delegate([] { return UniverseItems(128); });
    EditedCell cell(delegate, "other");
    EXPECT_EQ(cell.Find<QComboBox>()->count(), 128);
    // Qt uses -1 for a combo box without a current entry; a 0 here would silently turn "other"
    // into the first universe.
    EXPECT_EQ(cell.Find<QComboBox>()->currentIndex(), -1);
}

TEST(SpinBoxDelegate, KeepsNumbersInRange) {
    CSpinBoxDelegate delegate;
    EditedCell cell(delegate, "250");
    auto *box = cell.Find<QSpinBox>();
    EXPECT_EQ(box->value(), 100);
    // Without the selection the 7 would be added to the 100 that is already there.
    box->selectAll();
    QTest::keyClicks(box, "7");
    QTest::keyClick(box, Qt::Key_Return);
    EXPECT_TRUE(cell.WaitForText("7"));
}

TEST(TimeBoxDelegate, TypedTimesAreTakenOnceTheyAreDone) {
    struct Case {
        const char *what;
        std::function<void(QTableWidget &)> type;
        const char *after;
    };
    // The focus widget is looked up at each call, so text typed after a Tab lands in the field
    // that Tab moved to.
    const auto type = [](const char *text) { QTest::keyClicks(QApplication::focusWidget(), text); };
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    // The cell starts at "01m 05s 040" with the seconds focused. So "7" gives 07s, Tab leads on to
    // the 040 and Backtab to the minutes. Escape drops both typed fields, while moving the focus
    // to the line edit beside the table commits.
    const Case cases[] = {
        {"a number alone means seconds", [&](QTableWidget &) { type("7"), press(Qt::Key_Return); }, "01m 07s 040"},
        {"from field to field",
         [&](QTableWidget &) { type("7"), press(Qt::Key_Tab), type("80"), press(Qt::Key_Return); }, "01m 07s 080"},
        {"and back", [&](QTableWidget &) { press(Qt::Key_Backtab), type("2"), press(Qt::Key_Return); }, "02m 05s 040"},
        {"the old one is left",
         [&](QTableWidget &) { type("7"), press(Qt::Key_Tab), type("80"), press(Qt::Key_Escape); }, "01m 05s 040"},
        {"a click elsewhere",
         [&](QTableWidget &table) { type("7"), table.parentWidget()->findChild<QLineEdit *>("beside")->setFocus(); },
         "01m 07s 040"},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        QWidget window;
        auto *beside = new QLineEdit(&window);
        beside->setObjectName("beside");
        auto *table = new QTableWidget(1, 1, &window);
        table->resize(400, 200);
        window.resize(400, 200);
        CTimeBoxDelegate delegate;
        QSignalSpy changes(&delegate, &CTimeBoxDelegate::timeChanged);
        table->setItem(0, 0, new QTableWidgetItem("01m 05s 040"));
        table->setItemDelegate(&delegate);
        window.show();
        window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        table->editItem(table->item(0, 0));
        ASSERT_TRUE(table->viewport()->findChild<CClockEdit *>()->isAncestorOf(QApplication::focusWidget()));
        one.type(*table);
        EXPECT_TRUE(QTest::qWaitFor([table] { return !table->viewport()->findChild<CClockEdit *>(); }));
        EXPECT_EQ(table->item(0, 0)->text(), one.after);
        // An edit that leaves the old time must not report a change; the others report exactly
        // one, even when two fields were typed.
        EXPECT_EQ(changes.size(), QString(one.after) == "01m 05s 040" ? 0 : 1);
    }
}

TEST(SelectionDelegates, KeepTheColorsOfTheCell) {
    const QPoint corner(1, 1);
    // Three pixels in and halfway down the 20 pixel high image, where a selected cell must differ
    // from its corner.
    const QPoint frame(3, 10);
    EXPECT_EQ(Paint(CPlainSelectionDelegate(false), true), Paint(CPlainSelectionDelegate(false), false));
    EXPECT_EQ(Paint(CFrameDelegate(), false).pixelColor(corner), QColor(Qt::red));
    EXPECT_NE(Paint(CFrameDelegate(), true).pixelColor(frame), Paint(CFrameDelegate(), true).pixelColor(corner));
}
