#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <stdexcept>

// Finds the controls of a window that is on screen as a person does, by the words that he sees.

/// The nth visible one, in the order of reading.
template <class Widget>
Widget &Visible(QWidget &window, const std::function<bool(const Widget &)> &matches, int nth = 0) {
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
    if (nth >= found.size()) {
        throw std::runtime_error(std::string("no such ") + Widget::staticMetaObject.className());
    }
    return *found[nth];
}

template <class Widget>
Widget &Control(QWidget &window, int nth = 0) {
    return Visible<Widget>(
        window, [](const Widget &) { return true; }, nth);
}

inline QAbstractButton &Button(QWidget &window, const QString &words, int nth = 0) {
    return Visible<QAbstractButton>(
        window, [&](const auto &button) { return button.text() == words || button.toolTip() == words; }, nth);
}

inline QGroupBox &Group(QWidget &window, const QString &title) {
    return Visible<QGroupBox>(window, [&](const QGroupBox &group) { return group.title() == title; });
}

/// The nth control of its kind to the right of the label with these words and a colon.
template <class Widget>
Widget &Beside(QWidget &window, const QString &words, int nth = 0) {
    const QLabel &label = Visible<QLabel>(window, [&](const QLabel &one) { return one.text() == words + " :"; });
    const QPoint from = label.mapTo(&window, label.rect().center());
    const auto isBeside = [&](const Widget &widget) {
        const QRect place(widget.mapTo(&window, QPoint()), widget.size());
        return place.left() > from.x() && place.top() <= from.y() && from.y() <= place.bottom();
    };
    return Visible<Widget>(window, isBeside, nth);
}

inline void Choose(QComboBox &list, const QString &entry) {
    const int index = list.findText(entry);
    ASSERT_TRUE(list.isEnabled() && index >= 0) << entry.toStdString();
    list.setCurrentIndex(index);
    emit list.activated(index);
}
