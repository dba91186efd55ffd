/*
 * Drives the presets window the way a user does, with clicks, drags, menus and drops, and checks
 * the DMX levels, fader states and layout that result. A test patches fixtures, selects them so
 * that the window makes its controls, and works those through helpers that find a control by title
 * or caption. Output() ticks the desk before it reads, so a helper without a tick of its own takes
 * effect there. Levels set by hand lie over those of a running scene, which several tests use to
 * tell the two apart. Two tests at the end need no desk and check the preset lists alone.
 */
#include "tarvik/windows/presets/presets_wnd.h"

#include <QMenu>
#include <QToolButton>
#include <map>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "common/widgets/colors/color_drag.h"
#include "common/widgets/colors/color_preset_bar.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/widgets/panels/mini_list.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/fixtures_window.h"
#include "tarvik/windows/presets/channel/channel_preset_list.h"
#include "tarvik/windows/presets/color/drawing_tools.h"
#include "tarvik/windows/presets/lists/half_color_ctrls.h"
#include "tarvik/windows/presets/pan_tilt/offset_preset.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_grid_ctrl.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_offset_wnd.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_ctrl.h"
#include "tarvik/windows/presets/pan_tilt/pos_preset.h"
#include "tarvik/windows/presets/preset_fader.h"
#include "tarvik/windows/presets/sel_presets_wnd.h"
#include "tests/harness/slipping_hand.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/windows/presets/hand_desk.h"

namespace {

using namespace ChannelType;

// Of the moving head.
constexpr int kDimmer = 5, kShutter = 6, kGobo = 8;

// The values are places in the bar of fixed colors, because Click() emits them as the picked
// index; the order must stay that of the bar.
enum FixedColor { kRed, kMagenta, kBlue, kCyan };

// Takes the place of the fixtures view and keeps the last drawing mode and color that the presets
// window sent, for the tests to read.
class CDrawingView : public CFixturesWindow {
public:
    void SelectGroup(const CEffect &) override {}
    void AssignIDs() override {}
    bool HasOpenDialog() const override { return false; }
    void SetDrawMode(DrawMode newMode) override { mode = newMode; }
    void SetDrawColor(const HeadColor &rgb) override { color = {rgb.c1, rgb.c2, rgb.c3}; }
    void ImportImage(const QString &) override {}

    DrawMode mode = DrawMode::None;
    Rgbw color;
};

// An effect editor with a color of its own. It hands that color to the window when the window's
// color control changes, and takes over what the user picks there.
class CColorEditor : public EffectColorEditor {
public:
    void ColorControlChanged(bool) override { GetMainWnd().Windows().presets->ShowEffectColor(color); }
    void EffectColorChanged(const Rgbw &chosen) override { color = chosen; }
    void WhiteModeChanged(int) override {}

    Rgbw color{10, 20, 30};
};

// Registers the window and the fixtures view with the main window before opening, since
// TurnPreset() and the color editor reach the presets window through that pointer.
class PresetsWindow : public HandDesk {
protected:
    PresetsWindow() {
        main.windows.presets = &window;
        main.windows.fixtures = &view;
        Open(window, window, {1800, 380});
    }

    CFixture &Add(const std::vector<int> &types, int address) {
        return desk.AddFixture(desk.AddProfile(types), 0, address);
    }

    /// With a set of channels for each cell.
    CFixture &AddBar(const std::vector<int> &types, int cells) {
        // The channels lie cell by cell: three cells of red, green and blue take nine addresses,
        // and the second cell begins at address 3.
        CProfile profile;
        for (int cell = 0; cell < cells; ++cell) {
            profile.beams.emplace_back(cell, 0);
            for (const int type : types) {
                CProfileChannel *channel = profile.modes[0].Append(std::make_unique<CProfileChannel>());
                channel->type = type;
                channel->beams = {cell};
            }
        }
        return desk.AddFixture(desk.AddProfile(profile), 0, 0);
    }

    /// Two cells with one dimmer for both.
    CFixture &AddBlinder(int address) {
        // The dimmer is given no list of cells, unlike the channels in AddBar(). Its fader is
        // found under "M.Dimmer".
        CProfile profile;
        profile.beams = {{0, 0}, {1, 0}};
        CProfileChannel &dimmer = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
        dimmer.type = Dimmer;
        dimmer.name = "Dimmer";
        return desk.AddFixture(desk.AddProfile(profile), 0, address);
    }

    template <class Widget>
    Widget &Find(const QString &name = {}, const QWidget *within = nullptr) {
        // A null name matches a widget of any name, so the first one of the type is taken. Without
        // a parent the search covers the controls of the current selection only.
        Widget *found = (within ? within : window.Current())->findChild<Widget *>(name);
        if (!found) {
            // Thrown instead of returning null, so that a missing control fails the one test with
            // its name and does not crash the whole run.
            throw std::runtime_error("There is no " + name.toStdString());
        }
        return *found;
    }
    CPresetCtrl &Control(const QString &title) { return Find<CPresetCtrl>(title); }
    CPresetFader &Fader(const QString &caption) { return Find<CPresetFader>(caption); }
    QStringList Titles() const {
        QStringList titles;
        for (const CPresetCtrl *control : window.Current()->Controls()) {
            titles.append(control->Title());
        }
        return titles;
    }

