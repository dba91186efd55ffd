/*
 * Starts the real mapper program, ends it in different ways and checks what is then on disk: dock
 * layout, options, projects and the rescue copies with a tilde in their names. Each test stores
 * its options and projects before the first start, works the windows, and opens the files with a
 * CTestProject of its own once the program is gone. Normal closing, a kill, a termination request
 * and the loss of the screen are told apart, because each leaves the program a different chance to
 * save.
 */
#include <QRegularExpression>
#include <QSettings>

#include "common/media/beat_detector.h"
#include "common/profiles/channel_types.h"
#include "grelmo/effects/steps/step_effect.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

// The negative y reaches above the window's own area into the frame around it, where the title is.
constexpr QPoint kTitleBar(700, -10);  // from the corner of the window

}  // namespace

TEST_F(MapperProgram, TenStartsMoveNeitherADockNorThePictureBehindTheMatrices) {
    QImage hall(40, 20, QImage::Format_RGB32);
    hall.fill(Qt::darkGreen);
    ASSERT_TRUE(hall.save(mapper.Home() + "/hall.png"));
    WriteProject("Hall.ol4", [this](CTestProject &made) {
        ViewBackground &background = made.project.content.view.background;
        background.shown = true;
        background.fit = false;
        background.file = mapper.Home() + "/hall.png";
        background.rect = {150, 120, 400, 200};
    });
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;  // it would ask for a network card
    });
    const QFileInfo project(mapper.Home() + "/Hall.ol4");
    // Puts the dock sizes and the picture's rectangle into one text, so that a single comparison
    // covers both. It opens the files anew on each call and belongs after Close, when the program
    // has written them.
    const auto places = [&] {
        QSettings layout(mapper.Folder() + "/Live.lay3", QSettings::IniFormat);
        QStringList all;
        // beginReadArray returns the number of entries, while setArrayIndex counts from 0. With
        // three docks the loop therefore reads entries 2, 1 and 0, and with none it reads nothing.
        for (int i = layout.beginReadArray("docks"); i > 0; i--) {
            layout.setArrayIndex(i - 1);
            const QSize size = layout.value("docksize").toSize();
            all << QString("%1 x %2").arg(size.width()).arg(size.height());
        }
        CTestProject opened;
        EXPECT_TRUE(opened.project.files.Open(project.filePath()).ok);
        const QRect picture = opened.project.content.view.background.rect;
        return all.join(", ") +
               QString(" / %1 %2 %3 %4").arg(picture.x()).arg(picture.y()).arg(picture.width()).arg(picture.height());
    };
    QString first;
    for (int start = 1; start <= 10; ++start) {
        mapper.Start({"Hall.ol4"});
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - Hall"), 0u);
        const QDateTime before = QFileInfo(project.filePath()).lastModified();
        // Saving in each round makes the program write the rectangle it has just loaded; a small
        // error in loading or saving would add up over ten rounds.
        ASSERT_TRUE(Until([&] { return QFileInfo(project.filePath()).lastModified() != before; },
                          [this] { mapper.Display().Key("ctrl+s"); }));
        ASSERT_EQ(mapper.Close(), 0);
        // The first round sets the standard and is compared with itself. From the second start on,
        // a difference means that something moved.
        first = start == 1 ? places() : first;
        EXPECT_EQ(places(), first) << start;
    }

    mapper.Start({"Hall.ol4"});
    const qulonglong window = mapper.WaitForWindow("^Grelmo - Hall");
    mapper.Display().DoubleClick(mapper.Find("Grelmo").topLeft() + kTitleBar);
    EXPECT_TRUE(Until([&] {
        const QString place = mapper.Display().Tool({"getwindowgeometry", "--shell", QString::number(window)});
        // A place without a Y value gives an empty capture, which toInt turns into 0, and a title
        // above the screen gives a negative number. Neither exceeds 20, so polling goes on until
        // the window has come down far enough.
        return QRegularExpression("Y=(-?[0-9]+)").match(place).captured(1).toInt() > 20;
    })) << "its title can be reached";
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(MapperProgram, AWarningAboutMissingFilesHasTheKeyboardWhenTheProjectOpens) {
    WriteProject("Hall.ol4", [](CTestProject &made) {
        ViewBackground &background = made.project.content.view.background;
        background.shown = true;
        // No such file exists below the test's folder, which is what brings up the warning.
        background.file = "nowhere/hall.png";
    });
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    mapper.Start({"Hall.ol4"});
    ASSERT_TRUE(Until([&] { return IsShown("^Warning"); }));
    // A window can be visible before it has the keyboard, so the focus is polled separately. The
    // Return below is sent without a click and depends on it.
    EXPECT_TRUE(Until([&] {
        return mapper.Display().Tool({"getwindowfocus", "getwindowname"}).startsWith("Warning");
    }));
    mapper.Display().Key("Return");
    EXPECT_TRUE(Until([&] { return !IsShown("^Warning"); }));
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(MapperProgram, AfterAPowerCutItStartsAsItWas) {
    for (const char *name : {"Matinee.ol4", "Evening.ol4"}) {
        WriteRedProject(name);
    }
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    QImage picture(40, 40, QImage::Format_RGB32);
    picture.fill(Qt::green);
    ASSERT_TRUE(picture.save(mapper.Home() + "/green.png"));
    CDisplay &display = mapper.Display();
    mapper.Start({"Matinee.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Matinee"), 0u);
    // Minimised first, so that the second start meets a running program whose window is out of
    // sight. The title must then change to the other project.
    display.Tool({"getactivewindow", "windowminimize", "--sync"});
    ASSERT_EQ(mapper.StartAgain({"Evening.ol4"}), 0);
    mapper.Press("CMessageBox/Yes");  // it plays
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);

    Press({"CDockBPMWnd/Manual", "CDockBPMWnd/Detach", "CDockSelectionsWnd/Shape"});
    const QString shapes = "CDockSelectionsWnd/OLButtonsWnd";
    // The button may lie below the visible part of the dock, so the wheel turns until it can be
    // found.
    ASSERT_TRUE(Until([&] { return mapper.IsFound(shapes + "/Open"); },
                      [&] { display.Click(mapper.Find(shapes).center(), kWheelDown); }));
    mapper.Press(shapes + "/Open");
    ASSERT_TRUE(mapper.EnterFile("^Open picture", mapper.Home() + "/green.png"));
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    const QString shape = mapper.Folder() + "/Projects/Shapes/CustomShape#1.png";
    mapper.Press("CPictureColorWnd/Ok");
    // The kill must wait for this file; otherwise it could strike before the shape has been
    // written at all.
    ASSERT_TRUE(Until([&shape] { return QFile::exists(shape); }));
    // Leaves no chance to save on the way out. What `stored` finds next was written while the
    // program ran.
    mapper.Kill();

    const auto stored = [this] {
        COptionsStore options(mapper.Folder());
        options.Load();
        const QSettings layout(mapper.Folder() + "/Live.lay3", QSettings::IniFormat);
        // QSettings numbers the entries of an array from 1 in its keys, so docks/8 is the one
        // setArrayIndex(7) would reach. A true dock state prints as 1, which is the last character
        // of the expected text.
        return QStringLiteral("%1 %2 %3")
            .arg(QFileInfo(options.lastShow.path).fileName())
            .arg(options.beat.source)
            .arg(layout.value("docks/8/dockstate").toBool());
    };
    const QString before = QStringLiteral("Evening.ol4 %1 1").arg(kBpmManual);
    EXPECT_EQ(stored(), before);
    // Started without a file name, the program has to find the last show by itself.
    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    EXPECT_EQ(mapper.Terminate(), 0);
    EXPECT_EQ(stored(), before) << "a floating dock stays";
    EXPECT_TRUE(QFile::exists(shape));
}

