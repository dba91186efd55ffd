/*
 * Drives the effect editors as a user would, with clicks, keys, dialogs and faders, and checks
 * what arrives in the edited effect, in the saved scene and on the DMX output. A test selects
 * fixtures, opens an editor for a kind of effect, changes something, lets the frames be computed
 * and then compares levels by address. Frames are computed in the background, so a reading of the
 * output has to come after Settle or a polling wait. References to the edited effect are held
 * across changes, which relies on the editor altering that effect in place.
 */
#include <QFileDialog>
#include <QFontDialog>
#include <QScopeGuard>
#include <QTabWidget>
#include <QTemporaryDir>

#include "common/widgets/colors/color_wheel.h"
#include "common/widgets/editors/curve_channels.h"
#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "common/widgets/editors/point_count_dlg.h"
#include "common/widgets/editors/video_pane.h"
#include "common/widgets/pictures/effect_video_player.h"
#include "common/widgets/pictures/file_grid.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"
#include "tarvik/widgets/values/direction_ctrl.h"
#include "tarvik/windows/effects/controls/effect_preview.h"
#include "tarvik/windows/effects/editors/color_effect_wnd.h"
#include "tarvik/windows/effects/effect_tool_bar.h"
#include "tarvik/windows/presets/pan_tilt/offset_preset.h"
#include "tests/common/support/media_files.h"
#include "tests/common/support/widget_drag.h"
#include "tests/tarvik/windows/effects/effects_fixture.h"

namespace {

// The white part is 0 in each, as in what ColorAt returns, so that these can be compared with the
// output by ==.
constexpr Rgbw kOrange{250, 100, 10, 0}, kRed{255, 0, 0, 0}, kBlue{0, 0, 255, 0};

class Editors : public Effects {
protected:
    // Hands the colour straight to the open editor, without a colour window. The cast is to a
    // reference, so it throws if the editor in front is not one for colours.
    void ChooseColor(const Rgbw &color) {
        dynamic_cast<CColorEffectWnd &>(Editor()).EffectColorChanged(color);
        Settle();
    }
    // The path is typed into the dialog's line edit, so the native way of choosing files is not
    // involved. On return the frames made from the file are ready.
    void OpenFile(const QString &file) {
        InDialog<QFileDialog>([this] { Use("Open"); },
                              [&file](QFileDialog &dialog) {
                                  dialog.findChild<QLineEdit *>()->setText(file);
                                  // QFileDialog::accept is protected but QDialog::accept is public
                                  // and virtual, so the call through the base still runs the file
                                  // dialog's own version.
                                  static_cast<QDialog &>(dialog).accept();
                              });
        Settle();
    }
    // Clicks the middle of the zone, so the direction is given in the numbering of the pad that is
    // passed, not in pixels.
    static void Press(CDirectionPad &pad, int direction) {
        QTest::mouseClick(&pad, Qt::LeftButton, {}, pad.ZoneOf(direction).center());
    }
    // Looks the fader up by object name, not by its label or tip. Nothing is waited for here; a
    // test that needs new frames calls Settle itself.
    void MoveFader(const QString &name, int value) {
        window->findChild<CProSliderCtrl *>(name)->Slider().SetValue(value, true);
    }
    QStringList ShownTiles() {
        QStringList labels;
        for (const CEffectControl *tile : Editor().findChildren<CEffectControl *>()) {
            labels += tile->isVisible() ? QStringList{tile->Label()} : QStringList();
        }
        // Sorted, because findChildren follows the widget tree and not the layout; expected lists
        // therefore have to be in alphabetical order.
        labels.sort();
        return labels;
    }
    /// Red on the left half, blue on the right.
    static QString Halves(const QString &name, const QStringList &output) {
        // A red area of 32 x 64 is padded to 64 x 64 with blue. The source runs for 60 seconds at
        // 5 frames a second; the output arguments pick the format and may cut it down, for example
        // to one frame for a still picture. The length check for the video relies on these 60
        // seconds.
        return MakeMedia(
            name,
            QStringList{"-f", "lavfi", "-i", "color=red:s=32x64:d=60:r=5,pad=64:64:0:0:blue,format=rgb24"} + output);
    }
    // Adds up the differences of red, green and blue and leaves white out. The tolerance absorbs
    // what scaling and lossy media formats do to a colour: {250, 10, 5} against red gives 5 + 10 +
    // 5 = 20 and passes, while a total of 40 no longer does.
    static bool IsMostly(const Rgbw &color, const Rgbw &wanted) {
        return std::abs(color.red - wanted.red) + std::abs(color.green - wanted.green) +
                   std::abs(color.blue - wanted.blue) <
               40;
    }
    // For pictures that arrive in their own time, as from a video: each poll renders the output
    // anew with Play(0) before it looks, for up to 30 seconds. IsComputing, which Settle waits
    // for, would not tell when such a picture is there.
    bool Becomes(int address, const Rgbw &wanted) {
        return QTest::qWaitFor([&] { return Play(0), IsMostly(ColorAt(address), wanted); }, 30000);
    }
};

}  // namespace