    void Move(const QString &caption, int level, bool fine = false) {
        // Does not tick; the level reaches the output with the next Output() or Tick().
        Find<CProSlider>(fine ? "fine" : "coarse", &Fader(caption)).SetValue(level, true);
    }
    /// With its arrow.
    void StepUp(const QString &caption) {
        // The point lies on the arrow of the slider; a click elsewhere would not be a step of one.
        QTest::mouseClick(&Find<CProSlider>("coarse", &Fader(caption)), Qt::LeftButton, {}, {17, 5});
        Tick();
    }
    void Switch(const QString &caption) {
        QTest::mouseClick(&Find<CPresetModeCtrl>({}, &Fader(caption)), Qt::LeftButton);
    }
    /// The mark of pan and tilt follows the hand.
    void ClickField(Qt::MouseButton button, const QPoint &place = {}) {
        // A named object lives until the function returns and so covers the click; an unnamed one
        // would be gone before it.
        const CSlippingHand::CPause still;
        // A null point makes QTest click the middle of the widget, so the corner at 0, 0 can't be
        // asked for.
        QTest::mouseClick(&Find<CPanTiltGridCtrl>(), button, {}, place);
    }
    void Click(FixedColor color, const QWidget *within = nullptr) {
        emit Find<CColorPresetBar>("fixed colors", within).colorPicked(color);
    }
    void Choose(const QString &title, int preset, Qt::MouseButton button = Qt::LeftButton) {
        auto &list = Find<CChannelPresetList>({}, &Control(title));
        QTest::mouseClick(&list, button, {}, list.CellRect(preset).center());
    }
    void ChooseInMenu(const QString &title, const QString &entry) {
        // An entry that does not exist is passed over silently, so a misspelt name shows only in
        // what the test expects next.
        for (QAction *action : Find<QMenu>({}, &Control(title)).actions()) {
            if (action->text().trimmed() == entry) {
                action->trigger();
            }
        }
        Tick();
    }
    void Drop(const QString &title, QWidget &target) {
        // The drag carries the index of the control among the current ones, not a pointer, so it
        // must be taken right before the drop.
        const auto data = PresetDragData(window.Current()->Controls().indexOf(&Control(title)));
        QDropEvent drop({1, 1}, Qt::MoveAction, data.get(), Qt::LeftButton, {});
        // QWidget::event() is protected but QObject::event() is public, and the virtual call still
        // ends in the widget's own handler.
        static_cast<QObject &>(target).event(&drop);
        // Processing events in Tick() does not by itself carry out a deleteLater() made outside an
        // event loop, so those deletions are sent here.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        Tick();
    }
    /// The titles as they stand: columns from the left, "/" between an upper and a lower one.
    QString Arrangement() {
        Tick();
        // Both maps sort by key, which gives columns from left to right and controls from top to
        // bottom whatever their order in Controls(). Two controls at the same x become
        // "Dimmer/Shutter"; hidden ones are left out.
        QMap<int, QMap<int, QString>> columns;
        for (const CPresetCtrl *control : window.Current()->Controls()) {
            if (control->isVisible()) {
                columns[control->x()][control->y()] = control->Title();
            }
        }
        QStringList texts;
        for (const auto &column : qAsConst(columns)) {
            texts.append(column.values().join('/'));
        }
        return texts.join(' ');
    }

    CDrawingView view;
    CPresetsWnd window;
};

}  // namespace

// --- Colours

TEST_F(PresetsWindow, OneColourSuitsEveryWayOfMixingInLiveLevelsAndInAStep) {
    const QVector<CFixture *> fixtures{&Add({Red, Green, Blue}, 0), &Add({Red, Green, Blue, White}, 3),
                                       &Add({Cyan, Magenta, Yellow}, 7), &Add({Hue, Saturation, Value}, 10)};
    for (int i = 0; i < fixtures.size(); ++i) {
        fixtures[i]->profile->fixtPath = QString::number(i);
    }
    Select(fixtures);
    Click(kBlue);
    // Blue reads 0, 0, 255 in RGB, the same with white at 0 in RGBW, and 255, 255, 0 in CMY. In
    // HSV the hue is 240 of 360 degrees, 170 on the scale to 255, with full saturation and value.
    const Bytes blue{0, 0, 255, 0, 0, 255, 0, 255, 255, 0, 170, 255, 255};
    EXPECT_EQ(Output(0, 13), blue);
    Move("Blue", 0);
    Move("Red", 200);
    // Red at 200 is cyan at 255 - 200 = 55 with full magenta and yellow. In HSV it is hue 0, full
    // saturation and value 200.
    const Bytes red{200, 0, 0, 200, 0, 0, 0, 55, 255, 255, 0, 255, 200};
    EXPECT_EQ(Output(0, 13), red);

    CScene &scene = desk.AddScene();
    // Only the last two fixtures are in the step at first, with levels of 1 that blue does not
    // contain, so the final comparison of 13 channels also covers fixtures that the click has to
    // bring in.
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{*fixtures[2], {1, 1, 1}}, {*fixtures[3], {1, 1, 1}}});
    // Otherwise the levels set by hand above would lie over the scene and hide what the step
    // plays.
    desk.show.layers.ClearLiveLevels();
    desk.show.Content().editScene = &scene;
    scene.selectedSteps = {&step};
    Click(kBlue);
    Tick();
    // On stands for a level held in the edited step, as opposed to Live for one set by hand on the
    // output.
    EXPECT_EQ(Fader("Blue").State(), PresetState::On);
    desk.show.Content().editScene = nullptr;
    desk.Start(scene);
    Tick();
    EXPECT_EQ(Output(0, 13), blue);
}

