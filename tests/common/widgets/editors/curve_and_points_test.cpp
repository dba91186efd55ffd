/*
 * Checks the view that draws a sampled curve, by the colour of single pixels, and the dialog that
 * asks for a number of points, by working its field and buttons without showing it.
 */
#include <gtest/gtest.h>

#include <QPushButton>
#include <QSpinBox>
#include <QTest>

#include "common/widgets/editors/curve_view.h"
#include "common/widgets/editors/point_count_dlg.h"
#include "common/widgets/numbers/step_number.h"

TEST(CurveView, DrawsTheCycleBetweenItsLines) {
    CurveSamples samples{};
    samples.fill(65535);
    samples[100] = 0;
    // Both colours passed in are black, so a green pixel can only belong to the curve.
    CDrawCurveCtrl view(Qt::black, Qt::black);
    view.SetSamples(&samples);
    const auto isCurve = [&](int x, int y) { return view.grab().toImage().pixelColor(x, y) == QColor(0, 255, 0); };
    EXPECT_TRUE(isCurve(50, 4));
    EXPECT_TRUE(isCurve(100, 78));
    // Samples 96 and 104 are drawn and 100 between them is left out.
    view.SetPointCount(25);  // every eighth sample: the gap is no longer seen
    EXPECT_FALSE(isCurve(100, 78));

    // A position set before the cursor is shown isn't kept, while showing it a second time doesn't
    // reset it.
    view.SetCursorPos(30);
    EXPECT_EQ(view.CursorPos(), -1);
    view.ShowCursor();
    view.SetCursorPos(30);
    view.ShowCursor();
    EXPECT_EQ(view.CursorPos(), 30);
}

TEST(PointCountDialog, TakesANumberAtOnceOrWithOk) {
    CNbPTPointsDlg dialog("Circle", 16);
    EXPECT_EQ(dialog.Number(), 16);
    dialog.findChild<CStepNumberEdit *>()->SetValue(7, true);
    EXPECT_EQ(dialog.Number(), 7);
    for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
        if (button->text() == "14") {
            QTest::mouseClick(button, Qt::LeftButton);
        }
    }
    EXPECT_EQ(dialog.Number(), 14);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

TEST(PointCountDialog, ReturnTakesWhatIsTyped) {
    CNbPTPointsDlg dialog("Circle", 16);
    auto *field = dialog.findChild<QSpinBox *>();
    field->selectAll();
    // The typed 5 replaces the selected 16, and Return has to take it over before the dialog
    // closes.
    QTest::keyClicks(field, "5\r");
    EXPECT_EQ(dialog.Number(), 5);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}
