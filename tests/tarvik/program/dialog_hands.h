/*
 * Clicks, types and closes by key in dialogs. Typing goes to whatever has the focus, so the dialog
 * must be up and its field chosen before.
 */
#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "tests/tarvik/program/desk_program.h"

// What a user does in the desk's dialogs, which are named by a pattern of their title.

inline void ClickIn(CDeskProgram &desk, const QString &title, const QPoint &point) {
    const qulonglong window = desk.WaitForWindow(title);
    ASSERT_NE(window, 0u) << title.toStdString();
    desk.Display().Tool({"mousemove", "--window", QString::number(window), QString::number(point.x()),
                         QString::number(point.y()), "click", "1"});
}

inline void Enter(CDisplay &display, const QString &text) {
    // With all selected, the text replaces what the field held.
    display.Key("ctrl+a");
    display.Type(text);
}

inline void CloseDialog(CDeskProgram &desk, const QString &title, const QString &key) {
    ASSERT_NE(desk.WaitForWindow(title), 0u);
    desk.Display().Key(key);
    ASSERT_TRUE(QTest::qWaitFor(
        [&] {
            // This asks for the title, so a following window with the same one prolongs the wait.
            return desk.Display().Tool({"search", "--onlyvisible", "--name", title}).trimmed().isEmpty();
        },
        30000));
}
