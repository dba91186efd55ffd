/*
 * Drives the time line window with real mouse and key events and checks what it did by comparing
 * each line's blocks, written as text such as "Red 4000-10000". A test first fills the show's
 * record with blocks, markers and media, then calls Open, and from there acts through the window
 * and its editor. The helpers of the fixture turn a time and a line number into pixels, so the
 * tests can speak in milliseconds. Most edits are checked together with Undo, which has to take
 * back one user action at a time.
 */
#include <QCheckBox>
#include <QMenu>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTableView>

#include "common/files/vn_file.h"
#include "common/widgets/bars/tab_strip.h"
#include "common/widgets/times/duration_edit.h"
#include "common/windows/timeline/bars/block_bar.h"
#include "common/windows/timeline/bars/marker_bar.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/lines/time_line_header.h"
#include "tarvik/document/show_file.h"
#include "tarvik/windows/media/video_opt_dlg.h"
#include "tarvik/windows/triggers/go_box.h"
#include "tests/common/support/difference.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/windows/timeline/time_line_fixture.h"

namespace {

/// A pixel is 50 ms.
class TimeLineEditing : public TimeLineWindow {
protected:
    // The rows are worked out afresh on each call, so the place is right even after a line was
    // added or removed. The index isn't checked: it must be below the present number of lines.
    QRect RowRect(int line) { return LineRows(Editor().Lines(), window->Pane().header->width())[size_t(line)].rect; }
    // The x comes from the scale as it is zoomed and scrolled at the moment, and the y from the
    // header's row. One point can serve both because a line has the same height and place in the
    // header and in the pane beside it.
    QPoint At(int ms, int line = 0) { return {Parts().scale.View().ToX(ms), RowRect(line).center().y()}; }
    // Throws when the row lacks the button, so a test stops there instead of clicking on some
    // other place and passing by luck.
    QPoint OnButton(CTimeLineHeader::Button button, int line) {
        const LineRow row = LineRows(Editor().Lines(), window->Pane().header->width())[size_t(line)];
        for (const auto &place : CTimeLineHeader::ButtonsOf(row)) {
            if (place.button == button) {
                return place.rect.center();
            }
        }
        throw std::runtime_error("This line has no such button.");
    }
    void Click(const QPoint &point, Qt::KeyboardModifiers keys = {}) {
        QTest::mouseClick(window->Pane().lines, Qt::LeftButton, keys, point);
    }
    // Goes halfway first and then to the end, so the widget sees a movement and not a single jump.
    // The move events are made by hand to say that the left button is held, which is what makes
    // them a drag.
    void Drag(const QPoint &from, const QPoint &to) {
        QWidget *const lines = window->Pane().lines;
        QTest::mousePress(lines, Qt::LeftButton, {}, from);
        for (const QPoint &point : {(from + to) / 2, to}) {
            QMouseEvent move(QEvent::MouseMove, point, Qt::NoButton, Qt::LeftButton, {});
            QApplication::sendEvent(lines, &move);
        }
        QTest::mouseRelease(lines, Qt::LeftButton, {}, to);
    }
    // The index counts the markers before the move. Sorting comes after the new time is set, since
    // the marker may have passed others, and the commit comes last, so that the whole move is one
    // step for Undo.
    void MoveMarker(int index, int ms) {
        Parts().scale.SelectMarkerAt(index);
        Parts().scale.SetCurrentMarkerTime(ms);
        Parts().scale.SortMarkers();
        Editor().Commit();
    }
    // A button names its target by two numbers, and -1 for both leaves it without one. Tests hold
    // on to the returned reference while they add more buttons, so the page must not move the
    // buttons it has.
    CTriggerButtonData &AddButton(int timeLine, int marker) {
        CTriggerButtonData &button = show.Page().AddTriggerButton("Go");
        button.timeLineIndex = timeLine;
        button.markerIndex = marker;
        return button;
    }
    CTabStrip &Tabs() { return *window->findChild<CTabStrip *>(); }
};

}  // namespace

