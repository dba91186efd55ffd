/*
 * Checks the editing of fixture profiles on two levels. The first tests drive CPresetsEditor
 * directly: they build a channel from plain pairs of levels, make one change and compare the pairs
 * that come back. The DeskProfiles tests work on the real dialog: they press buttons by their
 * text, type into fields, drop data on cards and then look at the resulting CProfile. Boxes and
 * file choices are answered from a queue, so an answer has to be queued before the press that
 * needs it, and an answer left over fails the test at its end.
 */
#include "tarvik/windows/profiles/profile_tab.h"

#include <QMenu>
#include <QPushButton>
#include <QRadioButton>
#include <QSpinBox>
#include <QTabWidget>

#include "common/widgets/times/clock_edit.h"
#include "common/windows/profiles/beams_view.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/widgets/colors/color_viewer.h"
#include "tarvik/windows/patch/add_fixtures_dlg.h"
#include "tarvik/windows/patch/patch_tab.h"
#include "tarvik/windows/presets/lists/half_color_ctrls.h"
#include "tarvik/windows/profiles/assign_beam_dlg.h"
#include "tarvik/windows/profiles/look/symbol_tabs.h"
#include "tarvik/windows/profiles/presets/preset_library.h"
#include "tarvik/windows/profiles/presets/profile_presets_wnd.h"
#include "tests/common/support/profile_editor_user.h"
#include "tests/tarvik/windows/fixtures/fixtures_fixture.h"

