/*
 * Checks that the menus and the tool bar hold just the commands that were offered, and that their
 * texts follow the language. The fixture puts the actions on a bare main window; a test offers
 * handlers, calls Build, and then reads the menus back or sends keys and events to the window.
 */
#include "tarvik/shell/frame/main_actions.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QContextMenuEvent>
#include <QMainWindow>
#include <QMenuBar>
#include <QTest>
#include <QToolBar>

#include "common/base/texts.h"

namespace {

struct Actions : testing::Test {
    Actions() { LoadTranslations(":/Tarvik/Resources/"); }
    ~Actions() override { SetLanguage(0); }

    // Flattens the menu bar into one list, with entries indented by two spaces and "-" for a
    // separator, so that one comparison also checks order and grouping.
    QStringList MenuTexts() {
        QStringList texts;
        for (const QAction *menu : window.menuBar()->actions()) {
            texts.append(menu->text());
            for (const QAction *entry : menu->menu()->actions()) {
                texts.append(entry->isSeparator() ? "-" : "  " + entry->text());
            }
        }
        return texts;
    }

    QMainWindow window;
    CMainActions actions{window};
};

}  // namespace

TEST_F(Actions, ShowOnlyWhatIsOffered) {
    int opened = 0, closed = 0;
    actions.Offer(Command::Open, [&] { opened++; });
    actions.Offer(Command::Close, [&] { closed++; });
    actions.Offer(Command::ReleaseAll, [] {});
    actions.Build();
    EXPECT_EQ(MenuTexts(), QStringList({"File", "  Open", "-", "  Close", "Edit", "  Release All\tCtrl+Y"}));
    EXPECT_EQ(actions.ToolBar().actions().size(), 3);  // with a separator

    window.show();
    // Shortcuts need an active window, so the keys wait for it.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    QTest::keyClick(&window, Qt::Key_O, Qt::ControlModifier);
    QTest::keyClick(&window, Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(closed, 0);

    // Nobody takes the tool bar away by a right click beside the menus.
    const QPoint beside(window.menuBar()->width() - 5, 5);
    QContextMenuEvent click(QContextMenuEvent::Mouse, beside, window.menuBar()->mapToGlobal(beside));
    QCoreApplication::sendEvent(window.menuBar(), &click);
    EXPECT_EQ(QApplication::activePopupWidget(), nullptr);
}

TEST_F(Actions, FollowTheLanguage) {
    actions.Offer(Command::Link3D, [] {});
    actions.Build();
    actions.SetText(Command::Link3D, Text::Stop3D);
    EXPECT_EQ(actions[Command::Link3D].text(), "Stop 3D");
    SetLanguage(2);
    actions.Retranslate();
    EXPECT_EQ(actions[Command::Link3D].text(), Translate(Text::Stop3D));
    // Comparing with Translate alone would also pass if the language had stayed the same.
    EXPECT_NE(actions[Command::Link3D].text(), "Stop 3D");
}