// Compares the saved XML before and after one click on each visible tile, so a tile that is shown
// but has no effect on the document is found for every pattern by its label.
TEST_F(Editors, EveryTileOfEveryPatternChangesTheEffect) {
    Select(cells);
    for (const char *kind : {"Sequencer", "Matrix"}) {
        NewEffect(kind);
        QComboBox &patterns = Control<QComboBox>(Editor());
        for (int pattern = 0; pattern < patterns.count(); ++pattern) {
            patterns.setCurrentIndex(pattern);
            for (CEffectControl *tile : Editor().findChildren<CEffectControl *>()) {
                // Asked at the time of the click, since the list also holds tiles that the present
                // pattern hides.
                if (!tile->isVisible()) {
                    continue;
                }
                // Taken afresh for each tile, as the changes of the tiles before it remain in the
                // effect.
                const QByteArray before = Saved(Editor().Effect());
                const auto *slider = qobject_cast<CEffectSlider *>(tile);
                if (auto *pad = tile->findChild<CDirectionPad *>()) {
                    // Pressing the direction that is already set would change nothing, so Left is
                    // pressed unless the pad stands on Left.
                    Press(*pad,
                          pad->Value() == CEffectDirection::Left ? CEffectDirection::Right : CEffectDirection::Left);
                } else {
                    // A slider at its maximum can only step down. Tiles that are no sliders give a
                    // null pointer here and are clicked at the place of the upward step.
                    const bool countsUp = !slider || slider->Value() < slider->Maximum();
                    QTest::mouseClick(tile, Qt::LeftButton, {}, CEffectSlider::StepRect(countsUp).center());
                }
                EXPECT_NE(Saved(Editor().Effect()), before)
                    << (patterns.currentText() + ' ' + tile->Label()).toStdString();
            }
            // Waits once for each pattern, after all its tiles were clicked, so the frames belong
            // to the sum of these changes.
            Settle();
            EXPECT_GT(desk.show.effectRuntime.FrameCount(), 0) << patterns.currentText().toStdString();
        }
        // The editor has to be closed before the next kind is opened in a new scene.
        Use("Ok");
    }
}

// Choosing a pattern decides which tiles are visible, what their limits are and which values the
// effect starts from. The same reference is read after each choice.
TEST_F(Editors, APatternBringsItsOwnParameters) {
    Select(cells);
    NewEffect("Matrix");
    const auto &effect = Edited<CMatrixAnimEffect>();
    QComboBox &patterns = Control<QComboBox>(Editor());
    Choose(patterns, "Fountain");
    EXPECT_EQ(ShownTiles(), QStringList({"Direction", "Intensity", "Size", "Speed", "Step", "Time"}));
    EXPECT_EQ(effect.number, 2);
    // One direction is stored as two flags: Up sets both the reversed and the vertical one.
    Press(Control<CDirectionPad>(Editor()), CEffectDirection::Up);
    EXPECT_TRUE(effect.reverse && effect.vertical);
    Choose(patterns, "Wave");
    EXPECT_EQ(TileOf("Size").Maximum(), 4);
    Set("Size", 4);
    // Read after Size went to 4: the effect then has a fade size of 2, and the Color tile allows
    // no more than 2.
    EXPECT_EQ(std::pair(effect.fadeSize, TileOf("Color").Maximum()), std::pair(2, 2));
    Set("Speed", 20);
    // The length follows from the frames: at Speed 20 each takes 40 ms, so 10 frames would make
    // 400 ms.
    EXPECT_EQ(effect.length, 40 * desk.show.effectRuntime.FrameCount());
    Use("Ok");

    Select(pars);
    NewEffect("Sequencer");
    Choose(Control<QComboBox>(Editor()), "Fade");
    EXPECT_EQ(Edited<CTrichroEffect>().fadeSize, 5);
    Choose(Control<QComboBox>(Editor()), "Divisions");
    EXPECT_EQ(ShownTiles(), QStringList({"Intensity", "Loop", "Number", "Speed", "Time"}));
}