TEST_F(PresetsWindow, AComponentThatIsSwitchedOnGetsItsOwnLevelInEveryModel) {
    CFixture &cmy = Add({Cyan, Magenta, Yellow}, 0);
    Select({&cmy});
    Click(kRed);
    Switch("Magenta");
    // Red is cyan 0, magenta 255 and yellow 255. Without magenta, 0, 0, 255 is left, and the
    // second switch brings back the 255 that belongs to the color.
    EXPECT_EQ(Output(0, 3), (Bytes{0, 0, 255}));
    EXPECT_EQ(Fader("Magenta").State(), PresetState::Off);
    Switch("Magenta");
    EXPECT_EQ(Output(0, 3), (Bytes{0, 255, 255}));
    EXPECT_EQ(Fader("Magenta").State(), PresetState::Live);
}

TEST_F(PresetsWindow, ASmallChangeStartsFromTheLightThatAScenePlays) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 100);
    CScene &scene = desk.AddScene();
    const Bytes played{100, 10, 60, 20, 5, 200}, color{30, 40, 50};
    desk.AddStep(scene, 0, 1000, {{head, {played.begin(), played.end()}}, {par, {color.begin(), color.end()}}});
    desk.Start(scene);
    // The faders show the light of the scene but stay Off, because no hand has set them yet.
    const auto expectLight = [this](const std::map<std::string, int> &levels) {
        for (const auto &[name, level] : levels) {
            EXPECT_EQ(Fader(name.c_str()).Level(), level) << name;
            EXPECT_EQ(Fader(name.c_str()).State(), PresetState::Off) << name;
        }
    };
    Select({&head});
    Tick();
    expectLight({{"X", 100}, {"Y", 60}, {"Dimmer", 200}});
    ClickField(Qt::LeftButton);
    EXPECT_EQ(Output(0, 6), played) << "a click alone moves nothing";
    Switch("Dimmer");
    EXPECT_EQ(Output(0, 6), played) << "what is switched on holds the light";

    Select({&par});
    Tick();
    expectLight({{"Red", 30}, {"Green", 40}, {"Blue", 50}});
    StepUp("Green");
    // One step goes from the 40 that the scene plays to 41, not from 0 to 1.
    EXPECT_EQ(Output(100, 3), (Bytes{30, 41, 50}));
    desk.Page().StopScene(scene, {});
    // With the scene gone, only what was touched keeps its level: the four position channels
    // through the click and the dimmer through its switch. Channel 4 was not touched and falls
    // from 5 to 0.
    EXPECT_EQ(Output(0, 6), (Bytes{100, 10, 60, 20, 0, 200}));
    // The step took hold of green alone, so red and blue go out with the scene.
    EXPECT_EQ(Output(100, 3), (Bytes{0, 41, 0}));
    expectLight({{"Red", 0}, {"Blue", 0}});
}

TEST_F(PresetsWindow, ASmallChangeOfSeveralFixturesKeepsWhatSetsThemApart) {
    const std::vector<CFixture *> added = desk.AddFixtures(GenericProfile::Rgb, 2);
    const QVector<CFixture *> pars{added[0], added[1]};
    const QVector<CFixture *> heads{&desk.AddFixture(GenericProfile::MovingHead, 0, 100),
                                    &desk.AddFixture(GenericProfile::MovingHead, 0, 120)};
    CScene &scene = desk.AddScene();
    desk.AddStep(
        scene, 0, 1000,
        {{*pars[0], {90, 0, 5}}, {*pars[1], {47, 0, 255}}, {*heads[0], {100, 0, 60}}, {*heads[1], {20, 0, 30}}});
    desk.Start(scene);
    Select(pars);
    Tick();
    StepUp("Red");
    StepUp("Red");
    StepUp("Blue");
    // Two steps take red from 90 to 92 and from 47 to 49, so the distance stays. Blue goes from 5
    // to 6 in the first fixture and stops at 255 in the second.
    EXPECT_EQ(Output(0, 6), (Bytes{92, 0, 6, 49, 0, 255}));
    EXPECT_EQ(Fader("Red").Level(), 92);
    Move("Red", 70);
    // A level that is set directly is the same for both fixtures, unlike a step.
    EXPECT_EQ(Output(0, 6), (Bytes{70, 0, 6, 70, 0, 255}));

    Select(heads);
    Tick();
    StepUp("X");
    // Takes the coarse halves only, pan at offset 0 and tilt at offset 2 of each head.
    const auto positions = [this] {
        const Bytes first = Output(100, 3), second = Output(120, 3);
        return Bytes{first[0], first[2], second[0], second[2]};
    };
    EXPECT_EQ(positions(), (Bytes{101, 60, 21, 30}));

    // The field has one mark for all.
    ClickField(Qt::LeftButton, {200, 200});
    // The left click does not go to the place clicked; it gives both heads the position of the
    // first, 101 and 60.
    EXPECT_EQ(positions(), (Bytes{101, 60, 101, 60}));
    const auto &grid = Find<CPanTiltGridCtrl>();
    ClickField(Qt::RightButton, {grid.width() / 2, grid.height() / 4});
    // The right click does jump to its place. Half the width is pan 127; tilt grows upwards, so a
    // quarter from the top is three quarters of 255, about 191. The tolerance covers the rounding
    // to pixels.
    EXPECT_NEAR(positions()[0], 127, 2);
    EXPECT_NEAR(positions()[1], 191, 2);
    EXPECT_EQ(positions()[0], positions()[2]);
    EXPECT_EQ(positions()[1], positions()[3]);
}