namespace {

// --- The ranges of presets

using Ranges = std::vector<std::pair<int, int>>;

// The pairs are added in the order given and may be unsorted: {20, 30} before {0, 10} is one of
// the cases, and its result is expected in ascending order.
CProfileChannel ChannelWith(const Ranges &ranges) {
    CProfileChannel channel;
    for (const auto &[start, end] : ranges) {
        channel.AddDimmerPreset(start, end, false);
    }
    return channel;
}

// Besides collecting the ranges it checks each preset's default level, so every comparison of
// ranges also proves that no default was left outside its preset when the ends moved.
Ranges RangesOf(const CProfileChannel &channel) {
    Ranges ranges;
    for (const auto &preset : channel.presets) {
        ranges.emplace_back(preset->dmxStart, preset->dmxEnd);
        EXPECT_TRUE(preset->dmxStart <= preset->dmxDefault && preset->dmxDefault <= preset->dmxEnd);
    }
    return ranges;
}

// Each case inserts one preset at a position and lists the ranges afterwards. A gap is filled as
// it is: between 0-10 and 20-30 the new one gets 11-19. Without a gap a neighbour is split: 0-255
// keeps its level 127 both times, so the new one gets 128-255 behind it or 0-126 before it. The
// preset that follows gives way first (21-22 is split, not 0-20), and one with a single level
// can't, so 10-20 is split before 21-21. In the last three cases no neighbour has a level to
// spare.
TEST(PresetRanges, ANewPresetTakesItsLevelsFromItsNeighbours) {
    const struct {
        Ranges before;
        int position;
        Ranges after;
    } cases[] = {
        {{}, 0, {{0, 255}}},
        {{{0, 255}}, 1, {{0, 127}, {128, 255}}},
        {{{0, 255}}, 0, {{0, 126}, {127, 255}}},
        {{{20, 30}, {0, 10}}, 1, {{0, 10}, {11, 19}, {20, 30}}},
        {{{10, 20}, {21, 21}}, 1, {{10, 15}, {16, 20}, {21, 21}}},
        {{{0, 20}, {21, 22}}, 1, {{0, 20}, {21, 21}, {22, 22}}},
        {{{0, 1}}, 0, {{0, 0}, {1, 1}}},
        {{{0, 0}}, 0, {{0, 0}}},
        {{{255, 255}}, 1, {{255, 255}}},
        {{{4, 4}, {5, 5}}, 1, {{4, 4}, {5, 5}}},
    };
    const CProfile profile;
    for (const auto &one : cases) {
        CPresetsEditor presets(profile, ChannelWith(one.before));
        // An insertion without room has to return false and leave the ranges as they were, so the
        // expected result is read off the number of ranges.
        EXPECT_EQ(presets.InsertCopy(one.position, {}), one.after.size() > one.before.size());
        EXPECT_EQ(RangesOf(presets.Channel()), one.after);
    }

    // The same editor is used for the rest, so the steps build on each other. A refused move
    // changes nothing, then the end at 20 pushes the second preset to 21-255. The one inserted
    // behind that gets 235-255, which is 21 levels like 0-20 and not half of its neighbour.
    CPresetsEditor presets(profile, ChannelWith({{0, 0}, {1, 255}}));
    EXPECT_FALSE(presets.Move(1, 0));
    EXPECT_EQ(RangesOf(presets.Channel()), (Ranges{{0, 0}, {1, 255}}));
    presets.SetEnd(0, 20);
    presets.InsertCopy(2, {});
    EXPECT_EQ(RangesOf(presets.Channel()), (Ranges{{0, 20}, {21, 234}, {235, 255}}));
}

// A typed level wins over the neighbours, but each of them keeps at least one level. With the end
// of the first at 120 the second shrinks to 121 and the third starts at 122. An end of 300 is cut
// to 253, because two presets still need 254 and 255; a start of 0 for the third becomes 2 for the
// same reason. A start beyond the preset's own end stops at that end, 100.
TEST(PresetRanges, ATypedLevelPushesTheNeighbours) {
    using E = CPresetsEditor;
    const struct {
        // A pointer to the setter lets the three setters share one table. The default level of 10
        // lies outside 51-100 and mustn't move the range; RangesOf sees whether the default was
        // brought back into it.
        void (E::*set)(int, int);
        int index, level;
        Ranges after;
    } cases[] = {
        {&E::SetEnd, 0, 120, {{0, 120}, {121, 121}, {122, 150}}},
        {&E::SetEnd, 0, 100, {{0, 100}, {101, 101}, {102, 150}}},
        {&E::SetEnd, 0, 51, {{0, 51}, {51, 100}, {101, 150}}},
        {&E::SetEnd, 0, 300, {{0, 253}, {254, 254}, {255, 255}}},
        {&E::SetStart, 2, 30, {{0, 28}, {29, 29}, {30, 150}}},
        {&E::SetStart, 2, 0, {{0, 0}, {1, 1}, {2, 150}}},
        {&E::SetStart, 1, 300, {{0, 50}, {100, 100}, {101, 150}}},
        {&E::SetDefaultLevel, 1, 10, {{0, 50}, {51, 100}, {101, 150}}},
    };
    const CProfile profile;
    for (const auto &one : cases) {
        // A fresh editor for each case, so that no case starts from ranges which the one before
        // has pushed.
        CPresetsEditor presets(profile, ChannelWith({{0, 50}, {51, 100}, {101, 150}}));
        (presets.*one.set)(one.index, one.level);
        EXPECT_EQ(RangesOf(presets.Channel()), one.after);
    }
}

// The presets are added to channel 2, a gobo rotation, behind a prism (0) and a gobo wheel (1).
// What is looked for is the channel that the preset turns or moves: the wheel for gobo presets and
// the speed, but the prism for a prism index, and none (-1) for an iris.
TEST(PresetTargets, APresetTakesOverWhatSuitsItFromItsChannel) {
    CProfile profile;
    CModeEditor mode(*profile.Mode(), kDeskProfiles);
    for (const int type : {ChannelType::Prism, ChannelType::GoboWheel, ChannelType::GoboRotation}) {
        mode.Add(profile.GetChannelCount(), type);
    }
    // Only the preset of the channel's own type is expected to take this 30 over. The others keep
    // the maximum of their type, such as 720 for an index.
    profile.GetChannel(2)->paramMax = 30;
    const struct {
        int type, target, maximum;
    } cases[] = {{PresetType::GoboRotation, 1, 30},
                 {PresetType::GoboIndex, 1, 720},
                 {PresetType::PrismIndex, 0, 720},
                 {PresetType::Speed, 1, 10000},
                 {PresetType::Iris, -1, 100}};
    for (const auto &one : cases) {
        CPresetsEditor presets(profile, *profile.GetChannel(2));
        // The next line reads the preset at 0, so there is no point in going on without it.
        ASSERT_TRUE(presets.Add(0, {{}, one.type, {}, {}}));
        EXPECT_EQ(std::pair(presets.At(0).targetIndex, presets.At(0).paramMax), std::pair(one.target, one.maximum));
    }
}

// --- The editor

class DeskProfiles : public FixturesWindow {
protected:
    // Opens the dialog for adding fixtures and turns to its second tab, where profiles are edited.
    // The wait is needed because the tests click at positions, which are settled only when the
    // window is shown.
    void SetUp() override {
        Open();
        Do(Text::Add);
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&Dialog()));
        ShowTab(1);
    }
    // An answer still in the queue means that a question the test counted on was never asked.
    void TearDown() override { EXPECT_TRUE(boxes.IsDone()); }

    CAddFixturesDlg &Dialog() { return Find<CAddFixturesDlg>(); }
    CProfileTab &Tab() { return Find<CProfileTab>(); }
    CProfileChannelsWnd &Strip() { return Find<CProfileChannelsWnd>(); }
    // Goes through the tab at each call, so a test sees the profile that is being edited at that
    // moment, also after another one was opened.
    const CProfile &Profile() { return Tab().Profile(); }
    void ShowTab(int tab) { Dialog().findChild<QTabWidget *>()->setCurrentIndex(tab); }
    void Show3D() { Control<QTabWidget>(Tab()).setCurrentIndex(1); }
    void OpenFile(const QString &path) {
        boxes.Choose(path);
        Trigger(Tab(), "Open");
    }
    void SaveAs(const QString &name) {
        // Without this a second save under the same name would bring up the question whether to
        // overwrite, for which no answer is queued.
        QFile::remove(folder.Path(name));
        boxes.Choose(folder.Path(name));
        Trigger(Tab(), "Save");
    }
    /// A new card ignores its buttons for a moment.
    void Answer(int card, const QString &button, const CBoxAnswers::Answer &answer) {
        // The answer is queued once, and the button is pressed again at each poll until the box
        // has come and used it up. The 20 seconds are only a limit, as the wait ends with the
        // answer.
        boxes.Then(answer);
        ASSERT_TRUE(QTest::qWaitFor(
            [&] {
                // Once the answer is used, another press would open the box again with nothing
                // queued for it.
                if (!boxes.IsDone()) {
                    Trigger(CardOf(Strip(), card), button);
                }
                return boxes.IsDone();
            },
            20000));
    }
    bool AsksToSave() {
        // Said hands over the texts gathered so far and forgets them. Calling it first makes sure
        // that the texts read below come from MaybeSave alone.
        boxes.Said();
        Tab().MaybeSave();
        return !boxes.Said().isEmpty();
    }

    CProfilesFolder folder;
};