// A pattern with fewer colours shows a smaller number without losing the one the user set. 7
// becomes 2 for Fountain and 4 for Checkerboard, and Circles brings the 7 back, even in a later
// effect that starts from the remembered settings.
TEST_F(Editors, LookingAtPatternsCostsNoColour) {
    Select(cells);
    NewEffect("Matrix");
    Set("Number", 7);
    Choose(Control<QComboBox>(Editor()), "Fountain");
    EXPECT_EQ(Edited<CMatrixAnimEffect>().number, 2);
    Choose(Control<QComboBox>(Editor()), "Checkerboard");
    Use("Ok");
    NewEffect("Matrix");
    EXPECT_EQ(Edited<CMatrixAnimEffect>().number, 4);
    Choose(Control<QComboBox>(Editor()), "Circles");
    EXPECT_EQ(Edited<CMatrixAnimEffect>().number, 7);
}

TEST_F(Editors, TheTilesHaveTheirPlacesBeforeTheFirstPicture) {
    // Must come before an editor is opened, and the events must be handled, so that the layout is
    // made for the narrow window.
    window->resize(380, 667);  // beside the plan on a small screen
    QApplication::processEvents();
    // Collects the area of the visible tiles in editor coordinates. A tile is out of place if it
    // overlaps one collected before or reaches beyond its parent; hidden tiles add an empty
    // rectangle and so take no room.
    const auto tilesInPlace = [this] {
        QRegion taken;
        for (const CEffectControl *tile : Editor().findChildren<CEffectControl *>()) {
            const QWidget &box = *tile->parentWidget();
            const QRect place(tile->mapTo(&Editor(), QPoint()), tile->size());
            if (tile->isVisible() && (taken.intersects(place) || !box.rect().contains(tile->geometry()))) {
                return false;
            }
            taken += tile->isVisible() ? place : QRect();
        }
        return true;
    };
    for (const char *kind : {"Sequencer", "Curve", "Matrix"}) {
        Select(QString(kind) == "Matrix" ? cells : pars);
        // The two steps of NewEffect are done by hand because NewEffect also settles, and the
        // layout has to be checked before the first frames are there.
        EditNewEffectScene();
        PressKind(kind);
        EXPECT_TRUE(tilesInPlace()) << kind;
        // Only after the check, so that the editor is closed with its computation finished.
        Settle();
        window->Editors().CloseAll();
    }
}

TEST_F(Editors, TooManyFramesAreWarnedOf) {
    Select(cells);
    for (const char *kind : {"Sequencer", "Matrix"}) {
        NewEffect(kind);
        // Only visible labels count, as the warning label may exist while it is hidden.
        const auto warns = [this] {
            const auto labels = Editor().findChildren<QLabel *>();
            return std::any_of(labels.begin(), labels.end(), [](const QLabel *label) {
                return label->isVisible() && label->text().startsWith("WARNING");
            });
        };
        // The 4 x 4 matrix and the four lamps don't allow such a size, so the range of the tile
        // itself is widened before the value is set.
        TileOf("Size").SetRange(1, 1000);  // as on a large matrix
        Set("Size", 1000);
        EXPECT_TRUE(warns()) << kind;
        Set("Size", 2);
        EXPECT_FALSE(warns()) << kind;
        Use("Ok");
    }
}

// The large fader belongs to one tile at a time. A press on a tile hands the fader over together
// with the value and range of that tile, and the tile that had it before must stay as it was.
TEST_F(Editors, TheCursorMovesTheTileThatWasPressedLast) {
    Select(pars);
    NewEffect("Sequencer");
    // Intensity already stands at 100, its top, so a step up leaves the effect unmodified.
    QTest::mouseClick(&TileOf("Intensity"), Qt::LeftButton, {}, CEffectSlider::StepRect(true).center());
    EXPECT_FALSE(Editor().Effect().modified);
    CDmxSlider &fader = Control<CDmxSlider>(Editor());
    CEffectSlider &number = TileOf("Number");
    // Pressed but not released, so that the drag has passed on to the fader and can be seen there:
    // value 8 in a range up to 20.
    QTest::mousePress(&number, Qt::LeftButton, {}, PlaceIn(number, 0.5, 0.2));
    EXPECT_EQ(std::tuple(fader.IsDragging(), fader.Value(), fader.Maximum()), std::tuple(true, 8, 20));
    // Ends the drag that the press began; the click that follows is then one of its own.
    fader.EndDrag();
    // One pixel below the upper edge, which stands for the maximum, here the 20 of Number and not
    // the 100 of Intensity.
    QTest::mouseClick(&fader, Qt::LeftButton, {}, PlaceIn(fader, 0.5, 0) + QPoint(0, 1));
    EXPECT_EQ(Edited<CTrichroEffect>().number, 20);
    EXPECT_EQ(Control<CColorChooser>(Editor()).NbColors(), 20);
    EXPECT_EQ(TileOf("Intensity").Value(), 100);
}