TEST_F(MapperProgram, EndsWithTheSystemThoughNobodyAnswersAndLosesNothing) {
    WriteRedProject("Evening.ol4");
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    const auto scenesIn = [this](const char *name) {
        CTestProject opened;
        EXPECT_TRUE(opened.project.files.Open(mapper.Home() + '/' + name).ok);
        return opened.project.content.scenes.Count();
    };
    const int before = scenesIn("Evening.ol4");
    // Adds one scene and leaves its dialog open with a changed color, so that each way of ending
    // meets unfinished work.
    const auto edit = [this] {
        mapper.Start({"Evening.ol4"});
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
        AddAndEdit("CDockScenesWnd");
        Press({"CEditSceneDlg/OLButtonsWnd/Shapes", "CEditSceneDlg/CColorPicker/#0000ff"});
    };
    ASSERT_NO_FATAL_FAILURE(edit());
    EXPECT_EQ(mapper.Terminate(), 0);
    // Termination leaves the project itself alone and puts the new scene into the copy with the
    // tilde.
    EXPECT_EQ(scenesIn("Evening.ol4"), before) << "nobody wanted it saved";
    EXPECT_EQ(scenesIn("Evening~.ol4"), before + 1);

    // The saved project still has the old number of scenes, so this second edit leads to `before +
    // 1` again, this time in the project itself.
    ASSERT_NO_FATAL_FAILURE(edit());
    mapper.WaitForWindow("^Grelmo - Evening");
    mapper.Display().Key("ctrl+q");
    EXPECT_TRUE(Until([this] { return !mapper.Runs(); },
                      [this] {
                          // Looks without waiting, as the question may not be up yet or may
                          // already be answered. A null rectangle means there is nothing to click
                          // in this round.
                          if (const QRect yes = mapper.Find("CMessageBox/Yes", 0); !yes.isNull()) {
                              mapper.Display().Click(yes.center());
                          }
                      }))
        << "all was kept";
    EXPECT_EQ(scenesIn("Evening.ol4"), before + 1);

    ASSERT_NO_FATAL_FAILURE(edit());
    mapper.TerminateWithScreen(0);
    // The project was saved with one scene more, and this edit adds another, hence two. The copy
    // gets a 2 in its name while the one from the first end still lies there.
    EXPECT_EQ(scenesIn("Evening~2.ol4"), before + 2);
}