// Opening and saving has to give the same bytes. The odd profile is the hard case: a save that
// read its values back from the controls would round or limit them, for example the beam at 0.33.
TEST_F(DeskProfiles, EveryShippedProfileIsSavedAsItWasOpened) {
    CProfile odd;  // with values that no control can show
    odd.Load(ProgramFile("Profiles/Scanner.op1"), kDeskProfiles);
    odd.timePan = 75000;
    odd.beamOpening = 90;
    odd.beamClr = QColor(1, 2, 3);
    odd.beams = {{0.33, 0}, {5, 1.07}};
    ASSERT_TRUE(odd.Save(folder.Path("Odd.op1"), kDeskProfiles));

    // The odd profile is compared with the file that Save wrote for it above, so both sides come
    // from the same writer.
    for (const QString &path : ShippedProfiles() + QStringList{folder.Path("Odd.op1")}) {
        OpenFile(path);
        SaveAs("Copy.op1");
        // Compared within EXPECT_TRUE so that a failure prints the path and not two whole files.
        EXPECT_TRUE(ContentOf(folder.Path("Copy.op1")) == ContentOf(path)) << path.toStdString();
    }
}

TEST_F(DeskProfiles, EveryReadyMadePresetHasItsPicture) {
    for (const PresetLibrary library : {PresetLibrary::Laser, PresetLibrary::Other}) {
        for (const PresetPage &page : GetPresetPages(library)) {
            CPresetsList list(48);
            page.fill(list);
            for (int row = 0; row < list.count(); ++row) {
                // The preset can only be asked for through the selection, so each row is made the
                // current one in turn.
                list.setCurrentRow(row);
                const QString path = list.GetSelectedPreset()->path;
                EXPECT_TRUE(QFileInfo::exists(ProgramFile(path))) << path.toStdString();
            }
        }
    }
}