// The lamp mixes with cyan, magenta and yellow, so its levels are the complement of the colour: a
// red of 200 is sent as a cyan of 55. Converted twice, the lamp would get 200 again, whereas the
// effect and the preview must keep the colour unconverted.
TEST_F(Editors, AColourOfTheWheelReachesPreviewAndLightConvertedOnce) {
    CFixture &cmy =
        desk.AddFixture(desk.AddProfile({ChannelType::Cyan, ChannelType::Magenta, ChannelType::Yellow}), 0, 200);
    Select({&cmy});
    NewEffect("Sequencer");
    Set("Number", 2);
    presets.show();
    auto &colors = Control<CColorChooser>(Editor());
    // The Ctrl key adds the second colour to the marked ones. The wheel then shows the colour that
    // was added last, while both are marked for the next change.
    QTest::mouseClick(&colors, Qt::LeftButton, Qt::ControlModifier, colors.CellRect(1).center());
    auto &wheel = Control<CColorWheelCtrl>(presets);
    EXPECT_EQ(wheel.Color(), Edited<CTrichroEffect>().colors[1]);
    EXPECT_FALSE(Edited<CTrichroEffect>().colors[0] == wheel.Color());
    QTest::mouseClick(&wheel, Qt::LeftButton, {}, {wheel.width() / 4, wheel.height() / 2});
    Settle();
    const Rgbw color = wheel.Color();
    // Both marked colours took the new one. As the effect has only these two, the light is the
    // same whichever of them plays.
    EXPECT_EQ(Edited<CTrichroEffect>().colors.mid(0, 2), QVector<Rgbw>({color, color}));
    EXPECT_EQ(ColorAt(200), (Rgbw{quint8(255 - color.red), quint8(255 - color.green), quint8(255 - color.blue), 0}));
    auto &preview = Control<CEffectPreview>(Editor());
    EXPECT_EQ(preview.grab().toImage().pixelColor(preview.Area().center()), QColor(color.red, color.green, color.blue));
}

// Follows one gradient from two pegs over a third one to a fade in time, and then from the lamps
// to the matrix within the same editor.
TEST_F(Editors, AGradientIsMadeOfPegsAndFadesFromOneToTheNext) {
    Select(pars);
    NewEffect("Gradient");
    const auto &effect = Edited<CGradientEffect>();
    ChooseColor(kOrange);
    EXPECT_EQ(ColorAt(0), kOrange);
    // With the two pegs that a gradient starts with, none may be taken away; Remove becomes of use
    // with the third.
    EXPECT_FALSE(Button(Editor(), "Remove").isEnabled());
    auto &gradient = Control<CGradientCtrl>(Editor());
    QTest::mouseDClick(&gradient, Qt::LeftButton, {}, {gradient.width() / 2, gradient.height() * 2 / 3});
    ASSERT_EQ(effect.pegs.size(), 3u);
    // The new peg is the marked one, so the blue goes to the middle of the gradient, which the
    // third of the four lamps, at address 6, shows.
    ChooseColor(kBlue);
    EXPECT_TRUE(IsMostly(ColorAt(6), kBlue));
    Button(Editor(), "Remove").click();
    EXPECT_EQ(effect.pegs.size(), 2u);

    // The signal is emitted directly, as an edit by the user would do. A duration of 0 is raised
    // to 40 ms, so an effect never gets an empty loop here.
    emit Control<CDurationEdit>(Editor()).timeChanged(0);
    EXPECT_EQ(effect.length, 40);
    emit Control<CDurationEdit>(Editor()).timeChanged(2000);
    Choose(Control<QComboBox>(Editor()), "Dynamic");
    Settle();
    Play(1000);
    // Half of the 2000 ms have passed, so blue lies midway between the pegs: (10 + 255) / 2 is
    // about 132.
    EXPECT_NEAR(ColorAt(9).blue, (kOrange.blue + 255) / 2, 4);
    Control<CProSlider>(Editor()).SetValue(50, true);
    Settle();
    // At 50 percent the same moment gives half of that, about 66.
    EXPECT_NEAR(ColorAt(9).blue, (kOrange.blue + 255) / 4, 4);

    Select(cells);
    Choose(Control<QComboBox>(Editor()), "Static");
    constexpr int kDown = 7;
    Press(Control<CFullDirectionCtrl>(Editor()), kDown);
    Settle();
    // The fourth cell of the first row equals the first one, while the first cell of the next row,
    // 4 cells of 3 channels further on, differs: the gradient runs down the rows.
    EXPECT_EQ(ColorAt(kMatrixAddress), ColorAt(kMatrixAddress + 9));
    EXPECT_NE(ColorAt(kMatrixAddress), ColorAt(kMatrixAddress + 12));
}

