/*
 * Drives the widgets with simulated mouse presses and checks the signals, values and pixels that
 * come out. The fixture loads the skin and resets the picker's settings before each test, because
 * the options are shared by the whole program. Small helpers find child widgets by type or object
 * name, and fail hard when one is absent. Dialogs block their caller, so an answer is queued
 * before the click that opens one.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QMenu>
#include <QPushButton>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTableWidget>
#include <QTimer>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/colors/color_preset_bar.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/colors/color_panels.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/entries/vector_box.h"
#include "grelmo/widgets/pictures/picture_wnd.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "tests/common/support/widget_drag.h"

namespace {

class Widgets : public testing::Test {
protected:
    Widgets() {
        CSkinManager::Load();
        // A test that switches a picker from the wheel to the field leaves that choice in the
        // options, and the next test would start with it.
        GetOptions()->colorPicker = {};
    }
};

void Show(QWidget &widget) {
    widget.show();
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&widget));
}

void Click(QWidget *widget, const QPoint &point, Qt::MouseButton button = Qt::LeftButton) {
    QTest::mouseClick(widget, button, {}, point);
}

/// Right-clicks, and chooses the only entry of the menu. False without a menu.
bool ChooseFromMenu(QWidget *widget, const QPoint &point) {
    // Only the press is sent, as the menu is expected to be up by then. The entry is clicked
    // through the menu's own geometry.
    QTest::mousePress(widget, Qt::RightButton, {}, point);
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    if (menu) {
        Click(menu, menu->actionGeometry(menu->actions().front()).center());
    }
    return menu;
}

CColorArea *ShownArea(QWidget &picker) {
    // Pending events are handled first, so that a switch between areas has taken effect. An area
    // in a window that isn't shown is not visible, so the result is null before Show.
    QApplication::processEvents();
    for (CColorArea *area : picker.findChildren<CColorArea *>()) {
        if (area->isVisible()) {
            return area;
        }
    }
    return nullptr;
}

CColorPresetBar &Presets(const QWidget &picker, const char *name = "fixed colors") {
    return *picker.findChild<CColorPresetBar *>(name);
}

void ClickPreset(CColorPresetBar &bar, int cell) {
    Click(&bar, bar.CellRect(cell).center());
}

/// In the colour dialog that opens next.
void AnswerWithPreset(int cell, bool accept) {
    // Runs when the event loop next turns, which is inside the dialog's own loop. So this must be
    // called before the dialog opens. The values are captured by copy because this function has
    // long returned by then.
    QTimer::singleShot(0, [=] {
        QWidget *dialog = QApplication::activeModalWidget();
        ClickPreset(Presets(*dialog), cell);
        const auto *box = dialog->findChild<CCustomButtonBox *>();
        (accept ? box->okButton : box->cancelButton)->click();
    });
}

QSpinBox &Number(const QWidget &picker, const char *slider) {
    return *picker.findChild<CVSliderCtrl *>(slider)->findChild<QSpinBox *>();
}

}  // namespace

TEST_F(Widgets, DisabledIconsAreDimButThere) {
    QPixmap white(32, 32);
    white.fill(Qt::white);
    QPushButton button(QIcon(white), {});
    button.setFlat(true);
    button.setEnabled(false);
    const QImage look = button.grab().toImage();
    const int ground = qGray(look.pixel(1, 1)), icon = qGray(look.pixel(look.rect().center()));
    // The centre of the button is the icon and its corner the ground. White alone would give 255,
    // so the upper bound proves the dimming and the lower one that the icon can still be seen.
    EXPECT_GT(icon, ground + 60);
    EXPECT_LT(icon, 180);
}

TEST_F(Widgets, WheelFieldSlidersAndPresetsOfAPickerEditOneColor) {
    CColorPicker picker;
    picker.resize(500, 420);
    QSignalSpy reports(&picker, &CColorPicker::colorChanged);
    Show(picker);
    picker.SetColor(QColor(10, 20, 30));
    EXPECT_EQ(Number(picker, "blue").value(), 30);
    // Setting a colour from outside reports nothing. An owner can thus write back what it is told
    // without starting a loop.
    EXPECT_EQ(reports.size(), 0);

    Number(picker, "red").setValue(255);
    ASSERT_EQ(reports.size(), 1);
    EXPECT_EQ(reports[0][0], QColor(255, 20, 30));

    CColorArea *wheel = ShownArea(picker);
    const QPoint centre(wheel->width() / 2, wheel->height() / 2);
    Drag(wheel, {1, 1}, centre);
    EXPECT_EQ(reports.size(), 1) << "the press was beside the wheel";
    // The pointer ends far outside the wheel, yet the colour stops at the rim. Left of the centre
    // lies cyan, opposite to red.
    Drag(wheel, centre, centre - QPoint(900, 0));
    EXPECT_EQ(picker.GetColor(), QColor(Qt::cyan));
    EXPECT_EQ(Number(picker, "red").value(), 0);

    // Down to black and up again, while the owner writes back what it is told.
    QObject::connect(&picker, &CColorPicker::colorChanged, [&](const QColor &color) { picker.SetColor(color); });
    // Black has no hue, and the connected owner writes that black back. Getting (0, 100, 100)
    // afterwards shows that the picker still knew its cyan.
    Number(picker, "intensity").setValue(0);
    Number(picker, "intensity").setValue(100);
    EXPECT_EQ(picker.GetColor(), QColor(0, 100, 100));

    ASSERT_TRUE(ChooseFromMenu(wheel, centre));
    CColorArea *field = ShownArea(picker);
    ASSERT_NE(field, wheel);
    EXPECT_EQ(picker.GetColor(), QColor(0, 100, 100));
    // Ends beyond the upper left corner, which is held to the corner itself: white at full
    // intensity, although the intensity was 100 before.
    Drag(field, field->rect().center(), {-5, -5});
    EXPECT_EQ(picker.GetColor(), QColor(Qt::white));
    EXPECT_EQ(GetOptions()->GetColorPickerMode(true, false, false), CAppSettings::ColorPalette);

    ClickPreset(Presets(picker), 3);
    EXPECT_EQ(reports.last()[0], QColor(Qt::blue));
    CColorPresetBar &saved = Presets(picker, "saved colors");
    ASSERT_TRUE(ChooseFromMenu(&saved, saved.CellRect(9).center()));
    EXPECT_EQ(GetOptions()->colorPresets[9], 0xFF0000u) << "the settings have red in the lowest byte";
    // A second picker gets the preset from the shared options, not from the first one.
    CColorPicker next;
    ClickPreset(Presets(next, "saved colors"), 9);
    EXPECT_EQ(next.GetColor(), QColor(Qt::blue));
}

TEST_F(Widgets, TheFieldOfWhitesMovesTheirSlidersAndLeavesTheColor) {
    OLColorPicker picker;
    picker.SetConfig({true, true, true, false});
    picker.ColorWnd().SetFullColor({1, 2, 3, 4, 5, 6});
    OLColor reported;
    QObject::connect(&picker, &OLColorPicker::fullColorChanged, [&](const OLColor &levels) { reported = levels; });
    Show(picker);
    // Only direct children are searched, so that a button deeper inside isn't taken by mistake.
    picker.ColorWnd().findChild<QPushButton *>({}, Qt::FindDirectChildrenOnly)->click();
    CColorArea *whites = ShownArea(picker);
    Drag(whites, whites->rect().center(), {-5, -5});
    // The drag ends in the corner that is all hot white, so white and UV go to 0. Blue keeps its
    // 3, as the field of whites leaves the colour alone.
    EXPECT_EQ(std::tie(reported.blue, reported.white, reported.hotWhite, reported.uv), std::tuple(3, 0, 255, 0));
    EXPECT_EQ(Number(picker, "hot white").value(), 255);

    // The dialog of the hot white has no whites itself, although they were shown last.
    AnswerWithPreset(0, true);
    whites->parentWidget()->findChild<QAbstractButton *>()->click();
    EXPECT_EQ(static_cast<CWhitePalette *>(whites)->hotColor, QColor(Qt::red));
}

TEST_F(Widgets, AColorButtonTakesOnlyAnAcceptedColor) {
    CColorButton button(Qt::green);
    AnswerWithPreset(0, false);
    EXPECT_FALSE(button.ChooseColor(Qt::gray));
    EXPECT_EQ(button.Color(), QColor(Qt::green));
    AnswerWithPreset(7, true);
    EXPECT_TRUE(button.ChooseColor(Qt::gray));
    // The picture is checked too, so the button must also have painted the accepted colour.
    EXPECT_EQ(button.grab().toImage().pixelColor(16, 16), QColor(Qt::gray));
}

TEST_F(Widgets, AChooserKeepsItsCountInRangeAndItsSelectionInUse) {
    EXPECT_EQ(CColorChooser(2, 2, false, false).size(), QSize(140, 60));
    for (const bool vertical : {false, true}) {
        CColorChooser chooser(5, 3, vertical, false);
        const auto press = [&](int cell) { Click(&chooser, chooser.CellRect(cell).center()); };
        QSignalSpy counts(&chooser, &CColorChooser::nbColorChanged);
        QSignalSpy selections(&chooser, &CColorChooser::selColorChanged);
        chooser.SetColor(0, Qt::red);
        press(3);
        EXPECT_EQ(selections.size(), 0) << "the cell isn't in use";
        press(2);
        EXPECT_EQ(chooser.Selected(), 2);
        constexpr int kRemove = -1, kAdd = 5;  // the buttons before and behind the cells
        // Six presses give only four reports. The count goes from 3 to 2, where the second removal
        // does nothing, then to 3, 4 and 5, where the last addition does nothing. Cell 2 was
        // selected and falls out of use at a count of 2, so the selection moves and reports the
        // red that was set on cell 0.
        for (const int button : {kRemove, kRemove, kAdd, kAdd, kAdd, kAdd}) {
            press(button);
        }
        EXPECT_EQ(counts, (QList<QVariantList>{{2}, {3}, {4}, {5}}));
        EXPECT_EQ(selections.last()[0], QColor(Qt::red));
    }
    CColorChooser editor(2, 2, false, true);
    QSignalSpy edits(&editor, &CColorChooser::colorChanged);
    // Queued before the click, as the dialog that the click opens has to be answered from within.
    AnswerWithPreset(3, true);
    Click(&editor, editor.CellRect(1).center());
    EXPECT_EQ(edits, (QList<QVariantList>{{1, QColor(Qt::blue)}}));
}

TEST_F(Widgets, APictureGivesThePixelUnderThePress) {
    CPictureWnd window(true);
    window.resize(100, 100);
    std::vector<QRgb> picked;
    QObject::connect(&window, &CPictureWnd::colorPicked, [&](QRgb color) { picked.push_back(color); });
    Click(&window, {50, 50});
    QImage image(2, 1, QImage::Format_RGB32);
    image.setPixel(0, 0, 0xFFFF0000);
    image.setPixel(1, 0, 0xFF0000FF);
    window.SetImage(image);
    // The picture of 2 by 1 is fitted to the window of 100 by 100 as 100 by 50 and centred, so it
    // covers rows 25 to 74. The points lie just outside and just inside these edges. Outside gives
    // 0, as does the earlier press without a picture.
    for (const QPoint point : {QPoint(0, 24), {0, 25}, {99, 74}, {99, 75}}) {
        Click(&window, point);
    }
    EXPECT_EQ(picked, (std::vector<QRgb>{0, 0, 0xFFFF0000, 0xFF0000FF, 0}));
}

TEST_F(Widgets, AGridOfButtonsSelectsAndRemoves) {
    OLButtonsWnd grid({{120, 120}, 40});
    for (int i = 0; i < 7; ++i) {
        grid.AddButton({});
    }
    grid.SetGrid(2, 5);
    grid.SetFirstRemovable(5);
    // Two rows of five: 5 * 120 + 4 * 40 = 760 wide and 2 * 120 + 40 = 280 high.
    EXPECT_EQ(grid.size(), QSize(760, 280));
    Show(grid);
    QSignalSpy clicks(&grid, &OLButtonsWnd::selChanged), removals(&grid, &OLButtonsWnd::removed);
    // Buttons repeat every 160 pixels. The first point lies in the gap after button 0, the second
    // on button 5, and the third where button 7 would be, but the seven buttons end at 6.
    for (const QPoint point : {QPoint(130, 10), {10, 170}, {330, 170}}) {
        Click(&grid, point);
    }
    EXPECT_EQ(clicks, QList<QVariantList>{{5}});
    // This is button 4, below the first removable one, so no menu comes up. The next point is on
    // button 6.
    EXPECT_FALSE(ChooseFromMenu(&grid, {650, 10}));
    EXPECT_TRUE(ChooseFromMenu(&grid, {170, 170}));
    EXPECT_EQ(removals, QList<QVariantList>{{6}});
    EXPECT_EQ(grid.Count(), 6);
}

TEST_F(Widgets, TabsScrollToTheirEndAndBackWhenAllFit) {
    QWidget window;
    window.resize(900, 100);
    CTabsWnd tabs({"First layer", "Second layer", "Third layer", "Fourth layer"}, true, &window);
    tabs.resize(260, tabs.height());
    Show(window);
    // More clicks than there are tabs, so the scrolling has to stop by itself, with the last tab
    // at the left edge.
    for (int i = 0; i < 9; ++i) {
        Click(&tabs, {tabs.width() - 10, 30});
    }
    EXPECT_EQ(tabs.Current(), 0) << "the arrows cover the tabs";
    EXPECT_EQ(tabs.TabRect(3).left(), 0);
    // Just behind the last tab is the place that adds another one, hence the count of 5.
    Click(&tabs, {tabs.TabRect(3).right() + 10, 30});
    EXPECT_EQ(tabs.Count(), 5);
    // Now all tabs fit, and the scroll position must go back to the start, or the first ones would
    // stay hidden.
    tabs.resize(900, tabs.height());
    EXPECT_EQ(tabs.TabRect(0).left(), 0);
    Click(&tabs, {tabs.TabRect(0).right() - 12, 28});
    EXPECT_EQ(tabs.Current(), 0) << "it has no close box";
}

TEST_F(Widgets, OpeningAVectorCellKeepsItsValue) {
    QTableWidget table(1, 1);
    CVectorBoxDelegate delegate(0, 100);
    table.setItemDelegate(&delegate);
    table.setItem(0, 0, new QTableWidgetItem);
    // The last number is stepped up by one. Missing or unreadable parts count as 0: "5 ; 12" lacks
    // a number and becomes all zeros before the step, while "a" spoils only its own place. The
    // last box wraps from 100 to 0, but -10 and 360 in the other places are kept.
    const std::pair<QString, QString> cases[] = {
        {"-10 ; 360 ; 5", "-10 ; 360 ; 6"}, {"5 ; 12", "0 ; 0 ; 1"}, {"a ; 2 ; 100", "0 ; 2 ; 0"}};
    for (const auto &[before, after] : cases) {
        table.item(0, 0)->setText(before);
        // The spy is there before the editor opens, so a preview sent by the opening itself would
        // show up as a second entry.
        QSignalSpy previews(&delegate, &CVectorBoxDelegate::valueChanged);
        table.openPersistentEditor(table.item(0, 0));
        QWidget *editor = table.cellWidget(0, 0);
        editor->findChildren<QSpinBox *>().last()->stepUp();
        EXPECT_EQ(previews, QList<QVariantList>{{VectorFromText(after)}});
        emit delegate.commitData(editor);
        table.closePersistentEditor(table.item(0, 0));
        EXPECT_EQ(table.item(0, 0)->text(), after);
    }
}
