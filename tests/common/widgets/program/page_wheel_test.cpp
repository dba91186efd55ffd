/*
 * Turns a wheel over a combo box, a spin box and a slider in a tall scrolled page. Without the
 * focus a control must keep its value and let the page move; with the focus the list must turn and
 * the page stay. LeaveWheelToPages() comes before the controls are made, and the checks rest on
 * it.
 */
#include "common/widgets/program/page_wheel.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QComboBox>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>

TEST(PageWheel, ScrollsThePageAndTurnsOnlyTheControlWithTheFocus) {
    LeaveWheelToPages();
    QScrollArea area;
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    auto *list = new QComboBox;
    list->addItems({"0 s", "10 s", "60 s"});
    auto *number = new QSpinBox;
    auto *slider = new QSlider(Qt::Horizontal);
    for (QWidget *control : std::initializer_list<QWidget *>{list, number, slider}) {
        column->addWidget(control);
    }
    auto *last = new QWidget;
    last->setMinimumHeight(2000);
    column->addWidget(last);
    area.setWidget(page);
    area.resize(300, 200);
    area.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&area));
    area.activateWindow();
    area.setFocus();

    // A wheel's notch counts 120, and a negative turn goes down the page or to the next entry of a
    // list.
    const auto turn = [](QWidget &control, int way = -120) {
        const QPoint place = control.rect().center();
        QWheelEvent wheel(place, control.mapToGlobal(place), {}, {0, way}, {}, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wheel);  // as from the mouse: it may give the control the focus
        // Not sendEvent(), which would clear the spontaneous mark set above.
        qApp->notify(&control, &wheel);
    };
    const auto values = [&] { return QVector<int>{list->currentIndex(), number->value(), slider->value()}; };
    number->setValue(50);
    slider->setValue(50);
    const QVector<int> before = values();
    for (QWidget *control : std::initializer_list<QWidget *>{list, number, slider}) {
        EXPECT_FALSE(control->focusPolicy() == Qt::WheelFocus);
        const int top = area.verticalScrollBar()->value();
        turn(*control);
        EXPECT_GT(area.verticalScrollBar()->value(), top);
    }
    EXPECT_EQ(values(), before);

    list->setFocus();
    ASSERT_TRUE(QTest::qWaitFor([list] { return list->hasFocus(); }));
    turn(*list);
    EXPECT_EQ(list->currentIndex(), 1);

    // A touchpad sends many small turns for one of a wheel.
    const int top = area.verticalScrollBar()->value();
    // Four turns of 30 make up one notch of 120 upwards: after three the index is still 1, the
    // fourth takes it to 0. The other four make a second notch, which finds the list at its first
    // entry and must not reach the page either.
    for (const int index : {1, 1, 1, 0, 0, 0, 0, 0}) {
        turn(*list, 30);
        EXPECT_EQ(list->currentIndex(), index);
    }
    EXPECT_EQ(area.verticalScrollBar()->value(), top);
}
