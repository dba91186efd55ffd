#include "grelmo/windows/patch/custom/custom_view.h"

#include <gtest/gtest.h>

#include <QMouseEvent>
#include <QTest>

#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/skin_manager.h"
#include "tests/grelmo/support/test_project.h"

/// Whether the mouse tells of each pixel on its way, or a fast hand takes it along in leaps.
TEST(CustomView, AStrokeHasNoGaps) {
    CSkinManager::Load();
    CTestProject test;
    CTestOutput output(test.project.universes);
    CCustomPatch patch({30, 1}, 0, MakeProfile({{ChannelType::Dimmer}}));
    CCustomView view(patch, output, nullptr);
    view.Zoom(-3);  // so far out that a click which slips is as long as some fixtures
    view.SetAddRemoveMode(true);
    const QPoint from = view.CellRect({2, 0}).center(), to = view.CellRect({20, 0}).center();
    for (const int leap : {1, 18}) {
        for (const size_t left : {size_t(11), size_t(30)}) {  // taken out, and put in again
            QTest::mousePress(&view, Qt::LeftButton, {}, from);
            for (QPoint point = from; point != to;) {
                point.rx() += leap;
                QMouseEvent move(QEvent::MouseMove, point, view.mapToGlobal(point), Qt::NoButton, Qt::LeftButton, {});
                QCoreApplication::sendEvent(&view, &move);
            }
            QTest::mouseRelease(&view, Qt::LeftButton, {}, to);
            EXPECT_EQ(patch.OnStage(0).size(), left) << leap;
        }
    }
}