TEST_F(PresetsWindow, ControlsShowTheFirstFixtureAndWhetherAllAgree) {
    const std::vector<CFixture *> pars = desk.AddFixtures(GenericProfile::Rgb, 2);
    Select({pars[0]});
    Move("Green", 99);
    Select({pars[1]});
    EXPECT_EQ(Fader("Green").Level(), 0);
    Select({pars[0], pars[1]});
    EXPECT_EQ(Fader("Green").Level(), 99);
    // The level shown is that of the first fixture in the selection, 99, and Mixed tells that the
    // second one differs.
    EXPECT_EQ(Fader("Green").State(), PresetState::Mixed);
    EXPECT_EQ(Fader("Red").State(), PresetState::Off);
    Switch("Green");
    // Switching a mixed control does not turn it off but gives the level shown to both fixtures.
    EXPECT_EQ(Output(0, 6), (Bytes{0, 99, 0, 0, 99, 0}));
}

TEST_F(PresetsWindow, CellsGetControlsOfTheirOwnWhenTheyAreNoLongerMerged) {
    Select({&AddBar({Red, Green, Blue}, 3)});
    Click(kRed);
    EXPECT_EQ(Output(0, 9), (Bytes{255, 0, 0, 255, 0, 0, 255, 0, 0}));
    ChooseInMenu("Trichro", "Merge common channels");
    ASSERT_EQ(window.Current()->ColorControls().size(), 3);
    // Restricts the search to the third control, which sets channels 6 to 8; the other two cells
    // must stay red.
    Click(kCyan, window.Current()->Controls()[2]);
    EXPECT_EQ(Output(0, 9), (Bytes{255, 0, 0, 255, 0, 0, 0, 255, 255}));
}

TEST_F(PresetsWindow, ADrawingToolTakesTheColourAndEndsWithItsControl) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 10);
    const auto choose = [this](DrawMode mode) { Find<CDrawingTools>().SetDrawMode(mode); };
    Select({&par});
    choose(DrawMode::Pen);
    Click(kBlue);
    EXPECT_EQ(view.color, (Rgbw{0, 0, 255}));
    // While a tool is active the color goes to the view and the fixtures stay dark.
    EXPECT_EQ(Output(0, 3), (Bytes{0, 0, 0}));

    choose(DrawMode::Pick);
    window.ColorPicked({1, 0, 2, 0, 3, 0});
    Click(kRed);  // ends the picking, and no more
    // The tool from before the picking comes back, and the color stays the picked one: the click
    // on red only ends the mode.
    EXPECT_EQ(view.mode, DrawMode::Pen);
    EXPECT_EQ(view.color, (Rgbw{1, 2, 3}));

    // Three ways to lose the tool: a selection without color mixing, a cleared window, and the
    // menu of the control.
    const std::function<void()> endings[] = {[&] { Select({&head}); }, [&] { window.Clear(); },
                                             [&] { ChooseInMenu("Trichro", "Cursor"); }};
    for (const auto &end : endings) {
        // The first ending leaves the head selected, which has no drawing tools to find, so each
        // round begins with the par again.
        Select({&par});
        Find<CDrawingTools>().ClearDrawMode();
        choose(DrawMode::Fill);
        end();
        EXPECT_EQ(view.mode, DrawMode::None);
    }
}

// --- Channels

TEST_F(PresetsWindow, APresetSetsItsLevelRemembersItAndGoesOffWithASecondClick) {
    Select({&desk.AddFixture(GenericProfile::MovingHead, 0, 0)});
    EXPECT_EQ(Titles(), (QStringList{"Pan Tilt", "Speed", "Dimmer", "Shutter", "Color wheel", "Gobo wheel", "Gobo Rot",
                                     "Prism", "Focus", "Zoom"}));
    Choose("Gobo wheel", 1);
    // A first click sets the level that the preset starts with. From here 29 means a fresh preset
    // and 39 the level it was moved to.
    EXPECT_EQ(Output(kGobo, 1), Bytes{29});
    Move("Gobo wheel", 200);  // not beyond the preset
    EXPECT_EQ(Output(kGobo, 1), Bytes{39});
    Choose("Gobo wheel", 2);
    Choose("Gobo wheel", 1);
    // Coming back from another preset restores 39, the level where the fader left this one.
    EXPECT_EQ(Output(kGobo, 1), Bytes{39});
    Choose("Gobo wheel", 2);
    Choose("Gobo wheel", 1, Qt::RightButton);
    // The right button drops the remembered level and sets 29 again.
    EXPECT_EQ(Output(kGobo, 1), Bytes{29});
    Choose("Gobo wheel", 1);
    // The preset is already on, so this click switches it off and leaves no live level behind.
    EXPECT_EQ(Output(kGobo, 1), Bytes{0});
    EXPECT_FALSE(desk.show.layers.HasLiveLevels());
}

