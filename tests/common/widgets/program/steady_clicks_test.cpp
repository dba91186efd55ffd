/*
 * Plays clicks and drags and checks that a pressed widget hears nothing of a small slip, but hears
 * of a real drag once it has gone far enough. CListener notes places as distances from kPress, so
 * they compare directly with the ways that MoveAlong() plays. Send() hands an event straight to
 * one widget, while the last test goes through the window, where Qt picks the widget under the
 * pointer. FollowHand() makes the exception for a widget that wants each pixel.
 */
#include "common/widgets/program/steady_clicks.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPushButton>
#include <QTableWidget>
#include <QTest>
#include <QVBoxLayout>
#include <QWindow>

#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/times/focus_spin_box.h"

namespace {

const QPoint kPress(50, 50);

/// Writes down where it is pressed, moved over and let go, from the press on.
class CListener : public QWidget {
public:
    explicit CListener(QWidget *parent = nullptr) : QWidget(parent) {
        resize(200, 200);
        // Qt drops moves without a pressed button for widgets that don't track the mouse, and one
        // test sends such a move.
        setMouseTracking(true);
    }

    QVector<QPoint> heard;
    bool takesPresses = true;

protected:
    bool event(QEvent *event) override {
        const QEvent::Type type = event->type();
        if (type != QEvent::MouseButtonPress && type != QEvent::MouseMove && type != QEvent::MouseButtonRelease) {
            return QWidget::event(event);
        }
        heard << static_cast<QMouseEvent *>(event)->pos() - kPress;
        // An event that isn't accepted goes on to the parent widget, which is how a press on the
        // label reaches the fader.
        event->setAccepted(takesPresses);
        return true;
    }
};

void Send(QWidget &widget, QEvent::Type type, const QPoint &way, Qt::MouseButtons buttons = Qt::LeftButton,
          Qt::MouseEventSource source = Qt::MouseEventNotSynthesized) {
    const QPoint place = kPress + way;
    QMouseEvent event(type, place, widget.mapTo(widget.window(), place), widget.mapToGlobal(place),
                      type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, buttons, {}, source);
    QApplication::sendEvent(&widget, &event);
}

/// The way begins at the press, and ends at the release.
void MoveAlong(QWidget &widget, const QVector<QPoint> &way,
               Qt::MouseEventSource source = Qt::MouseEventNotSynthesized) {
    Send(widget, QEvent::MouseButtonPress, {}, Qt::LeftButton, source);
    for (const QPoint &point : way) {
        Send(widget, QEvent::MouseMove, point, Qt::LeftButton, source);
    }
    Send(widget, QEvent::MouseButtonRelease, way.last(), Qt::NoButton, source);
}

}  // namespace

TEST(SteadyClicks, OnlyADragIsHeardOf) {
    using Way = QVector<QPoint>;
    // A swallowed slip ends with its release at the press, {0, 0}. Once {7, 0} has made it a drag,
    // {1, 0} is heard too, although it is near the start again. A finger has more room than a
    // mouse: {5, 5} is still a slip, {5, 6} a drag.
    const struct {
        const char *what;
        Way way;
        Qt::MouseEventSource source;
        Way heard;
    } kCases[] = {
        {"a slip", {{1, 1}, {-3, 3}}, Qt::MouseEventNotSynthesized, {{0, 0}, {0, 0}}},
        {"a drag that ends near its start",
         {{2, 0}, {7, 0}, {1, 0}},
         Qt::MouseEventNotSynthesized,
         {{0, 0}, {7, 0}, {1, 0}, {1, 0}}},
        {"a finger's slip", {{5, 5}}, Qt::MouseEventSynthesizedByQt, {{0, 0}, {0, 0}}},
        {"a finger's drag", {{5, 6}}, Qt::MouseEventSynthesizedByQt, {{0, 0}, {5, 6}, {5, 6}}},
    };
    for (const auto &one : kCases) {
        CListener widget;
        MoveAlong(widget, one.way, one.source);
        EXPECT_EQ(widget.heard, one.heard) << one.what;
    }
}

TEST(SteadyClicks, AFaderHearsOfEachPixelWhereverItWasPressed) {
    CListener fader;
    FollowHand(fader);
    CListener label(&fader);
    label.takesPresses = false;
    for (QWidget *pressed : std::initializer_list<QWidget *>{&fader, &label}) {
        fader.heard.clear();
        MoveAlong(*pressed, {{1, 0}, {2, 0}});
        EXPECT_EQ(fader.heard, (QVector<QPoint>{{0, 0}, {1, 0}, {2, 0}, {2, 0}}));
    }
}

/// As when the press went to a menu or a box that has closed since.
TEST(SteadyClicks, WhatBelongsToNoPressIsLeftAlone) {
    CListener widget;
    // A whole click first: its release has to end the holding back, or the next moves, which are
    // just as short, would be swallowed.
    MoveAlong(widget, {{1, 0}});
    widget.heard.clear();
    Send(widget, QEvent::MouseMove, {2, 0}, Qt::NoButton);
    Send(widget, QEvent::MouseMove, {3, 0});
    Send(widget, QEvent::MouseButtonRelease, {4, 0}, Qt::NoButton);
    EXPECT_EQ(widget.heard, (QVector<QPoint>{{2, 0}, {3, 0}, {4, 0}}));
}

/// Pressed beside a border, where the mouse is let go on the neighbour.
TEST(SteadyClicks, ControlsTakeASlippingClickForAStillOne) {
    QWidget window;
    QPushButton button("Save");
    QTableWidget table(4, 1);
    CFocusSpinBox number;
    CBeatFrequencyCtrl tempo;
    auto *column = new QVBoxLayout(&window);
    for (QWidget *control : std::initializer_list<QWidget *>{&button, &table, &number, &tempo}) {
        column->addWidget(control);
    }
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window, 20000));
    const auto click = [&window](const QWidget &control, const QPoint &place) {
        const QPoint press = control.mapTo(&window, place), release = press + QPoint(3, 3);
        QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, press);
        QTest::mouseMove(window.windowHandle(), release);
        QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {}, release);
    };

    int clicks = 0;
    QObject::connect(&button, &QPushButton::clicked, [&clicks] { ++clicks; });
    // The press is 2 pixels inside the corner, so the release 3 further on is 1 pixel outside the
    // button, where it would not count as a click.
    click(button, button.rect().bottomRight() - QPoint(2, 2));
    EXPECT_EQ(clicks, 1);

    // Pressed on the lowest pixels of row 1 and let go in row 2; taken for a drag, this could
    // select both.
    click(*table.viewport(), table.visualRect(table.model()->index(1, 0)).bottomLeft() + QPoint(9, 0));
    EXPECT_EQ(table.selectionModel()->selectedIndexes(), QModelIndexList{table.model()->index(1, 0)});

    for (QSpinBox *field : std::initializer_list<QSpinBox *>{&number, &tempo}) {
        const QLineEdit &digits = *field->findChild<QLineEdit *>();
        // Wherever the digits are hit, the click must select the whole number, so that 5 replaces
        // the 12. A slip that selected a part or just set the cursor would leave a digit beside
        // the 5.
        for (int x = 2; x < 24; x += 2) {
            field->setValue(12);
            click(digits, {x, digits.height() / 2});
            QTest::keyClicks(field, "5\r");
            EXPECT_EQ(field->value(), 5) << x;
        }
    }
}
