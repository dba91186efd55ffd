#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <QTabWidget>
#include <QTableWidget>
#include <QTest>
#include <stdexcept>

// Finds the controls of a window that is on screen as a person does, by the words that he sees.

/// Those that are in sight, in the order of reading.
template <class Widget>
QList<Widget *> AllVisible(QWidget &window, const std::function<bool(const Widget &)> &matches) {
    QApplication::processEvents();  // until then, what was just shown has no place
    QList<Widget *> found;
    for (Widget *widget : window.findChildren<Widget *>()) {
        if (widget->isVisible() && matches(*widget)) {
            found += widget;
        }
    }
    const auto place = [&window](const Widget *widget) {
        const QPoint centre = widget->mapTo(&window, widget->rect().center());
        return std::pair(centre.y() / 8, centre.x());
    };
    std::stable_sort(found.begin(), found.end(), [&](auto *a, auto *b) { return place(a) < place(b); });
    return found;
}

template <class Widget>
Widget &Visible(QWidget &window, const std::function<bool(const Widget &)> &matches, int nth = 0) {
    constexpr int kLayoutMs = 5000;  // on a busy machine
    QList<Widget *> found;
    if (!QTest::qWaitFor([&] { return nth < (found = AllVisible(window, matches)).size(); }, kLayoutMs)) {
        throw std::runtime_error(std::string("no such ") + Widget::staticMetaObject.className());
    }
    return *found[nth];
}

template <class Widget>
Widget &Control(QWidget &window, int nth = 0) {
    return Visible<Widget>(
        window, [](const Widget &) { return true; }, nth);
}

/// With these words on it or, if there is none, in its tool tip: a button often has a picture beside it that does the
/// same.
inline QAbstractButton &Button(QWidget &window, const QString &words, int nth = 0) {
    const auto says = [&](const QAbstractButton &button) { return button.text() == words; };
    const auto tells = [&](const QAbstractButton &button) { return button.toolTip() == words; };
    const bool isWritten = !AllVisible<QAbstractButton>(window, says).isEmpty();
    return isWritten ? Visible<QAbstractButton>(window, says, nth) : Visible<QAbstractButton>(window, tells, nth);
}

/// For classes that Qt doesn't know.
template <class Widget>
Widget &Part(QWidget &window) {
    return static_cast<Widget &>(
        Visible<QWidget>(window, [](const QWidget &widget) { return dynamic_cast<const Widget *>(&widget); }));
}

/// The one with this tool tip or object name, for those that bear no words.
template <class Widget>
Widget &Called(QWidget &window, const QString &name) {
    return Visible<Widget>(
        window, [&](const Widget &widget) { return widget.toolTip() == name || widget.objectName() == name; });
}

/// Of the tabs in the window that are shown first.
inline void OpenTab(QWidget &window, const QString &title) {
    auto &tabs = Control<QTabWidget>(window);
    for (int i = 0; i < tabs.count(); ++i) {
        if (tabs.tabText(i) == title) {
            return tabs.setCurrentIndex(i);
        }
    }
    throw std::runtime_error("no tab " + title.toStdString());
}

inline QGroupBox &Group(QWidget &window, const QString &title) {
    return Visible<QGroupBox>(window, [&](const QGroupBox &group) { return group.title() == title; });
}

/// The nth control of its kind to the right of the label with these words and a colon.
template <class Widget>
Widget &Beside(QWidget &window, const QString &words, int nth = 0) {
    const QLabel &label =
        Visible<QLabel>(window, [&](const QLabel &one) { return one.text().trimmed() == words + " :"; });
    const auto isBeside = [&](const Widget &widget) {
        const QPoint from = label.mapTo(&window, label.rect().center());  // a new window may still be moving its parts
        const QRect place(widget.mapTo(&window, QPoint()), widget.size());
        return place.left() > from.x() && place.top() <= from.y() && from.y() <= place.bottom();
    };
    return Visible<Widget>(window, isBeside, nth);
}

/// In the row of a table where this text stands.
inline QCheckBox &TickOf(QWidget &window, const QString &text) {
    const auto &table = Control<QTableWidget>(window);
    for (const QTableWidgetItem *item : table.findItems(text, Qt::MatchExactly)) {
        for (int column = 0; column < table.columnCount(); ++column) {
            const QWidget *cell = table.cellWidget(item->row(), column);
            if (auto *tick = cell ? cell->findChild<QCheckBox *>() : nullptr) {
                return *tick;
            }
        }
    }
    throw std::runtime_error("no tick for " + text.toStdString());
}

inline void Choose(QComboBox &list, const QString &entry) {
    const int index = list.findText(entry);
    ASSERT_TRUE(list.isEnabled() && index >= 0) << entry.toStdString();
    list.setCurrentIndex(index);
    emit list.activated(index);
}