TEST_F(PresetsWindow, DifferentFixturesShareTheirCommonChannelsEachInItsOwnRange) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 20);
    // Gives the par another strobe range than the head has, so that equal numbers in the output
    // would show a range taken from the wrong fixture.
    CProfilePreset &strobe = *par.profile->GetChannel(1)->presets.At(2);
    strobe.dmxStart = 100;
    strobe.dmxEnd = 200;
    Select({&head, &par});
    EXPECT_EQ(Titles(), (QStringList{"Shutter", "Dimmer"}));
    Choose("Shutter", 2);
    // Here 100 brings each fixture to the end of its own range: the shutter of the head to 255 and
    // that of the par to 200.
    Move("Shutter", 100);
    Choose("Dimmer", 0);
    EXPECT_EQ(Output(kDimmer, 2), (Bytes{255, 255}));
    EXPECT_EQ(Output(20, 2), (Bytes{255, 200}));
    Switch("Shutter");
    // Only the shutters go to 0; the dimmers, set separately, stay at 255.
    EXPECT_EQ(Output(kShutter, 1), Bytes{0});
    EXPECT_EQ(Output(20, 2), (Bytes{255, 0}));
}

// --- Positions

TEST_F(PresetsWindow, ADragInTheFieldMovesSixteenBitPairsWithoutAJump) {
    Select({&desk.AddFixture(GenericProfile::MovingHead, 0, 0)});
    Find<CPanTiltPresetCtrl>().SetSizeMode(CPresetCtrl::Big);
    auto &grid = Find<CPanTiltGridCtrl>();
    // Joins the coarse and fine halves into one number up to 65535, so that moves smaller than a
    // coarse step can be seen.
    const auto pan = [this] { return Output(0, 1)[0] * 256 + Output(1, 1)[0]; };
    const auto moveTo = [&grid](int x, Qt::KeyboardModifiers keys = {}) {
        // Built by hand because QTest::mouseMove() takes no modifier keys, and the drag needs both
        // these and the held button. The height stays at 128, so tilt must not change.
        QMouseEvent move(QEvent::MouseMove, QPointF(x, 128), Qt::NoButton, Qt::LeftButton, keys);
        QApplication::sendEvent(&grid, &move);
    };
    QTest::mousePress(&grid, Qt::RightButton, {}, {100, 128});
    // A pixel is worth about 256, and the press with the right button jumps to 100 times that,
    // less the rounding.
    EXPECT_EQ(pan(), 25599);
    moveTo(110);
    // The ten pixels give 27135 - 25599 = 1536, worth six pixels, and not a jump to the full 110 *
    // 256.
    EXPECT_EQ(pan(), 27135);
    QTest::mouseRelease(&grid, Qt::RightButton);

    QTest::mousePress(&grid, Qt::LeftButton, Qt::ShiftModifier, {20, 128});
    // The left button takes hold of the mark where it is, although the press lies far from it.
    EXPECT_EQ(pan(), 27135);
    for (int x = 21; x < 40; ++x) {
        const int before = pan();
        moveTo(x, Qt::ShiftModifier);
        // With Shift a pixel counts a tenth, 25.6 instead of 256. Whole numbers make single steps
        // differ by up to 1.
        EXPECT_NEAR(pan() - before, 25.6, 1);
    }
    QTest::mouseRelease(&grid, Qt::LeftButton);
    EXPECT_EQ(Output(2, 2), (Bytes{128, 0}));
}

TEST_F(PresetsWindow, AHeadThatMovesOnAPartOfItsChannelKeepsItsPlaceWhenTheFineHalfMoves) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CProfilePreset &range = *head.profile->GetChannel(0)->presets.Append(std::make_unique<CProfilePreset>());
    // With this preset the head pans only between 20 and 120, and the fader is captioned "Pan"
    // instead of "X".
    range.type = PresetType::Pan;
    range.dmxStart = 20;
    range.dmxEnd = 120;
    head.profile->Refresh();
    Select({&head});
    Move("Pan", 70);
    // 70 lies in the middle of 20 to 120, so the mark stands in the middle of the field, at 127 of
    // 255.
    EXPECT_EQ(Find<CPanTiltGridCtrl>().Values().x() / 256, 127);
    Move("Pan", 9, true);
    // Moving the fine half must not compute the coarse one anew from the range; it stays at 70.
    EXPECT_EQ(Output(0, 2), (Bytes{70, 9}));

    desk.options.positionPresets[0] = {65535, 0};
    emit Find<CPosPreset>("common positions").picked(0);
    // Full pan means the end of the range, 120, with the fine half at its top, and not 255.
    EXPECT_EQ(Output(0, 2), (Bytes{120, 255}));
}