TEST_F(MapperProgram, AMovementThatIsBeingMadeOutlivesTheScreen) {
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    WriteProject("Heads.ol4", [](CTestProject &made) {
        using namespace ChannelType;
        // Pan and tilt channels are in the profile because the movement chosen below needs heads
        // that can move.
        made.AddMatrix({4, 1}, 0, MakeProfile({{Pan}, {Tilt}, {Red}, {Green}, {Blue}}));
    });
    mapper.Start({"Heads.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Heads"), 0u);
    AddAndEdit("CDockScenesWnd");
    Press({"CEditSceneDlg/OLButtonsWnd/Steps", "CEditSceneDlg/Pan / Tilt", "CEditSceneDlg/Switch direction"});
    mapper.LoseScreen();
    CTestProject rescued;
    ASSERT_TRUE(rescued.project.files.Open(mapper.Home() + "/Heads~.ol4").ok);
    // A new scene is appended, so the last index is the one under construction.
    const CMatrixScene &made = rescued.Scene(rescued.project.content.scenes.Count() - 1);
    // The cast gives null for another kind of effect, and the check below then fails without
    // touching the pointer.
    const auto *steps = dynamic_cast<const CStepEffect *>(made.layers.front().get());
    EXPECT_TRUE(steps && steps->GetRowCount() == 1);
}

TEST_F(MapperProgram, AnEffectThatTakesThePlaceOfAnotherIsKeptWhenTheSystemEnds) {
    WriteRedProject("Evening.ol4");
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    AddAndEdit("CDockScenesWnd");
    // The shape is accepted with Ok, but the text that replaces it is still open. The copy must
    // hold the text and not the last accepted state.
    Press({"CEditSceneDlg/OLButtonsWnd/Shapes", "CEditSceneDlg/CColorPicker/#0000ff", "CEditSceneDlg/Ok",
           "CEditSceneDlg/OLButtonsWnd/Text", "CEditSceneDlg/CColorPicker/#ff0000"});
    EXPECT_EQ(mapper.Terminate(), 0);
    CTestProject rescued;
    ASSERT_TRUE(rescued.project.files.Open(mapper.Home() + "/Evening~.ol4").ok);
    const CMatrixScene &made = rescued.Scene(rescued.project.content.scenes.Count() - 1);
    EXPECT_EQ(made.layers.front()->type, EffectType::Text);
}

TEST_F(MapperProgram, APatchThatIsBeingDrawnOutlivesTheScreen) {
    WriteRedProject("Wall.ol4");
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    mapper.Start({"Wall.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Wall"), 0u);
    mapper.Press("CDockMatrixViewWnd/Add");
    // The tabs move the focus on, so 3 goes into the first box and 2 into the next one.
    mapper.Enter("CDmxPatchDlg/columns/QSpinBox", "3\t2\t");
    mapper.Press("CDmxPatchDlg/columns/QSpinBox");  // the keys have arrived
    mapper.TerminateWithScreen(0);
    CTestProject rescued;
    ASSERT_TRUE(rescued.project.files.Open(mapper.Home() + "/Wall~.ol4").ok);
    // One matrix from the project and the one whose dialog was never confirmed.
    EXPECT_EQ(rescued.project.Layout().matrices.Count(), 2);
}