// The same profile is patched five times, once before each of four edits and once at the end. Each
// fixture must still have the channels of the moment when it was patched, so patching has to take
// a copy that later edits don't reach.
TEST_F(DeskProfiles, PatchedFixturesKeepTheirProfileWhileItsCopyIsEdited) {
    QTest::keyClicks(&Beside<QLineEdit>(Tab(), "Name"), "Spot");
    AddChannels(Tab(), {"Gobo wheel", "Gobo Rot"});
    Select(Strip(), 1);
    Trigger(Tab(), "Copy");
    const std::function<void()> edits[] = {
        [&] { Trigger(Tab(), "Paste"); },
        [&] { Trigger(CardOf(Strip(), 0), "16 Bits"); },
        [&] {
            // Two answers are queued for one press: the file, then the list of its channels.
            boxes.Choose(ProgramFile("Profiles/Dimmer.op1")).Then([](QDialog &channels) {
                // Return in the list has to accept the box by itself, which the result shows. The
                // accept that follows closes the box in any case, so a failure can't leave the
                // test waiting in it.
                QTest::keyClick(channels.findChild<QAbstractItemView *>(), Qt::Key_Return);
                EXPECT_EQ(channels.result(), QDialog::Accepted);
                channels.accept();
            });
            Trigger(Tab(), "Import");
        },
        [&] {
            QMimeData data;
            data.setData("vn-channel", CChannelsList::ToDragData(ChannelType::Zoom));
            // With Control held the drop replaces the channel of that card. Card 4 holds what was
            // imported from the dimmer's file, which is why the text below ends with Zoom and has
            // no Dimmer.
            DropOn(Strip(), 4, data, Qt::ControlModifier);
            data.setData("vn-channel", CChannelsList::ToDragData(ChannelType::Dimmer));
            DropOn(Strip(), 5, data, Qt::ControlModifier);  // no channel is there
        },
    };
    QStringList patched;
    for (const auto &edit : edits) {
        // Described before the patch and before the edit, so this is the state that the fixture
        // has to keep.
        patched += Describe(Profile());
        ShowTab(0);
        Trigger(Dialog(), "Patch");
        ShowTab(1);
        edit();
    }
    // Paste doubled the rotation, 16 Bits put a fine channel behind the wheel, and the drop made
    // the last one a zoom. Both rotations still point to the wheel, written as >1 because the text
    // counts channels from 1.
    EXPECT_EQ(Describe(Profile()), "Gobo wheel+, u Gobo wheel-, Gobo Rot>1, Gobo Rot>1, Zoom");
    ShowTab(0);
    Trigger(Dialog(), "Patch");
    patched += Describe(Profile());
    // Zoom and the rest were never saved, so closing the dialog asks about them.
    boxes.Press(QMessageBox::Discard);
    Dialog().accept();

    QStringList found;
    for (const CFixture *fixture : desk.show.selection.Fixtures()) {
        found += Describe(*fixture->profile);
    }
    EXPECT_EQ(found, patched);
    EXPECT_EQ(content.selectionInfo.profiles.size(), 5);  // although all bear one name
}