TEST_F(TimeLineEditing, TheMouseMovesResizesAndSnaps) {
    AddBlock(red, 4000, 6000);
    AddBlock(blue, 20000, 4000);
    AddMarker(30000, false);
    Open();
    // Four pixels are 200 ms: near enough to snap to an edge or a marker, and near enough to an
    // edge to grab it instead of the block's middle.
    const QPoint near(4, 0);
    struct Case {
        QPoint from, to;
        const char *first, *second;
    };
    // Blue is held 2000 ms after its start, so a drop at 12200 asks for 10200 and snaps to Red's
    // end at 10000, and one at 31800 asks for 29800 and snaps to the marker at 30000. A right edge
    // stops at the next block, as Red's does at 20000. A left edge cuts into the block before it
    // but leaves it 240 ms, hence 4240. A block's own edges can't come closer than 40 ms, hence
    // 23960 and 20040.
    const Case cases[] = {
        {At(22000), At(12000) + near, "Red 4000-10000, Blue 10000-14000", ""},
        {At(22000), At(32000, 1) - near, "Red 4000-10000", "Blue 30000-34000"},
        {At(22000), At(-9000), "Red 4000-10000, Blue 0-4000", ""},
        {At(10000) - near, At(27000), "Red 4000-20000, Blue 20000-24000", ""},
        {At(20000) + near, At(1000), "Red 4000-4240, Blue 4240-24000", ""},
        {At(20000) + near, At(30000), "Red 4000-10000, Blue 23960-24000", ""},
        {At(24000) - near, At(30000) + near, "Red 4000-10000, Blue 20000-30000", ""},
        {At(24000) - near, At(2000), "Red 4000-10000, Blue 20000-20040", ""},
    };
    for (const Case &given : cases) {
        Drag(given.from, given.to);
        EXPECT_EQ(Blocks(0), given.first);
        EXPECT_EQ(Blocks(1), given.second);
        Editor().Undo();
        // Every case counts on the same starting blocks, so the test stops here if one Undo
        // doesn't bring them back.
        ASSERT_EQ(Blocks(0), "Red 4000-10000, Blue 20000-24000");
    }

    // The drop puts Blue's start exactly on the marker at 30000, which ties the block to it. The
    // marker then goes to 28000 and takes the block along with its length of 4000 ms unchanged.
    Drag(At(22000), At(32000));
    MoveMarker(0, 28000);
    EXPECT_EQ(Blocks(0), "Red 4000-10000, Blue 28000-32000") << "it hangs on its marker";

    desk.locked = {kLockEditTimeLine};
    window->OptionsChanged();
    Drag(At(6000), At(16000));
    window->Pane().DeleteSelection();
    EXPECT_EQ(Blocks(0), "Red 4000-10000, Blue 28000-32000");
    desk.locked.clear();
    window->OptionsChanged();
    // The same kind of drag that did nothing under the lock works again. Red moves by 28000 ms and
    // lands at 32000, right behind Blue.
    Drag(At(6000), At(34000));
    EXPECT_EQ(Blocks(0), "Red 32000-38000, Blue 28000-32000");
}

TEST_F(TimeLineEditing, ABlockSnapsToTheEndOfAShortOneAndStaysBehindItWhenItsMarkerLeaves) {
    AddBlock(green, 4000, 80);
    AddBlock(green, 10000, 4000);
    AddBlock(blue, 14000, 4000);
    AddBlock(red, 30000, 4000);
    AddBlock(green, 22000, 40, 1);
    AddMarker(22040, false);
    Open();
    // The last block of the line is the red one in each check, as long as it stays behind the
    // others.
    const auto start = [this](int line) { return Editor().Lines()[size_t(line)]->blocks.back()->start; };
    // Red is held 2000 ms after its start, so the drop point is the wanted start plus 2000. The
    // first green block lasts only 80 ms, and 4200 snaps to its end at 4080. In the second case
    // Red lands on Blue, which starts at 14000 and must keep 240 ms, so 14200 becomes 14240.
    for (const auto &[wanted, placed] : {std::pair(4200, 4080), std::pair(14200, 14240)}) {  // one starts at 14000
        Drag(At(32000), At(wanted + 2000));
        EXPECT_EQ(start(0), placed);
        Editor().Undo();
    }
    Drag(At(32000), At(24160, 1));
    EXPECT_EQ(start(1), 22040);
    // The block follows the marker to 26000. When the marker jumps to 5000, the block goes back
    // only as far as the end of the green one at 22040, and with that it is off its marker: the
    // marker's return to 26000 no longer moves it.
    for (const auto &[marker, placed] : {std::pair(26000, 26000), std::pair(5000, 22040), std::pair(26000, 22040)}) {
        MoveMarker(0, marker);
        EXPECT_EQ(start(1), placed);
    }
}