// Each row of the table stands for a channel with a check box, and a channel takes part in the
// effect and in the finished scene only while its box is ticked.
TEST_F(Editors, ACurveDrivesTheChannelsThatAreSwitchedOn) {
    Select(heads);
    CScene &scene = NewEffectInScene("Curve");
    auto &table = Control<CCurveChannelTable>(Editor());
    const auto toggle = [&](int row) {
        table.cellWidget(row, 1)->findChild<QCheckBox *>()->click();
        // Delivers what the click has posted; only then does Settle wait for the frames that
        // result from it.
        QCoreApplication::sendPostedEvents();
        Settle();
    };
    ASSERT_EQ(table.item(1, 2)->text(), "Tilt");
    EXPECT_EQ(table.rowCount(), heads[0]->ChannelCount() - 2);
    const int tilt = kHeadAddress + heads[0]->profile->GetChannelOfType(ChannelType::Tilt, 0)->index;
    // Both heads have the same profile, so the tilt lies at the same distance from each start
    // address.
    const int otherTilt = tilt + kOtherHeadAddress - kHeadAddress;
    toggle(1);
    // The curve starts at its middle, about 127, and is near the top after 2500 ms. The first
    // channel of the head was not ticked and stays at 0.
    EXPECT_NEAR(desk.Output(0, tilt), 127, 2);
    Play(2500);
    EXPECT_GT(desk.Output(0, tilt), 250);
    EXPECT_EQ(desk.Output(0, kHeadAddress), 0);

    const std::pair<const char *, int> changes[] = {{"Intensity", 50}, {"Ampli", 100},  {"Offset", 90},
                                                    {"Phase", 20},     {"Phasing", 30}, {"Lag", 60},
                                                    {"Ratio", 12},     {"Precision", 1}};
    for (const auto &[label, value] : changes) {
        // Two channels of each head are read together, so that a setting that only moves one head
        // against the other counts as a change too. The settings add up, since none is put back.
        const QByteArray before = Output(otherTilt, 2) + Output(tilt, 2);
        Set(label, value);
        EXPECT_NE(Output(otherTilt, 2) + Output(tilt, 2), before) << label;
    }
    Choose(Control<QComboBox>(Editor()), "Saw -");
    EXPECT_EQ(Edited<CCurveEffect>().channels[1].shape, int(CurveShape::RampDown));
    toggle(1);
    // Tilt was the only channel that was ticked, so without it the output is dark.
    EXPECT_EQ(Output(0, 200), QByteArray(200, 0));

    // The scene is made from the first row alone, which is why only that channel may be active in
    // it afterwards.
    toggle(0);
    emit Control<CEffectToolBar>(*window).loopLength->timeChanged(2000);
    EXPECT_EQ(Editor().Effect().length, 2000);
    Use("Ok");
    EXPECT_EQ(scene.steps.Count(), 25);
    EXPECT_TRUE(scene.active.Test(0, kHeadAddress));
    EXPECT_FALSE(scene.active.Test(0, tilt));
}

// The same editor meets two other kinds of selection: a matrix, over which the curve gets a
// direction instead of a lag, and a lamp with two sets of colours.
TEST_F(Editors, ACurveRunsOverAMatrixAndLikeChannelsOfSeveralHeadsAreAGroup) {
    Select(cells);
    NewEffect("Curve");
    EXPECT_FALSE(TileOf("Lag").isEnabled());
    constexpr int kLeft = 1;
    Press(Control<CFullDirectionCtrl>(Editor()), kLeft);
    EXPECT_EQ(TileOf("Phasing").Value(), 20);

    using ChannelType::Blue, ChannelType::Green, ChannelType::Red;
    Select({&desk.AddFixture(desk.AddProfile({Red, Green, Blue, Red, Green, Blue}), 0, 200)});
    auto &table = Control<CCurveChannelTable>(Editor());
    // Six channels make three rows, as the two of the same colour share one; ticking green
    // therefore has to move both sets alike.
    ASSERT_EQ(table.rowCount(), 3);
    table.cellWidget(1, 1)->findChild<QCheckBox *>()->click();
    QCoreApplication::sendPostedEvents();
    Settle();
    EXPECT_EQ(ColorAt(200), ColorAt(203));
    // Only green is ticked, and a curve begins at its middle, hence 127 and nothing for red and
    // blue.
    EXPECT_TRUE(IsMostly(ColorAt(203), {0, 127, 0, 0}));
}