// A copied channel refers to its target. When Shutter goes, Prism moves from the second place to
// the first and the pasted copy has to point there. When Prism goes too, the clipboard still holds
// the rotation but no target, so the last paste gives a plain Prism Rot.
TEST_F(DeskProfiles, TheClipboardFollowsItsTargetAndOutlivesIt) {
    AddChannels(Tab(), {"Shutter", "Prism", "Prism Rot"});
    Select(Strip(), 2);
    Trigger(Tab(), "Copy");
    Select(Strip(), 0);
    Trigger(Tab(), "Remove");
    Trigger(Tab(), "Paste");
    EXPECT_EQ(Describe(Profile()), "Prism, Prism Rot>1, Prism Rot>1");
    Select(Strip(), 0);
    Trigger(Tab(), "Remove");
    AddChannels(Tab(), {"Undef"});
    Trigger(Tab(), "Paste");

    Select(Strip(), 0);
    // An RGB is more than one channel and can't take the place of a single one, so the first card
    // is expected to stay Prism Rot. The Iris fits and replaces the second.
    ChooseType(Tab(), "RGB");
    Trigger(Tab(), "Update");
    Select(Strip(), 1);
    ChooseType(Tab(), "Iris");
    Trigger(Tab(), "Update");
    QTest::mouseClick(Strip().viewport(), Qt::RightButton, {}, Strip().CardRect(2).center());
    // The click has built the menu for card 2. It is closed and its action is triggered directly,
    // so the test doesn't depend on where the menu popped up.
    Tab().findChild<QMenu *>(QString())->close();
    for (QAction *action : Tab().findChildren<QAction *>()) {
        if (action->text() == "Reset") {
            action->trigger();
        }
    }
    EXPECT_EQ(Describe(Profile()), "Prism Rot, Iris, Reset, Prism Rot");
}

TEST_F(DeskProfiles, AChannelWithRangesOnlyGoesAfterAQuestion) {
    AddChannels(Tab(), {"Shutter", "Shutter"});
    // The ranges are written straight into the edited profile, which spares the test the presets
    // window.
    CProfileChannel &shutter = *Strip().host.ForChange().GetChannel(0);
    shutter.AddDimmerPreset(0, 99, false)->name = "Open";
    shutter.AddDimmerPreset(100, 255, false)->name = "Strobe";
    // No comes first: it has to leave both channels, so that Yes can then remove one of them.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        boxes.Press(answer);
        // A card that has just come takes no presses.
        EXPECT_TRUE(QTest::qWaitFor([this] {
            Trigger(CardOf(Strip(), 0), "Remove");
            return boxes.IsDone();
        }));
        // The question names the ranges that would be lost, the last of them at the end.
        EXPECT_TRUE(boxes.Said().value(0).endsWith("'Strobe'"));
        EXPECT_EQ(Profile().GetChannelCount(), answer == QMessageBox::Yes ? 1 : 2);
    }
    // The channel that is left has no ranges and goes without a question, so here the wait is for
    // the count and not for an answer.
    EXPECT_TRUE(QTest::qWaitFor([this] {
        Trigger(CardOf(Strip(), 0), "Remove");
        return Profile().GetChannelCount() == 0;
    }));
    EXPECT_EQ(boxes.Said(), QStringList()) << "an empty one is quickly made again";
}

// Each Add makes 64 times four channels, 256 in all. Two of them fill the 512, and the third is
// refused with a single message. The 64 repeats bring 64 more pairs of beams at most, which gives
// the 128.
TEST_F(DeskProfiles, TheLastOfAFullUniverseIsEditedLikeTheFirst) {
    ChooseType(Tab(), "RGBW");
    Part<CChannelsList>(Tab()).parent()->findChild<QSpinBox *>()->setValue(64);
    for (int i = 0; i < 3; ++i) {
        Trigger(Tab(), "Add");
    }
    EXPECT_EQ(boxes.Said(), QStringList{"A profile cannot have more than 512 channels."});
    EXPECT_EQ(std::pair(Profile().GetChannelCount(), Profile().GetBeamCount()), std::pair(512, 128));
    // With 512 channels only the cards in view may exist as widgets; one for each would make the
    // strip slow.
    EXPECT_LT(Strip().viewport()->children().size(), 20);

    // The cursor stands at the start of the name, so the text lands before it. Return then hands
    // the name to the profile.
    QTest::keyClicks(&Control<QLineEdit>(CardOf(Strip(), 511)), "My ");
    QTest::keyClick(&Control<QLineEdit>(CardOf(Strip(), 511)), Qt::Key_Return);
    EXPECT_EQ(Profile().GetChannel(511)->name, "My White / Amber");
    EXPECT_TRUE(boxes.Said().isEmpty());
    EXPECT_TRUE(QTest::qWaitFor(
        [&] {
            // The card may ignore the first presses. The count is looked at before each press so
            // that exactly one channel goes.
            if (Profile().GetChannelCount() == 512) {
                CardOf(Strip(), 511).findChild<QPushButton *>()->click();
            }
            return Profile().GetChannelCount() == 511;
        },
        20000));
}