TEST_F(TimeLineEditing, UndoTakesBackOneDeedAndRedoGivesExactlyThatBack) {
    AddBlock(red, 4000, 6000);
    AddBlock(blue, 20000, 4000);
    AddBlock(green, 2000, 3000, 1);
    AddMedia(kSoundTrack, MakeMedia("deeds.wav", Clicks(3)), 10000);
    AddMarker(20000, false).name = "Blue";
    AddMarker(30000, false);
    AddButton(0, 0);
    Open();
    constexpr int kMusic = 2;
    CTimeLinePane &pane = window->Pane();
    // The song's length is found in the background. Without this wait it could arrive in the
    // middle of a deed and show up as a difference that the deed didn't make.
    ASSERT_TRUE(QTest::qWaitFor([&] { return Blocks(kMusic) == "deeds.wav 10000-13000"; }, 60000));
    CBoxAnswers boxes;

    // Compares the whole show as XML and not just the blocks, so a deed that loses a button's
    // marker or a line's switch on the way back is noticed too. StoreView has to come first, so
    // that what it stores is part of the text.
    const auto document = [this] {
        window->StoreView();
        return BuildShowDocument(show.show, [] {}).file->GetXml(0);
    };
    const auto press = [this, &pane](CTimeLineHeader::Button button, int line) {
        QTest::mouseClick(pane.header, Qt::LeftButton, {}, OnButton(button, line));
    };
    // Setting the time only fills in the field. The Return key in its spin box is what hands the
    // time to the block or the time line.
    const auto type = [](QWidget &bar, const char *field, int ms) {
        auto &edit = Beside<CDurationEdit>(bar, field);
        edit.SetTime(ms);
        QTest::keyClick(edit.findChild<QSpinBox *>(), Qt::Key_Return);
    };
    // Starts on an empty spot, as the earliest block begins at 2000, so the drag draws a selection
    // instead of moving something. It spans the two lines of scenes and leaves out the music
    // below.
    const auto selectAll = [this] { Drag(At(200), At(59000, 1)); };
    // Relies on the menu being open when the click returns; one that ran its own loop would hold
    // the test up here. Triggering an action doesn't close the menu, so that is done by hand.
    const auto choose = [](QWidget &button, const QString &entry) {
        QTest::mouseClick(&button, Qt::LeftButton);
        for (QAction *action : qobject_cast<QMenu *>(QApplication::activePopupWidget())->actions()) {
            if (action->text() == entry) {
                action->trigger();
            }
        }
        QApplication::activePopupWidget()->close();
    };
    // Each deed starts from the same show and must change it in one step. Where a box will ask
    // something, its answer is given before the click, because the box opens and waits inside that
    // click.
    const std::pair<const char *, std::function<void()>> deeds[] = {
        {"drag a block", [&] { Drag(At(22000), At(33000)); }},
        {"to another line", [&] { Drag(At(22000), At(22000, 1)); }},
        {"onto another", [&] { Drag(At(22000), At(6000)); }},
        {"drag an edge", [&] { Drag(At(24000) - QPoint(4, 0), At(27000)); }},
        {"drag all", [&] { selectAll(), Drag(At(22000), At(1000)); }},
        {"type a start", [&] { Click(At(22000)), type(*pane.blockBar, "Start", 21000); }},
        {"type an end", [&] { Click(At(22000)), type(*pane.blockBar, "End", 23000); }},
        {"type a duration", [&] { Click(At(22000)), type(*pane.blockBar, "Duration", 1000); }},
        {"remove blocks", [&] { selectAll(), pane.DeleteSelection(); }},
        {"paste", [&] { Click(At(22000)), pane.commands.Copy(), Click(At(40000, 1)), pane.lines->Paste(); }},
        {"default colour", [&] { Click(At(22000)), pane.commands.Recolor(true); }},
        {"add a scene", [&] { window->AddSceneBlock(show.Page(), *red, -1); }},
        {"loop a song", [&] { Click(At(11000, kMusic)), pane.commands.ToggleLoop(); }},
        {"mute the music", [&] { press(CTimeLineHeader::Button::Sound, kMusic); }},
        {"hide its wave", [&] { press(CTimeLineHeader::Button::Wave, kMusic); }},
        {"add a line", [&] { press(CTimeLineHeader::Button::Add, 0); }},
        {"remove a line", [&] { boxes.Press(QMessageBox::Yes), press(CTimeLineHeader::Button::Remove, 0); }},
        {"rename a line",
         [&] { boxes.Type("Other"), QTest::mouseDClick(pane.header, Qt::LeftButton, {}, RowRect(0).center()); }},
        {"length", [&] { type(*pane.transportBar, "Duration", 50000); }},
        {"loop", [&] { choose(Button(*pane.transportBar, Translate(Text::Options)), Translate(Text::LoopPlaying)); }},
        {"lock", [&] { Button(*pane.transportBar, Translate(Text::Lock)).click(); }},
        {"add a marker", [&] { Parts().scale.AddMarker(35000); }},
        {"move a marker", [&] { MoveMarker(0, 8000); }},
        {"rename a marker",
         [&] {
             boxes.Type("Other");
             Parts().scale.SelectMarkerAt(0);
             Button(*window->findChild<CMarkerBar *>(), Translate(Text::Rename)).click();
         }},
        {"remove a marker", [&] { Parts().scale.SelectMarkerAt(0), pane.DeleteSelection(); }},
    };
    for (const auto &[name, deed] : deeds) {
        SCOPED_TRACE(name);
        const QByteArray before = document();
        deed();
        const QByteArray after = document();
        EXPECT_NE(before, after);
        // The second round shows that a Redo leaves the deed ready to be undone again and that
        // nothing shifts a little with each pass.
        for (int i = 0; i < 2; ++i) {
            Editor().Undo();
            EXPECT_EQ(FirstDifference(before, document(), {}).toStdString(), "");
            Editor().Redo();
            EXPECT_EQ(FirstDifference(after, document(), {}).toStdString(), "");
        }
        Editor().Undo();
        EXPECT_EQ(Blocks(0), "Red 4000-10000, Blue 20000-24000");
        // A selection left over from one deed would otherwise be moved or deleted by the next one.
        Editor().Select({});
    }
}

