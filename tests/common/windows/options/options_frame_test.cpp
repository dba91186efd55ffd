/*
 * Runs COptionsFrame with three pages that write each construction, refresh and apply into one
 * shared log, so a single string shows which pages were built and in what order they were called.
 * Page c is already shown when a test begins, which is why its entries come first.
 */
#include "common/windows/options/options_frame.h"

#include <QTest>

#include "common/windows/options/option_page.h"
#include "tests/common/support/form_user.h"

namespace {

struct Frame : testing::Test {
    struct Page : COptionPage {
        Page(QString &told, char letter) : log(told), name(letter) { log += QString("new ") + name + ';'; }
        void Apply() override { log += QString("apply ") + name + ';'; }
        void Refresh() override { log += QString("show ") + name + ';'; }
        QString &log;
        const char name;
    };

    Frame() {
        for (const char name : {'a', 'b', 'c'}) {
            frame.AddPage({}, "", [this, name] { return new Page(log, name); });
        }
        frame.ShowPage(2);
        frame.show();
    }

    QString log;
    COptionsFrame frame;
};

}  // namespace

TEST_F(Frame, BuildsAPageWhenItIsFirstShownAndAppliesInTheOrderOfTheRows) {
    frame.ShowPage(0);
    frame.ShowPage(2);
    EXPECT_EQ(std::exchange(log, {}), "new c;show c;new a;show a;show c;");
    frame.Apply();
    EXPECT_EQ(std::exchange(log, {}), "apply c;");
    frame.ApplyAll();
    // Page b was never shown and so never built; ApplyAll passes it over.
    EXPECT_EQ(log, "apply a;apply c;");
}

TEST_F(Frame, CannotBeLeftWhileAPageLocksIt) {
    emit frame.BuiltPage(2)->lockDialog(true);
    QTest::keyClick(&frame, Qt::Key_Escape);
    QTest::keyClick(&frame, Qt::Key_Return);
    frame.close();
    EXPECT_TRUE(frame.isVisible());

    emit frame.BuiltPage(2)->lockDialog(false);
    // Enter from the keypad leaves the frame open, Return accepts it.
    QTest::keyClick(&frame, Qt::Key_Enter);
    EXPECT_TRUE(frame.isVisible());
    QTest::keyClick(&frame, Qt::Key_Return);
    EXPECT_EQ(frame.result(), QDialog::Accepted);
}