// Closing asks whether to save, and the dialog may only go if the saving worked. It is tried with
// a cancelled file choice on accept and with a failing write on reject.
TEST_F(DeskProfiles, ASaveThatDidNotHappenKeepsTheDialogOpen) {
    AddChannels(Tab(), {"Dimmer"});
    boxes.Press(QMessageBox::Save).Cancel();
    Dialog().accept();
    // A folder takes the name that the file would get once its ending is added. So the overwriting
    // is asked about and agreed to, and then the writing fails with a message to be confirmed.
    ASSERT_TRUE(QDir().mkpath("Taken.op1"));
    boxes.Press(QMessageBox::Save).Choose(folder.Path("Taken")).Press(QMessageBox::Yes).Press(QMessageBox::Ok);
    Dialog().reject();
    EXPECT_EQ(boxes.Said().last(), "Cannot save...");
    boxes.Press(QMessageBox::Discard);
    // A picture is no profile. Although the changes were given up for it, the failed load must
    // leave the profile as it was.
    OpenFile(ProgramFile("System/Presets/Undef.png"));
    EXPECT_TRUE(Dialog().isVisible());
    EXPECT_EQ(Describe(Profile()), "Dimmer");

    boxes.Press(QMessageBox::Discard);
    Trigger(Tab(), "New");
    EXPECT_EQ(Profile().GetChannelCount(), 0);
    // A new, empty profile holds nothing to lose.
    EXPECT_FALSE(AsksToSave());
}

TEST_F(DeskProfiles, AnUnsavedProfileStaysUntilTheUserLetsItGoForAPatchedOne) {
    QTest::keyClicks(&Beside<QLineEdit>(Tab(), "Name"), "Mine");
    AddChannels(Tab(), {"Dimmer"});
    ShowTab(0);
    Trigger(Dialog(), "Patch");
    ShowTab(1);
    AddChannels(Tab(), {"Zoom"});
    // Cancel keeps the edited profile with its Zoom, Discard replaces it by the patched one, which
    // has only the Dimmer. Patching alone is no saving, so the question comes.
    for (const auto &[answer, kept] :
         {std::pair(QMessageBox::Cancel, "Dimmer, Zoom"), {QMessageBox::Discard, "Dimmer"}}) {
        boxes.Press(answer);
        // Sent as the patch tab would send it when the user wants to edit the profile of an entry.
        emit Dialog().patchTab->editorWanted(*Dialog().patch.entries.At(0)->profile);
        EXPECT_EQ(Describe(Profile()), kept);
    }
}