TEST_F(TimeLineEditing, AMarkerTakesItsBlockPastAnotherOneAndBack) {
    AddBlock(red, 10000, 4000);
    AddBlock(blue, 20000, 4000);
    AddMarker(10000, false);
    Open();
    CTimeScaleCtrl &scale = Parts().scale;
    // The height of 25 pixels lies within the strip of the scale where a marker can be taken hold
    // of.
    const auto at = [&scale](int ms) { return QPoint(scale.View().ToX(ms), 25); };
    const auto moveTo = [&](int ms) {
        QMouseEvent move(QEvent::MouseMove, at(ms), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(&scale, &move);
    };
    QTest::mousePress(&scale, Qt::LeftButton, {}, at(10000));
    // The marker passes over Blue and comes back in one drag. Index 1 has to stay Blue at 20000 at
    // each step: were the list sorted anew with Red at 30000, index 1 would be Red. So passing
    // over a block neither cuts it nor changes the order before the button is let go.
    for (const int ms : {19000, 20000, 22000, 30000, 21000, 5000, 10000}) {
        moveTo(ms);
        EXPECT_EQ(Editor().Lines()[0]->blocks[1]->start, 20000);
    }
    QTest::mouseRelease(&scale, Qt::LeftButton, {}, at(10000));
    EXPECT_EQ(Blocks(0), "Red 10000-14000, Blue 20000-24000");
    MoveMarker(0, 30000);
    EXPECT_EQ(Blocks(0), "Red 30000-34000, Blue 20000-24000") << "it hangs on its marker still";
}

TEST_F(TimeLineEditing, ATabAsksBeforeItEndsASongAndAnotherOneClosesWithoutHarm) {
    AddBlock(red, 0, 50000);
    // The copies are made after the block was added, so the other two time lines have Red as well.
    Set().timeLines.resize(3, Record());
    AddButton(1, 0);
    Open();
    Transport().StartPlaying();
    Tick();
    CBoxAnswers boxes;
    boxes.Cancel();
    // The signal is sent without a click on the strip. After the Cancel the strip has to show tab
    // 0 again, and the song goes on.
    emit Tabs().tabChanged(1);
    EXPECT_EQ(boxes.Said().size(), 1);
    EXPECT_TRUE(window->IsPlaying());
    EXPECT_EQ(Tabs().Current(), 0);
    boxes.Press(QMessageBox::Yes);
    // This time line isn't the one that plays, so closing it mustn't stop the song or change the
    // light. The warning names the button because its target goes away with the tab.
    Tabs().CloseTab(1, true);
    EXPECT_TRUE(boxes.Said().value(0).contains("'Go'")) << "it can't jump there any more";
    EXPECT_EQ(Set().timeLines.size(), 2u);
    EXPECT_TRUE(window->IsPlaying());
    EXPECT_EQ(Light(), "R");

    boxes.Press(QMessageBox::Ok);
    emit Tabs().tabChanged(1);
    EXPECT_FALSE(window->IsPlaying());
    EXPECT_EQ(Set().currentTab, 1);
    Transport().StartPlaying();
    EXPECT_TRUE(window->UsesOf({red}).contains("New, 0h 0m 0s 0"));
}

TEST_F(TimeLineEditing, AFieldChangesItsBlockOnlyWhenItsTimeWasChanged) {
    // A length of -1 leaves the end open, which the text shows as "4000--1".
    AddBlock(red, 4000, -1);
    Open();
    Click(At(6000));
    auto &end = Beside<CDurationEdit>(*window->Pane().blockBar, "End");
    // Return without a new time must not give the open block a fixed end, nor leave an empty step
    // for Undo.
    QTest::keyClick(end.findChild<QSpinBox *>(), Qt::Key_Return);
    EXPECT_EQ(Blocks(0), "Red 4000--1");
    EXPECT_FALSE(Editor().CanUndo());

    end.SetTime(9000);
    QTest::keyClick(end.findChild<QSpinBox *>(), Qt::Key_Return);
    EXPECT_EQ(Blocks(0), "Red 4000-9000");
    EXPECT_EQ(Beside<CDurationEdit>(*window->Pane().blockBar, "Duration").GetTime(), 5000);

    Parts().scale.SetZoom(10);
    // The later check would prove nothing if 50000 were in view from the start.
    ASSERT_FALSE(Parts().scale.View().Contains(50000));
    auto &time = Beside<CDurationEdit>(*window->Pane().transportBar, "Time");
    time.SetTime(50000);
    QTest::keyClick(time.findChild<QSpinBox *>(), Qt::Key_Return);
    EXPECT_TRUE(Parts().scale.View().Contains(50000)) << "the cursor comes into view";
}

TEST_F(TimeLineEditing, ASceneOfAnOldShowHasNoColourUntilItIsGivenOne) {
    // A default QColor is invalid, yet its components read as black, so a block painted with it
    // unasked would come out black.
    red->button.color = QColor();
    AddBlock(red, 4000, 6000);
    Open();
    const auto isBlack = [this] {
        return window->Pane().lines->grab({At(9000), QSize(1, 1)}).toImage().pixelColor(0, 0).value() < 32;
    };
    EXPECT_FALSE(isBlack());
    Click(At(6000));
    window->Pane().commands.Recolor(true);
    // The new colour belongs to the scene itself, not to this one block.
    EXPECT_EQ(red->button.color, CSkinManager::Color(SkinColor::NewScene));
}

TEST_F(TimeLineEditing, PastesOntoTheLinesThatWereCopiedFromAndForgetsDeletedScenes) {
    AddBlock(red, 3000, 10000);
    AddBlock(green, 26000, 2000);
    AddBlock(blue, 5000, 2000, 1);
    Open();
    // The frame takes in Red and Blue but not Green, which starts at 26000.
    Drag(At(1000), At(14000, 1));
    window->Pane().commands.Copy();
    Click(At(20000, 1));
    // Reads the time back from the pixel that was clicked, since going to a pixel and back may not
    // give exactly 20000.
    const int at = Parts().scale.View().TimeAt(At(20000).x());
    window->Pane().lines->Paste();
    const auto text = [](int ms) { return std::to_string(ms); };
    EXPECT_EQ(Blocks(0), "Red 3000-13000, Green 26000-28000, Red " + text(at) + "-26000");
    EXPECT_EQ(Blocks(1), "Blue 5000-7000, Blue " + text(at + 2000) + "-" + text(at + 4000));
    window->Pane().DeleteSelection();

    // The copied blocks still refer to the scene that is now removed. They have to paste as empty
    // ones, and so do those already on the line.
    ASSERT_TRUE(show.show.pages.RemoveScene(2));
    window->Pane().lines->Paste();
    EXPECT_EQ(Blocks(1), "EMPTY 5000-7000, EMPTY " + text(at + 2000) + "-" + text(at + 4000));
    CPage &other = show.Page(1);
    show.show.pages.MoveSceneToPage(*red, other);
    window->SceneRenamed(*red);
    // The earlier states were kept while Blue still existed and Red was on its old page. Going
    // back through all of them mustn't bring either of these back.
    while (Editor().CanUndo()) {
        Editor().Undo();
    }
    EXPECT_EQ(Blocks(1), "EMPTY 5000-7000");
    EXPECT_EQ(CSceneTimeBlock::From(*Editor().Lines()[0]->blocks[0])->page, &other);
}

TEST_F(TimeLineEditing, BlocksThatAreCutAndPastedTogetherKeepTheirLengths) {
    AddBlock(red, 10000, 2000);
    AddBlock(blue, 12000, 2000);
    Open();
    Drag(At(9000), At(15000, 1));
    window->Pane().commands.Copy();
    window->Pane().DeleteSelection();
    // The two blocks touch, and they move by less than their length. If Red went to 11000-13000
    // while Blue still counted as starting at 12000, Red would lose its last 1000 ms.
    Editor().Paste(11000, *Editor().Lines()[0]);
    EXPECT_EQ(Blocks(0), "Red 11000-13000, Blue 13000-15000");
}

TEST_F(TimeLineEditing, TriggerButtonsStayOnTheirMarkers) {
    AddMarker(20000, false).name = "Late";
    AddMarker(10000, false).name = "Early";
    Set().timeLines.resize(3, Record());
    // The numbers follow the order in the record, where Late comes first although its time is
    // later. They have to be matched to markers before the markers are sorted, or the two names
    // would be swapped.
    CTriggerButtonData &late = AddButton(0, 0), &early = AddButton(0, 1), &second = AddButton(1, 0),
                       &third = AddButton(2, 1);
    Open();
    const auto name = [](const CTriggerButtonData &button) {
        return button.timeMarker ? button.timeMarker->name : "-";
    };
    const auto names = [&] { return QStringList({name(late), name(early), name(second), name(third)}).join(' '); };
    // Only buttons of the open time line point to a marker. The others keep their numbers until
    // their tab is opened.
    EXPECT_EQ(names(), "Late Early - -");

    Parts().scale.AddMarker(5000);
    MoveMarker(1, 40000);
    Editor().Undo();
    Editor().Undo();
    EXPECT_EQ(names(), "Late Early - -");
    // After both Undos the earliest marker is Early again, so index 0 means that one.
    Parts().scale.SelectMarkerAt(0);
    window->Pane().DeleteSelection();
    EXPECT_EQ(names(), "Late - - -");

    // The drop swaps the two tabs: the third time line is now at 0 and the first at 2. Closing tab
    // 1 later removes the middle one, and the first moves up to 1, where Late is found again.
    emit Tabs().tabDropped(0, 2);
    emit Tabs().tabChanged(0);
    EXPECT_EQ(names(), "- - - Early");
    Parts().scale.AddMarker(1000);
    Tabs().CloseTab(1, false);
    EXPECT_EQ(names(), "- - - Early");
    EXPECT_EQ(window->Markers().size(), 3) << "closing another tab loses no edit";
    emit Tabs().tabChanged(1);
    EXPECT_EQ(names(), "Late - - -");
}

TEST_F(TimeLineEditing, AnEditorOfATriggerButtonKeepsItsMarkerWhileTheUserLooksAtAnotherTimeLine) {
    AddMarker(10000, false).name = "First";
    AddMarker(20000, false).name = "Second";
    Set().timeLines.resize(2, Record());
    Open();
    for (const bool returns : {false, true}) {
        CTriggerButtonData &button = AddButton(-1, -1);
        CGoBox box(button);
        box.show();
        Button(box, "Marker :").click();
        Choose(Control<QComboBox>(box), "Second");
        // Second goes from index 1 to 2 in the first round and from 2 to 3 in the next, as the
        // marker added before stays. A number remembered from the moment of choosing would point
        // to the wrong marker.
        Parts().scale.AddMarker(returns ? 5000 : 6000);  // which gives it another number
        emit Tabs().tabChanged(1);
        if (returns) {
            emit Tabs().tabChanged(0);
        }
        // In the first round the other time line is open while the box stores its choice; in the
        // second the user has come back before that.
        box.Store();
        emit Tabs().tabChanged(0);
        ASSERT_TRUE(button.timeMarker) << returns;
        EXPECT_EQ(button.timeMarker->name, "Second") << returns;
    }
}

TEST_F(TimeLineEditing, EditsSurviveAnImportOfScenes) {
    AddBlock(red, 4000, 6000);
    Open();
    Parts().scale.SetPos(20000, true);
    window->AddSceneBlock(show.Page(), *blue, -1);
    CBoxAnswers boxes;
    window->AddSceneBlock(show.Page(), *green, 2);
    EXPECT_EQ(boxes.Said().size(), 1) << "another block starts there";
    const std::string added = Blocks(2);
    EXPECT_EQ(added.substr(0, 11), "Blue 20000-");

    // Loading anew must not fall back to the record as it was before the edits; the added block
    // and the cursor both stay.
    window->ShowLoaded();
    EXPECT_EQ(Blocks(2), added);
    EXPECT_EQ(Parts().scale.Pos(), 20000);

    // Escape neither replaces the time lines nor adds to them, and Return adds.
    const QSignalSpy imports(window.get(), &CTimeLineWnd::importWanted);
    const QString other = MakeFile("other.ol3", "");
    // Each round uses up two answers, a file and then a reply: Cancel, No and Return in turn.
    // Cancel sends no signal, so round i ends with i signals, and the two that came carry false
    // for No and true for Return.
    boxes.Choose(other).Cancel().Choose(other).Press(QMessageBox::No).Choose(other).Then([](QDialog &box) {
        QTest::keyClick(&box, Qt::Key_Return);
    });
    for (int i = 0; i < 3; ++i) {
        emit window->Pane().transportBar->importWanted();
        EXPECT_EQ(imports.size(), i);
    }
    EXPECT_FALSE(imports[0][1].toBool());
    EXPECT_TRUE(imports[1][1].toBool());
}

TEST_F(TimeLineEditing, MusicFollowsMusicAndLengthensTheTimeLine) {
    Record().length = 5000;
    Open();
    const QString song = MakeMedia("song.wav", Clicks(3));
    // The second file is added before the length of the first need be known, and still it has to
    // start at 3000, where the first one ends. Together they last 6000 ms, more than the 5000 the
    // time line had.
    Parts().mediaBlocks.AddFile(song);
    Parts().mediaBlocks.AddFile(song);
    ASSERT_TRUE(QTest::qWaitFor([this] { return Editor().Lines()[0]->blocks.size() == 2; }, 60000));
    EXPECT_EQ(Blocks(0), "song.wav 0-3000, song.wav 3000-6000");
    EXPECT_EQ(Parts().scale.View().Length(), 6000);

    // The last line stays, and one with blocks goes only when the user says so.
    CBoxAnswers boxes;
    boxes.Press(QMessageBox::No).Press(QMessageBox::Yes);
    // The first click is answered with No and leaves three lines, the second with Yes. The next
    // line is empty and goes without a question, and the last one stays although its button can
    // still be clicked.
    for (const size_t left : {3u, 2u, 1u, 1u}) {
        QTest::mouseClick(window->Pane().header, Qt::LeftButton, {}, OnButton(CTimeLineHeader::Button::Remove, 0));
        EXPECT_EQ(Editor().Lines().size(), left);
    }
}

TEST_F(TimeLineEditing, TheLockKeepsNamesOrderAndSwitchesOfTheLines) {
    AddMedia(kSoundTrack, "song.mp3", 0, 5000);
    AddBlock(red, 4000, 6000);
    Open();
    desk.locked = {kLockEditTimeLine};
    QWidget *const header = window->Pane().header;
    constexpr int kMusic = 2;  // below two lines of scenes
    const QPoint sound = OnButton(CTimeLineHeader::Button::Sound, kMusic);
    const QPoint wave = OnButton(CTimeLineHeader::Button::Wave, kMusic), name = RowRect(kMusic).center();
    CBoxAnswers boxes;
    boxes.Type("Renamed");
    const auto state = [this] {
        QStringList text;
        for (const auto &line : Editor().Lines()) {
            text << QString("%1 %2 %3 %4").arg(line->name).arg(line->kind).arg(line->sound).arg(line->wave);
        }
        return text;
    };
    const QStringList before = state();
    QTest::mouseClick(header, Qt::LeftButton, {}, sound);
    QTest::mouseClick(header, Qt::LeftButton, {}, wave);
    QTest::mouseDClick(header, Qt::LeftButton, {}, name);
    EXPECT_EQ(state(), before);
    // Each of the three attempts asks the desk once, and trying to drag the line to another place
    // below asks a fourth time.
    EXPECT_EQ(desk.questions, 3);
    QTest::mousePress(header, Qt::LeftButton, {}, name);
    QMouseEvent move(QEvent::MouseMove, QPoint(name.x(), header->height()), Qt::NoButton, Qt::LeftButton, {});
    QApplication::sendEvent(header, &move);
    QTest::mouseRelease(header, Qt::LeftButton, {}, name);
    EXPECT_EQ(desk.questions, 4);

    desk.locked.clear();
    QTest::mouseClick(header, Qt::LeftButton, {}, sound);
    QTest::mouseDClick(header, Qt::LeftButton, {}, name);
    EXPECT_NE(state(), before);
    // The name was meant for one box. Had the rename box opened under the lock, it would have used
    // the answer up before the permitted attempt.
    EXPECT_TRUE(boxes.IsDone());
}

TEST_F(TimeLineEditing, ImportedMusicJoinsTheMusicLine) {
    AddMedia(kSoundTrack, "own.mp3", 0, 5000);
    // The second piece comes after a further track was added to the record, yet the window shows
    // both pieces on one line.
    Record().tracks.emplace_back();
    AddMedia(kSoundTrack, "imported.mp3", 30000, 5000);
    Open();
    EXPECT_EQ(Blocks(2), "own.mp3 0-5000, imported.mp3 30000-35000");
    EXPECT_EQ(Editor().Lines().size(), 4u);
}

TEST_F(TimeLineEditing, RemovingARecordedEndOpensItsBlockAndRemovingAStartDeletesIt) {
    AddBlock(red, 2000, 10000);
    Open();
    CTimeBlock *const block = Editor().Lines()[0]->blocks[0].get();
    Editor().events.Set({{block, true}, {block, false}});
    emit window->Pane().transportBar->eventsToggled();
    QTableView &table = *window->findChild<QTableView *>();
    // The end in row 1 goes first, which leaves the block open, and then the start in row 0, which
    // deletes it. The other way round there would be no block left whose end could be removed. The
    // rows left over therefore equal the row just removed.
    for (const auto &[row, ms, left] : {std::tuple(1, 12000, "Red 2000--1"), std::tuple(0, 2000, "")}) {
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                          table.visualRect(Editor().events.index(row, 1)).center());
        EXPECT_EQ(Parts().scale.Pos(), ms);
        window->Pane().DeleteSelection();
        EXPECT_EQ(Blocks(0), left);
        EXPECT_EQ(Editor().events.rowCount(), row);
    }
}

TEST_F(TimeLineEditing, AVideoRecordingStopsAfterATimeOrAfterStepsButNotBoth) {
    auto &settings = show.options.videoRecording;
    settings.period = 300;
    settings.stopAfterCount = true;
    CVideoOptDlg dialog;
    dialog.findChild<QCheckBox *>("stops after time")->setChecked(true);
    EXPECT_FALSE(dialog.findChild<QSpinBox *>("most steps")->isEnabled());
    // The tick changes only the dialog; the settings keep their old values until it is accepted.
    EXPECT_TRUE(settings.stopAfterCount);
    dialog.accept();
    // The two ways to stop exclude each other, so the time replaces the count. The period of 300
    // is stored as 40, although nothing here edits it.
    EXPECT_EQ(std::tuple(settings.period, settings.stopAfterTime, settings.stopAfterCount),
              std::tuple(40, true, false));
}