TEST_F(PresetsWindow, AFanSpreadsTheHeadsAndEachFindsItsSavedPositionAgain) {
    const std::vector<CFixture *> all = desk.AddFixtures(GenericProfile::Scanner, 3);
    // The last scanner runs backwards, so its output is 255 minus the level that the position
    // means.
    all[2]->invertPan = true;
    desk.show.Content().invertedFixtures = {all[2]};
    const auto pans = [this] { return Bytes{Output(0, 1)[0], Output(6, 1)[0], Output(12, 1)[0]}; };
    Select({all[0], all[1], all[2]});
    Move("X", 100);
    // Opens the window with the offsets, whose presets are looked up below.
    for (QToolButton *button : Control("Pan Tilt").findChildren<QToolButton *>()) {
        if (button->toolTip() == "Offset") {
            button->click();
        }
    }
    desk.options.offsetPresets[3] = {10, 0, 0};
    emit Find<COffsetPreset>().picked(3);
    // An offset of 10 around 100 gives 90, 100 and 110, and the inverted scanner puts out 255 -
    // 110 = 145.
    const Bytes fanned{90, 100, 255 - 110};
    EXPECT_EQ(pans(), fanned);

    auto &saved = Find<CPosPreset>("positions of the fixtures");
    emit saved.saveRequested(5);
    Move("X", 200);
    emit saved.picked(4);  // empty
    // Picking an empty slot leaves the position as it is, here the 200 set just before.
    EXPECT_EQ(pans()[1], 200);
    emit saved.picked(5);
    // The slot holds a position for each fixture, so the fan comes back as it was and not as one
    // common value.
    EXPECT_EQ(pans(), fanned);

    // Looked up while the scanners are still selected; afterwards the window is only hidden, so
    // the reference can still be asked.
    const auto &offsets = Find<CPanTiltOffsetWnd>();
    Select({});
    EXPECT_FALSE(offsets.isVisible());
    EXPECT_TRUE(desk.options.offsetWindow.isValid());
}

TEST_F(PresetsWindow, ASlotThatHoldsSomethingIsOnlyReplacedAfterAQuestion) {
    const std::vector<CFixture *> heads = desk.AddFixtures(GenericProfile::Scanner, 2);
    CBoxAnswers boxes;
    // Saves as a user does, with the first entry of the menu that a right click on the slot opens.
    const auto save = [this](CSlotButtons &places, int slot) {
        Tick();
        QTest::mouseClick(&places, Qt::RightButton, {}, places.ButtonRect(slot).center());
        places.findChild<QMenu *>()->actions().first()->trigger();
        Tick();
        // Removes what waits for deletion, so that the next call does not find the menu of this
        // one.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    };
    Select({heads[0]});
    // The null name takes the first bar of positions that is found, the other name the bar that
    // saves for each fixture.
    for (const QString &bar : {QString(), QString("positions of the fixtures")}) {
        auto &places = Find<CPosPreset>(bar);
        Move("X", 100);
        save(places, 2);
        const auto saved = places.Position(2);
        EXPECT_EQ(boxes.Said(), QStringList());
        Move("X", 200);
        // Return presses the default button, which must not be the one that replaces: the saved
        // position stays.
        boxes.Then([](QDialog &box) { QTest::keyClick(&box, Qt::Key_Return); });
        save(places, 2);
        EXPECT_EQ(boxes.Said().size(), 1);
        EXPECT_EQ(places.Position(2), saved);
        boxes.Press(QMessageBox::Yes);
        save(places, 2);
        EXPECT_NE(places.Position(2), saved);
        // Said() empties the list as it returns it; without this call the next round would begin
        // with the question just answered.
        boxes.Said();
    }
    Select({heads[1]});
    save(Find<CPosPreset>("positions of the fixtures"), 2);
    EXPECT_EQ(boxes.Said(), QStringList()) << "the other head keeps its own";
}

// --- Triggers

TEST_F(PresetsWindow, AFaderFollowsTheKeyControllerAndDmxChannelThatItWasGiven) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CFixture &scanner = desk.AddFixture(GenericProfile::Scanner, 0, 10);
    CFixture &blinder = AddBlinder(40);
    CControlTriggers &triggers = desk.show.triggers;
    struct Case {
        QVector<CFixture *> selection;
        const char *fader;
        int address;
    };
    // The addresses are the start of the fixture plus the offset of the channel: green is 3 in the
    // par, the tilt of the scanner 10 + 1. In the last case the dimmer of the second fixture is
    // read, 10 + 5.
    const Case cases[] = {{{&par}, "Green", 3},  {{&par}, "White", 5},         {{&par}, "Shutter", 1},
                          {{&scanner}, "Y", 11}, {{&blinder}, "M.Dimmer", 40}, {{&par, &scanner}, "Dimmer", 15}};
    int number = 0;
    for (const Case &one : cases) {
        SCOPED_TRACE(one.fader);
        // The number runs from 1 to 6 and serves as key (b to g), controller and DMX channel, so
        // that no case sets off the trigger of another.
        const QString key(QChar('a' + ++number));
        const CTriggerSet *given = nullptr;
        main.editTrigger = [&](CTriggerSet &set) {
            // Kept to find the feedback at the end, which is stored under the address of the set.
            given = &set;
            set.SetShortCut(key);
            set.value = 180;
            set.midiIn = {0, quint8(number), 0, 127, false, CMidiTrigger::Controller};
            set.dmxIn.kind = CDmxTrigger::Scale;
            set.dmxIn.channel = number;
            // Needed after the set has changed; the events below are to find the key, controller
            // and channel just entered.
            triggers.UpdateTriggerFlags();
            return true;
        };
        // The round before has hidden the window, and the clicks need it visible.
        window.show();
        Select(one.selection);
        CPresetFader &fader = Fader(one.fader);
        // Both ways to the trigger dialog take turns: the trigger button in even rounds, a click
        // with Alt on the slider in odd ones.
        if (number % 2 == 0) {
            QTest::mouseClick(&Find<CSliderTriggerCtrl>({}, &fader), Qt::LeftButton);
        } else {
            QTest::mouseClick(&Find<CProSlider>("coarse", &fader), Qt::LeftButton, Qt::AltModifier);
            EXPECT_EQ(fader.Level(), 0) << "no light changes";
        }
        EXPECT_TRUE(given && main.state.triggerChanges.HasUnsaved());
        window.hide();  // behind another tool

        triggers.Fire(KeyEvent(TriggerEvent::KeyPress, -1, key));
        EXPECT_EQ(Output(one.address, 1), Bytes{180});
        triggers.Fire(KeyEvent(TriggerEvent::KeyPress, -1, key));
        // The same key again switches the fader off, so the 180 turns back to 0.
        EXPECT_EQ(Output(one.address, 1), Bytes{0});
        triggers.Fire(MidiEvent(CMidiTrigger::Controller, 0, number, 64));
        // A controller counts to 127, so 64 becomes 64 * 255 / 127, which is 128 in whole numbers.
        EXPECT_EQ(Output(one.address, 1), Bytes{128});
        desk.show.layers.inputLevels[0][size_t(number)] = 255;
        // A new memory has seen no earlier input, so the 255 counts as a change and is reported.
        triggers.Fire(CFaderMemory().Dmx(0, desk.show.layers.inputLevels[0].data()));
        EXPECT_EQ(Output(one.address, 1), Bytes{255});
        EXPECT_EQ(Fader(one.fader).Level(), 255);

        Move(one.fader, 77);
        // Moving the fader by hand sends its level back to the controller, under the set that was
        // edited.
        EXPECT_EQ(main.sent.value(given), 77);
    }
}