TEST_F(DeskProfiles, EachControlWritesItsValueAndCountsAsAChange) {
    // Pan / Tilt makes two channels, so Speed has the index 2, Color Dimmer 3 and Gobo Index 4.
    AddChannels(Tab(), {"Pan / Tilt", "Speed", "Color Dimmer", "Gobo Index"});
    const auto clickRow = [](QListWidget &list, int row) {
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.visualItemRect(list.item(row)).center());
    };
    const auto channel = [this](int index) -> const CProfileChannel & { return *Profile().GetChannel(index); };
    // Each entry works one or more controls and tells whether the profile took the values. They
    // run in this order and build on each other: the third beam, for instance, has to exist before
    // it can be dragged.
    const std::function<bool()> changes[] = {
        [&] {
            Choose(Beside<QComboBox>(Tab(), "Beam number"), "3");
            return Profile().beams.size() == 3;
        },
        [&] {
            clickRow(Control<QListWidget>(Control<QTabWidget>(Tab())), 3);
            return Profile().shapeType == 3;
        },
        [&] {
            Drag(&Find<CBeamsView>(), {60, 20}, {60, 60});
            return Profile().beams[2] == QPointF(2, 2);
        },
        [&] {
            boxes.Then([](QDialog &box) {
                CAssignBeamWnd &grid = Part<CAssignBeamWnd>(box);
                for (const int column : {1, 0, 3, 2, 3}) {
                    QTest::mouseClick(&grid, Qt::LeftButton, {}, grid.CellRect(3, column).center());
                }
                box.accept();
            });
            Trigger(Tab(), "Assign");
            return channel(3).beams == std::vector{1};
        },
        [&] {
            Answer(3, "Edit", [](QDialog &box) {
                Control<CColorPicker>(box).SetColor({9, 8, 7}, false);
                box.accept();
            });
            return channel(3).colorMax == QColor(9, 8, 7);
        },
        [&] {
            Answer(2, "Target", [](QDialog &box) {
                Control<CTimeEdit>(box).SetMSecs(1500);
                box.accept();
            });
            // Only the minimum was typed. The maximum and the target have to survive the same box
            // unchanged.
            return channel(2).paramMin == 1500 && channel(2).paramMax == 10000 && channel(2).target == &channel(0);
        },
        [&] {
            Answer(4, "Target", [](QDialog &box) {
                Choose(Beside<QComboBox>(box, "Target"), "Pan / Tilt");
                Choose(Beside<QComboBox>(box, "Angle Max"), "120 d");
                box.accept();
            });
            return channel(4).paramMax == 120 && channel(4).target == &channel(0);
        },
        [&] {
            Show3D();
            Find<CSymbolTabs>().setCurrentIndex(FixtureType::MovingHead);
            clickRow(Control<QListWidget>(Find<CSymbolTabs>()), 7);
            return Profile().object3D == "System/3D/MH/MH7.png" && Profile().symbolIndex == 31;
        },
        [&] {
            Choose(Beside<QComboBox>(Tab(), "Beam Number", 1), "4");
            Trigger(Tab(), "Medium");
            Beside<QRadioButton>(Tab(), "Rotation", 1).click();
            Beside<QSlider>(Tab(), "Intensity").setValue(9);
            Beside<QSpinBox>(Tab(), "Ampli Tilt (deg.)").setValue(300);
            Beside<CTimeEdit>(Tab(), "Speed Pan").SetMSecs(2100);
            const CProfile &p = Profile();
            return std::tuple(p.beamNumberY, p.dim, p.panTiltRot, p.intensity, p.ampliTilt, p.timePan) ==
                   std::tuple(4, 1, true, 9, 300, 2100);
        },
        [&] {
            Find<CSymbolTabs>().setCurrentIndex(FixtureType::Laser);
            QTest::mouseClick(&Control<CColorViewer>(Tab()), Qt::LeftButton);
            // The tilt was set to 300 by the entry before and is expected to be 90 once the
            // fixture is a laser.
            return Profile().beamClr == Qt::cyan && Profile().ampliTilt == 90;
        },
    };
    // Saving first makes the profile count as unchanged. So a question after the change can only
    // come from that change, and a control that writes its value without marking the profile is
    // found.
    for (const auto &change : changes) {
        SCOPED_TRACE(&change - changes);
        SaveAs("Head.op1");
        EXPECT_FALSE(AsksToSave());
        EXPECT_TRUE(change());
        EXPECT_TRUE(AsksToSave());
    }
}