// Walks through the path editor in one go: choosing a shape, moving, adding and removing points,
// the starting point, playback and the offsets between heads. The steps build on each other, as
// the marked point and the shape are carried along.
TEST_F(Editors, APathIsShapedAndPreviewed) {
    Select(heads);
    NewEffect("Pan / Tilt");
    const auto &effect = Edited<CPanTiltEffect>();
    auto &grid = Control<CPanTiltGrid>(Editor());
    // Reads the point from the effect at the time of the click, so it also finds points that were
    // moved or replaced in the meantime.
    const auto clickPoint = [&](int i) {
        QTest::mouseClick(&grid, Qt::LeftButton, {}, CShapeBox::ToPixel(effect.shape.controls[i]));
    };
    // A rejected dialog must leave the shape as it was; the type, and the flag that says whether
    // the effect was modified, are checked below.
    InDialog<CNbPTPointsDlg>([this] { Use("Star"); }, [](QDialog &dialog) { dialog.reject(); });
    MoveFader("Precision", 4);
    clickPoint(2);
    Play(0);
    // Points have 16 bits for each axis, and the first channel of the head takes the upper 8:
    // 0x8040 would be sent as 0x80.
    EXPECT_EQ(desk.Output(0, kHeadAddress), effect.shape.controls[2].x() >> 8);
    // Precision is an option of the desk, so moving that fader does not count as a change of the
    // effect.
    EXPECT_EQ(std::tuple(effect.shape.type, effect.modified, desk.options.ptPrecision), std::tuple(1, false, 4));

    InDialog<CNbPTPointsDlg>([this] { Use("V8"); }, [](QDialog &dialog) { Button(dialog, "7").click(); });
    EXPECT_EQ(effect.shape.controls.size(), 6);
    MoveFader("uX", 9);
    MoveFader("Y", 30);
    // The fader with the u changes the lower 8 bits and the plain one the upper 8, both of the
    // point with index 2, which was marked by the click above.
    EXPECT_EQ(effect.shape.controls[2].x() & 255, 9);
    EXPECT_EQ(effect.shape.controls[2].y() >> 8, 30);
    // Add and Remove wait for a click on the grid: the 6 points become 7 and then 6 again.
    Use("Add");
    QTest::mouseClick(&grid, Qt::LeftButton, {}, {10, 10});
    Use("Remove");
    clickPoint(0);
    EXPECT_EQ(effect.shape.controls.size(), 6);
    Use("Select starting point");
    EXPECT_FALSE(Button(*window, "Default").isChecked());
    clickPoint(1);
    MoveFader("Steps", 3);
    emit Control<CDurationEdit>(Editor()).timeChanged(0);
    // The start is counted in steps of the path: point 1 with 3 steps to a point is position 3.
    // The duration of 0 is raised to 40 ms for each of the 6 * 3 = 18 positions.
    EXPECT_EQ(std::pair(effect.start, effect.length), std::pair(3, 18 * 40));

    Use("Switch direction");
    Use("Play");
    Settle();
    Play(40);
    // Played backwards from position 3, one step of 40 ms leads to position 2.
    EXPECT_EQ(desk.Output(0, kHeadAddress), effect.shape.path[2].x() >> 8);
    // Without phasing the heads move together; with it they must differ.
    EXPECT_EQ(Output(kHeadAddress, 4), Output(kOtherHeadAddress, 4));
    MoveFader("Phasing", 30);
    Settle();
    EXPECT_NE(Output(kHeadAddress, 4), Output(kOtherHeadAddress, 4));

    COffsetPreset::Save(0, {10, -5, 1});
    auto &fans = Control<COffsetPreset>(Editor());
    QTest::mouseClick(&fans, Qt::LeftButton, {}, fans.ButtonRect(0).center());
    EXPECT_EQ(std::tuple(effect.panOffset, effect.tiltOffset, effect.offsetReference), std::tuple(10, -5, 1));
    Select({heads[0]});
    // The second head served as reference for the offsets. With only one head selected, index 1
    // has no head any more, and the next tick sets it back to 0.
    Play(25);
    EXPECT_EQ(effect.offsetReference, 0);
}