// --- Effects

TEST_F(PresetsWindow, WhatAnEffectDrivesIsLockedUntilItsEditingEnds) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CFixture &scanner = desk.AddFixture(GenericProfile::Scanner, 0, 10), &blinder = AddBlinder(40);
    Select({&par});
    // The calls add up: dimmers stay locked when green and tilt follow.
    window.ShowEffectChannels({EffectChannels::Dimmers});
    window.ShowEffectChannels({EffectChannels::OfType, Green});
    window.ShowEffectChannels({EffectChannels::OfType, Tilt});
    window.TurnPreset(false, Dimmer, 0, 255, false);
    Click(kCyan);
    // Neither the dimmer nor green accepts a level. Of cyan, which is green and blue, only blue
    // arrives.
    EXPECT_EQ(Output(0, 5), (Bytes{0, 0, 0, 0, 255}));
    EXPECT_EQ(Fader("Dimmer").State(), PresetState::Effect);
    EXPECT_EQ(Fader("Green").State(), PresetState::Effect);
    EXPECT_EQ(Fader("Blue").State(), PresetState::Live);

    Select({&blinder});
    // The lock belongs to the kind of channel and not to the selection, so fixtures selected later
    // have it too.
    EXPECT_EQ(Fader("M.Dimmer").State(), PresetState::Effect);
    Select({&scanner});
    Find<CPanTiltPresetCtrl>().SetSizeMode(CPresetCtrl::Big);
    ClickField(Qt::RightButton, {128, 10});
    // The click aims near the top of the field, but only pan follows; tilt is driven by the effect
    // and stays 0.
    EXPECT_EQ(Output(10, 2), (Bytes{127, 0}));

    window.EditModeChanged(false);
    Select({&par});
    window.TurnPreset(false, Dimmer, 0, 255, false);
    Click(kCyan);
    // The same two actions as before now reach the dimmer and green as well.
    EXPECT_EQ(Output(0, 5), (Bytes{255, 0, 0, 255, 255}));
}

TEST_F(PresetsWindow, AnEffectEditorAlwaysHasAColourControlAndHearsRedGreenAndBlue) {
    CFixture &cmy = Add({Cyan, Magenta, Yellow}, 0);
    CColorEditor editor;
    window.SetColorEditor(&editor);
    // Searched in the whole window: with nothing selected, this control is the one made for the
    // editor and not one of a selection.
    auto &own = Find<CPresetCtrl>("Trichro", &window);
    EXPECT_TRUE(own.isVisible());
    // The editor's color, 10, 20, 30, has reached the faders without any click.
    EXPECT_EQ(Find<CPresetFader>("Blue", &own).Level(), 30);
    Click(kMagenta, &own);
    EXPECT_EQ(editor.color, (Rgbw{255, 0, 255}));

    Select({&cmy});
    // The selected fixture brings a color control, so the extra one is no longer needed.
    EXPECT_FALSE(own.isVisible());
    EXPECT_EQ(Fader("Magenta").Level(), 255);
    Move("Cyan", 55);
    // The editor hears red, green and blue even from a CMY control: cyan 55 is red 255 - 55 = 200,
    // while green and blue stay.
    EXPECT_EQ(editor.color, (Rgbw{200, 0, 255}));

    window.SetColorEditor(nullptr);
    Click(kRed);
    // Once taken off, the editor must not be called again; its color stays the last one it heard.
    EXPECT_EQ(editor.color, (Rgbw{200, 0, 255}));
}