// The same edits are made twice. Rejected, they must leave the channel without presets; accepted,
// they must all arrive.
TEST_F(DeskProfiles, PresetsComeFromTheLibrariesAndOnlyWhenConfirmed) {
    AddChannels(Tab(), {"Gobo wheel", "Color wheel"});
    const auto edit = [](QDialog &box) {
        CColorPicker &picker = Control<CColorPicker>(box);
        EXPECT_EQ(picker.parentWidget()->childAt(picker.geometry().bottomLeft()), &picker);  // nothing covers it
        CProfilePresetsWnd &list = Control<CProfilePresetsWnd>(box);
        const auto drop = [&list](int card, const PresetEntry &entry) { DropOn(list, card, *entry.ToDragData()); };
        // The list grows to Red, Half, Color, as a drop on a card goes behind it. Red and Color
        // are copied and pasted, first reversed and then in order, which adds Color, Red, Red,
        // Color. Remove takes the last of these and Add puts the rotation in its place.
        drop(0, {{}, PresetType::Color, "Red", {}, 0, {0xFFFF0000}});
        picker.SetColor({0, 0, 255}, false);
        Trigger(box, "Add");
        drop(0, {{}, PresetType::HalfColor, "Half", {}, CHalfColorAutoCtrl::kVariant});
        Select(list, 2);
        Select(list, 0, Qt::ControlModifier);
        Trigger(box, "Copy");
        Trigger(box, "Reverse Paste");
        Trigger(box, "Paste");

        Control<QTabWidget>(box).setCurrentIndex(3);
        Control<QTabWidget>(*Control<QTabWidget>(box).currentWidget()).setCurrentIndex(kRotationPage);
        Part<CPresetsList>(box).setCurrentRow(11);  // turns the gobo
        Trigger(box, "Remove");
        Trigger(box, "Add");
        Part<CPresetsList>(box).setCurrentRow(0);  // opens the shutter
        Select(list, 5);
        // Update gives card 5 the type of the shutter preset but leaves it its name, so it is
        // still called Red below.
        Trigger(box, "Update");
        // Two cards are made the default one after the other, and only the second may remain so.
        Trigger(CardOf(list, 0), "Default preset");
        Trigger(CardOf(list, 1), "Default preset");
        Trigger(box, "3D");
        Choose(Control<QComboBox>(CardOf(list, 6)), "4.5 Hz");

        // Focus works only in an active window, and the text below has to be typed into a focused
        // field.
        box.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&box));
        // Of the fields on the card, the one that shows 127 is the end of its range. The 15 is
        // typed without Return and without leaving the field, so accepting the box has to fetch
        // it.
        QLineEdit &end = Visible<QLineEdit>(CardOf(list, 0), [](const QLineEdit &one) { return one.text() == "127"; });
        end.setFocus();
        end.selectAll();
        QTest::keyClicks(&end, "15");
    };
    Answer(1, "Edit", [&](QDialog &box) {
        edit(box);
        box.reject();
    });
    EXPECT_TRUE(Profile().GetChannel(1)->presets.IsEmpty());
    Answer(1, "Edit", [&](QDialog &box) {
        edit(box);
        box.accept();
    });

    const CProfileChannel &wheel = *Profile().GetChannel(1);
    QStringList names;
    for (const auto &preset : wheel.presets) {
        names += preset->name;
    }
    ASSERT_EQ(names.join(','), "Red,Half,Color,Color,Red,Red,Clockwise Gobo Rotation");
    EXPECT_EQ(wheel.presets.At(0)->dmxEnd, 15);
    EXPECT_EQ(wheel.FindDefaultPreset(), wheel.presets.At(1));
    // The half color was dropped between red and blue and took both from its neighbours.
    EXPECT_EQ(std::pair(wheel.presets.At(1)->colors[0], wheel.presets.At(1)->colors[1]),
              std::pair(QColor(Qt::red), QColor(Qt::blue)));
    EXPECT_EQ(wheel.presets.At(5)->type, PresetType::ShutterOpen);
    // The rotation found the gobo wheel as its target by itself. The 4.5 Hz chosen on its card are
    // kept in tenths, as 45.
    EXPECT_EQ(std::pair(wheel.presets.At(6)->target, wheel.presets.At(6)->paramMax),
              std::pair(Profile().GetChannel(0), 45));
}

}  // namespace