// Channels and presets are chosen in two lists. Two presets may stand side by side if they belong
// to different channels, but a second one of the same channel replaces the first.
TEST_F(Editors, APresetTakesThePlaceOfTheOthersOfItsChannel) {
    Select(heads);
    NewEffect("Preset");
    const auto &effect = Edited<CPresetEffect>();
    // Finds the entry by its tool tip and selects it in the list directly. Nothing happens if no
    // entry has that tip.
    const auto click = [this](const char *list, const QString &tip) {
        QListWidget &items = Called<QListWidget>(Editor(), list);
        for (int i = 0; i < items.count(); ++i) {
            if (items.item(i)->toolTip() == tip) {
                items.item(i)->setSelected(true);
            }
        }
    };
    const auto presetOf = [this](int channel, int type) {
        return heads[0]->profile->GetChannelOfType(channel, 0)->FindPresetOfType(type)->name;
    };
    click("channels", "Zoom");
    click("presets", presetOf(ChannelType::Dimmer, PresetType::Dimmer));
    click("presets", presetOf(ChannelType::Shutter, PresetType::ShutterOpen));
    // Strobe lies on the shutter channel like the open shutter before it, so that one gives way
    // and the dimmer stays.
    click("presets", presetOf(ChannelType::Shutter, PresetType::Strobe));
    ASSERT_EQ(effect.channels.size(), 1u);
    EXPECT_EQ(effect.channels[0].type, ChannelType::Zoom);
    ASSERT_EQ(effect.presets.size(), 2u);
    EXPECT_EQ(std::pair(effect.presets[0].kind, effect.presets[1].kind),
              std::pair(int(PresetType::Dimmer), int(PresetType::Strobe)));

    Choose(Beside<QComboBox>(Editor(), "% Max"), "50");
    Choose(Beside<QComboBox>(Editor(), "% Min"), "80");
    Use("DMX");
    Choose(Beside<QComboBox>(Editor(), "DMX Max"), "99");
    Use("Percent");
    Use("Cursor");
    // The minimum of 80 is above the maximum of 50, so the maximum is pulled up with it. The DMX
    // limit of 99 was set in between and is kept although percent is shown again.
    EXPECT_EQ(Beside<QComboBox>(Editor(), "% Max").currentText(), "80");
    EXPECT_EQ(std::tuple(effect.percentMin, effect.dmxMax, effect.inPercent, effect.value),
              std::tuple(80, 99, true, 50));
}

TEST_F(Editors, ATextHasTwoColoursAndNoOffsetAlongItsWay) {
    Select(cells);
    NewEffect("Text");
    const auto &effect = Edited<CMatrixTextEffect>();
    QLineEdit &words = Control<QLineEdit>(Editor());
    words.selectAll();
    // A blank has no lit letters, so each cell shows the background, which is the second colour,
    // the one chosen next.
    QTest::keyClicks(&words, " ");
    auto &colors = Control<CColorChooser>(Editor());
    QTest::mouseClick(&colors, Qt::LeftButton, {}, colors.CellRect(1).center());
    ChooseColor(kOrange);
    EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress), kOrange));

    EXPECT_EQ(TileOf("Horizontal").Minimum(), -4);
    Set("Horizontal", 2);
    Set("Vertical", 3);
    constexpr int kLeft = 1;
    Press(Control<CDirectionCtrl>(Editor()), kLeft);
    // A text that runs sideways passes all horizontal places anyway, so the horizontal offset goes
    // from 2 to 0 and its tile is disabled, while the vertical 3 stays.
    EXPECT_EQ(std::tuple(effect.direction, effect.horizontalOffset, effect.verticalOffset), std::tuple(1, 0, 3));
    EXPECT_FALSE(TileOf("Horizontal").isEnabled());

    const QFont font = effect.font;
    // The button carries the name of the font family. The choice is applied while the dialog is
    // still open, and rejecting it must bring the former font back.
    InDialog<QFontDialog>([&] { Use(font.family()); },
                          [&](QFontDialog &dialog) {
                              dialog.setCurrentFont(QFont(font.family(), 20));
                              EXPECT_EQ(effect.font.pointSize(), 20);
                              dialog.reject();
                          });
    EXPECT_EQ(effect.font, font);
}

TEST_F(Editors, OneAnimationOfAllLibrariesIsChosen) {
    const QTemporaryDir program;
    // Declared after the temporary folder and therefore destroyed before it, so the program has
    // left the folder by the time it is removed.
    const auto goBack = qScopeGuard([former = QDir::currentPath()] { QDir::setCurrent(former); });
    // The libraries are looked up relative to the current folder, so both are laid out there
    // before the editor is opened.
    QDir::setCurrent(program.path());
    for (const QString folder : {"System/Effects/Particles", "System/Effects/Neon"}) {
        QDir().mkpath(folder);
        QFile::copy(Halves("halves.gif", {"-frames:v", "2"}), folder + "/Halves.gif");
    }
    Select(cells);
    NewEffect("Animated");
    CFileThumb &first = Control<CFileThumb>(Editor());
    QTest::mouseClick(&first, Qt::LeftButton);
    Control<QTabWidget>(Editor()).setCurrentIndex(3);
    // Asks for the thumb again, since after the change of tab it is another one than the first,
    // which must lose its mark.
    QTest::mouseClick(&Control<CFileThumb>(Editor()), Qt::LeftButton);
    Set("Speed", 1);
    EXPECT_FALSE(first.IsSelected());
    EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress), kRed));
    // At 5 frames a second the two frames last 400 ms; Speed 1 stretches them to twice that.
    EXPECT_EQ(Editor().Effect().length, 2 * 400);
}

