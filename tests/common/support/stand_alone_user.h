#pragma once

#include <gtest/gtest.h>

#include <QApplication>
#include <QLabel>
#include <QMenu>
#include <QMessageBox>
#include <QMimeData>
#include <QPointer>
#include <QSignalSpy>
#include <QTest>

#include "common/windows/standalone/scenes/sa_device_ctrl.h"
#include "common/windows/standalone/scenes/sa_table_wnd.h"
#include "common/windows/standalone/writing/sa_progress_dlg.h"
#include "common/windows/standalone/writing/sa_write_bar.h"

// What the user of a stand-alone window does in any program.

template <class Widget>
Widget &Inside(const QWidget &window) {
    for (QWidget *widget : window.findChildren<QWidget *>()) {
        if (auto *found = dynamic_cast<Widget *>(widget)) {
            return *found;
        }
    }
    throw std::runtime_error("no such window");
}

/// In the middle of the button with this number.
inline QPoint OnButton(const CSaDeviceCtrl &panel, int button) {
    constexpr int kStep = 4;
    QRect found;
    for (int y = 0; y < panel.height(); y += kStep) {
        for (int x = 0; x < panel.width(); x += kStep) {
            found |= panel.ButtonAt({x, y}) == button ? QRect(x, y, 1, 1) : QRect();
        }
    }
    EXPECT_TRUE(found.isValid()) << "no button " << button;
    return found.center();
}

/// False when the widget doesn't take the current scene there.
inline bool DropScene(QWidget &target, const QPoint &point) {
    QMimeData data;
    data.setData(kSaSceneFormat, {});
    QDragEnterEvent enter(point, Qt::MoveAction, &data, Qt::LeftButton, {});
    QDropEvent drop(point, Qt::MoveAction, &data, Qt::LeftButton, {});
    QCoreApplication::sendEvent(&target, &enter);
    return enter.isAccepted() && QCoreApplication::sendEvent(&target, &drop) && drop.isAccepted();
}

/// The entries of the menu that is open; the named one is chosen.
inline QString UseMenu(const QString &entry = {}) {
    const QPointer<QMenu> menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    QStringList entries;
    for (QAction *action : menu ? menu->actions() : QList<QAction *>()) {
        entries += action->text();
        if (action->text() == entry) {
            menu->hide();
            action->trigger();
        }
    }
    delete menu;
    return entries.join('|');
}

inline QString RightClick(QWidget &widget, const QPoint &point, const QString &entry = {}) {
    QContextMenuEvent event(QContextMenuEvent::Mouse, point, widget.mapToGlobal(point));
    QCoreApplication::sendEvent(&widget, &event);
    return UseMenu(entry);
}

/// What the operation tells at its end; empty for a success.
inline QString OutcomeOf(const QWidget &window, const std::function<void(CSaWriter &)> &operation) {
    CSaWriter &writer = *Inside<CSaWriteBar>(window).writer;
    QSignalSpy finished(&writer, &CSaWriter::finished);
    operation(writer);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !finished.isEmpty(); }, 60000));
    auto &progress = Inside<CSaProgressDlg>(window);
    EXPECT_EQ(finished.value(0).value(0).toBool(), !progress.isVisible());
    const QString told = progress.isVisible() ? progress.findChild<QLabel *>("message")->text() : QString();
    progress.reject();
    return told;
}

/// What the boxes say that nobody waits for, as after a successful write. They close.
inline QString ReadBoxes() {
    QString texts;
    for (QWidget *window : QApplication::topLevelWidgets()) {
        if (auto *box = qobject_cast<QMessageBox *>(window); box && box->isVisible()) {
            texts += box->text();
            box->close();
        }
    }
    return texts;
}
