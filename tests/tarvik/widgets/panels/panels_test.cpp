/*
 * Sends mouse events to small panel widgets and checks what they show or signal. The split bar and
 * the drag handle are observed through signal spies, the help dialog through a subclass that
 * writes its page number into the label.
 */
#include <gtest/gtest.h>

#include <QLabel>
#include <QPushButton>
#include <QSignalSpy>
#include <QtTest>

#include "tarvik/widgets/panels/help_dlg.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/panels/vn_split_bar.h"

namespace {

class CThreePages : public CHelpDlg {
public:
    // ShowPage() is called here because a virtual call in the base constructor would not reach the
    // override below.
    CThreePages() : CHelpDlg(300, 300, 40, 3) { ShowPage(); }
    QString Text() const { return textLabel->text(); }
    void Press(bool next) { QTest::mouseClick(next ? nextButton : previousButton, Qt::LeftButton); }

protected:
    void ShowPage() override { textLabel->setText(QString::number(Page())); }
};

}  // namespace

TEST(TimeWidget, ShowsMinutesSecondsAndHundredths) {
    // 61234 ms is 1 minute, 1 second and 23 hundredths; 100 minutes are not turned into hours.
    const std::pair<int, const char *> cases[] = {{0, "00:00:00"}, {61234, "01:01:23"}, {6000000, "100:00:00"}};
    for (const auto &[ms, text] : cases) {
        EXPECT_EQ(CTimeWidget(ms).Text(), text);
    }
}

TEST(SplitBar, ReactsAroundItsArrow) {
    CVNSplitBar bar;
    QSignalSpy presses(&bar, &CVNSplitBar::vnSplitPressed);
    bar.resize(14, 400);
    // Around the middle at 200, clicks at 185 and 214 count and those one pixel further out do
    // not.
    for (const int y : {184, 185, 214, 215}) {
        QTest::mouseClick(&bar, Qt::LeftButton, {}, QPoint(7, y));
    }
    EXPECT_EQ(presses.size(), 2);
    bar.SetVertical(false);
    bar.resize(400, 14);
    QTest::mouseClick(&bar, Qt::LeftButton, {}, QPoint(200, 7));
    ASSERT_EQ(presses.size(), 3);
    EXPECT_EQ(presses[2][0].toBool(), false);
}

TEST(DragHandle, StartsOneDragForEachPress) {
    CToolBarDragDrop handle(7, "Master");
    handle.resize(100, 16);
    QSignalSpy drags(&handle, &CToolBarDragDrop::startDrag);
    const auto move = [&handle](int x) {
        const QPoint place(x, 8);
        QMouseEvent event(QEvent::MouseMove, place, handle.mapToGlobal(place), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(&handle, &event);
    };
    QTest::mousePress(&handle, Qt::LeftButton, {}, QPoint(10, 8));
    // Two pixels from the press are too few for a drag; 50 start one, and moving on starts no
    // second.
    move(12);
    EXPECT_EQ(drags.size(), 0);
    move(60);
    move(90);
    ASSERT_EQ(drags.size(), 1);
    EXPECT_EQ(drags[0][0].toInt(), 7);
}

TEST(HelpDialog, StaysWithinItsPages) {
    CThreePages dialog;
    dialog.Press(false);
    EXPECT_EQ(dialog.Text(), "0");
    // Five presses for three pages must stop at the last, number 2.
    for (int i = 0; i < 5; ++i) {
        dialog.Press(true);
    }
    EXPECT_EQ(dialog.Text(), "2");
    EXPECT_EQ(dialog.sizeHint(), QSize(300, 300));
}