// Runs through the same steps for a still picture and an animation, as both are shown by the same
// editor.
TEST_F(Editors, APictureShowsTheMarkedPartOnTheSelectedCells) {
    Select(cells);
    NewEffect("Media");
    for (const QString &file : {Halves("halves.png", {"-frames:v", "1"}), Halves("halves.gif", {"-frames:v", "2"})}) {
        OpenFile(file);
        EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress), kRed));
        EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress + 9), kBlue));
        Use("Select");
        auto &viewer = Control<CSelectAreaCtrl>(Editor());
        const QPoint middle = viewer.rect().center();
        // Begins 10 pixels to the right of the middle, so that the marked part holds nothing of
        // the red half. The first cell of the last row, at 36, can then only be blue.
        Drag(&viewer, {middle.x() + 10, 5}, middle + QPoint(60, 0));
        Settle();
        EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress + 36), kBlue));
    }
    Use("Select");
    Set("Intensity", 25);
    Set("Saturation", 100);
    EXPECT_NEAR(ColorAt(kMatrixAddress).red, 127, 4);

    Select(cells.mid(0, 2));
    Button(*window, "Apply selected").click();
    Settle();
    // The whole picture now lies on two cells, so the second one has the blue half. The fourth
    // cell is no longer selected and must be dark.
    EXPECT_NEAR(ColorAt(kMatrixAddress + 3).blue, 127, 4);
    EXPECT_EQ(ColorAt(kMatrixAddress + 9), Rgbw());
}

// A video can only become steps of a plain scene. For an effect scene the file is refused with a
// message, and the effect keeps its empty file name.
TEST_F(Editors, AVideoIsRecordedOnlyForAPlainSceneAndUpToTheLimit) {
    const QString file = Halves("halves.mp4", {"-pix_fmt", "yuv420p"});
    Select(cells);
    NewEffect("Media");
    Answer(QMessageBox::Ok, [&] { OpenFile(file); });
    EXPECT_EQ(Edited<CMatrixMediaEffect>().file, "");
    Use("Cancel");

    CScene &scene = NewEffectInScene("Media");
    OpenFile(file);
    InDialog<QDialog>([this] { Use("Options"); }, [](QDialog &dialog) { dialog.reject(); });
    desk.options.videoRecording = {200, true, false, 60, true, 3};
    auto &video = Control<CVideoPane>(Editor());
    // Recording takes what the player shows, so the video has to be running before Record is
    // pressed.
    ASSERT_TRUE(QTest::qWaitFor([&] { return video.Player().Video().IsPlaying(); }, 30000));
    Use("Record");
    // Three pictures at 200 ms each take 600 ms, which is 24 ticks of 25 ms. Record must still be
    // on before each of these ticks and off after the last, so it stops exactly at the limit.
    for (int tick = 0; tick < 3 * 8; ++tick) {
        ASSERT_TRUE(Button(*window, "Record").isChecked()) << tick;
        Play(25);
    }
    EXPECT_FALSE(Button(*window, "Record").isChecked());
    EXPECT_EQ(TileOf("Speed").Value(), 10);
    Settle();
    EXPECT_TRUE(IsMostly(ColorAt(kMatrixAddress), kRed));
    Use("Ok");
    EXPECT_EQ(scene.steps.Count(), 3);
}

// The pictures come from a running player and not from computed frames, hence the waits with
// Becomes.
TEST_F(Editors, AVideoPlaysOnTheMatrixAndKnowsItsLength) {
    Select(cells);
    CScene &scene = NewEffectInScene("Video");
    OpenFile(Halves("halves.mp4", {"-pix_fmt", "yuv420p"}));
    ASSERT_TRUE(Becomes(kMatrixAddress + 9, kBlue));
    auto &video = Control<CVideoPane>(Editor());
    Use("Play");
    EXPECT_FALSE(video.IsRunning());
    // Moves to the middle of the 60 seconds. As the video is paused, a tick of 0 ms has to report
    // just this position.
    emit Control<QSlider>(video).sliderMoved(30000);
    EXPECT_EQ(Editor().Tick(0), 30000);
    Set("Intensity", 50);
    // The new intensity also has to reach the picture of the paused video: half of 255 is 127.
    EXPECT_TRUE(Becomes(kMatrixAddress, {127, 0, 0, 0}));
    EXPECT_FALSE(Button(*window, "Open").isEnabled());
    Use("Stop");
    Use("Loops");
    Use("Ok");
    ASSERT_TRUE(scene.Video());
    // The length is that of the file, 60 seconds, although playback was moved and stopped before
    // Ok.
    EXPECT_EQ(std::pair(scene.Video()->videoLength, scene.Video()->loops), std::pair(60000, false));
}