// --- Arranging

TEST_F(PresetsWindow, ControlsStayWhereTheUserPutThem) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    Select({&par});
    EXPECT_EQ(Arrangement(), "Trichro Dimmer Shutter");
    Drop("Trichro", Find<CPresetSlot>("free room"));
    // The free room is behind the last control, so a drop there moves to the end.
    EXPECT_EQ(Arrangement(), "Dimmer Shutter Trichro");
    Drop("Trichro", Control("Dimmer"));
    // A drop on a control puts the dragged one right behind it.
    EXPECT_EQ(Arrangement(), "Dimmer Trichro Shutter");
    // The entry is a toggle. Here it makes the dimmer small, which leaves an empty place in its
    // column.
    ChooseInMenu("Dimmer", "Big size");
    Drop("Shutter", Find<CPresetSlot>("empty place"));
    EXPECT_EQ(Arrangement(), "Dimmer/Shutter Trichro");
    // The shutter became small by taking that place, without its own menu.
    EXPECT_EQ(Control("Dimmer").size(), Control("Shutter").size());
    emit Control("Trichro").minimize();

    window.PatchChanged();  // all are made anew
    // The arrangement outlives the controls: order, sizes and the minimized color control are the
    // same for the new ones.
    EXPECT_EQ(Arrangement(), "Dimmer/Shutter");
    QTest::mouseClick(&Find<CMiniList>(), Qt::LeftButton);
    EXPECT_EQ(Arrangement(), "Dimmer/Shutter Trichro");
    EXPECT_FALSE(Find<CMiniList>().isVisible());
    ChooseInMenu("Shutter", "Big size");
    // The shutter is big again and needs a column of its own, which is put in front of the dimmer.
    EXPECT_EQ(Arrangement(), "Shutter Dimmer Trichro");

    // With the lock on, neither the drop nor the menu may change anything, so the shutter also
    // stays big.
    main.isLocked = true;
    Drop("Shutter", Control("Trichro"));
    ChooseInMenu("Shutter", "Big size");
    EXPECT_EQ(Arrangement(), "Shutter Dimmer Trichro");
    EXPECT_FALSE(Control("Shutter").IsSmall());
}

TEST_F(PresetsWindow, ANewShowLeavesNoControlOfTheOldOne) {
    Select({&desk.AddFixture(GenericProfile::MovingHead, 0, 0)});
    Move("Dimmer", 9);
    // The order matters: the window has to let go of its controls before the show replaces the
    // fixtures they work on.
    window.ShowClosing();
    desk.show.NewShow();
    window.ShowLoaded();
    // A trigger may still ask for a preset when there is nothing to set; the call has to pass
    // without effect.
    window.TurnPreset(false, Dimmer, 0, 255, false);
    Tick();
    EXPECT_TRUE(window.findChildren<CPresetCtrl *>().isEmpty());
}

// --- Lists for the editor of profiles

TEST(PresetLists, DraggedPresetsAndColoursArriveAsTheyLeft) {
    CMultiColorCtrl colors;
    // The first entry of the list then pairs cyan with green, in variant 2.
    colors.SetCurrentColor(Qt::cyan);
    const std::unique_ptr<QMimeData> data = colors.List().item(0)->data(Qt::UserRole).value<PresetEntry>().ToDragData();
    const PresetEntry half = PresetEntry::FromDragData(*data).value();
    EXPECT_EQ(std::tuple(half.type, half.variant, half.colors[0], half.colors[1]),
              std::tuple(int(PresetType::HalfColor), 2, qRgb(0, 255, 255), qRgb(0, 255, 0)));

    // A drag made from a single color uses the same format but arrives as a plain color with no
    // second half.
    const PresetEntry plain = PresetEntry::FromDragData(*ColorDragData(PresetEntry::kDragFormat, Qt::blue)).value();
    EXPECT_EQ(std::tuple(plain.type, plain.colors[0]), std::tuple(int(PresetType::Color), qRgb(0, 0, 255)));

    // Data that is one byte short must give no entry at all instead of one that is half read.
    data->setData(PresetEntry::kDragFormat, data->data(PresetEntry::kDragFormat).chopped(1));
    EXPECT_FALSE(PresetEntry::FromDragData(*data));
}

TEST(PresetLists, PicturesOfAFolderAreNamedFromTheProgramFolder) {
    const QTemporaryDir home;
    // "System" occurs twice on purpose: the stored path has to begin at the inner one, in the
    // program folder.
    const QString folder = home.filePath("System/desk/System/Gobos");
    QDir().mkpath(folder);
    for (const char *name : {"/Gobo10.png", "/Gobo2.png"}) {
        ASSERT_TRUE(QImage(4, 4, QImage::Format_Mono).save(folder + name));
    }
    CPresetsList list(48);
    list.LoadImages(PresetType::Gobo, folder);
    // Loading selects nothing, so there is no preset until a row is made current.
    EXPECT_FALSE(list.GetSelectedPreset());
    list.setCurrentRow(0);
    const PresetEntry first = list.GetSelectedPreset().value();
    // Sorted by number and not by letter, which would put Gobo10 before Gobo2.
    EXPECT_EQ(first.name, "Gobo2");
    EXPECT_EQ(first.path, "System/Gobos/Gobo2.png");
    EXPECT_FALSE(first.picture.isNull());
}
