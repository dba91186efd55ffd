/*
 * Runs a real CTimeLineWnd on a show built in memory, with a small desk taking the place of the
 * main window. A test fills the record through AddBlock, AddMedia and AddMarker, calls Open, moves
 * time on with Tick or RunTo, and reads the outcome as short texts from Light and Blocks. The desk
 * passes scene events on to the windows added to it, so the time line takes part only once Open
 * has added it.
 */
#pragma once

#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <QTest>

#include "common/base/texts.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "tarvik/model/timeline/scene_time_block.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/timeline/time_line_wnd.h"
#include "tests/tarvik/support/show_builder.h"

/// The main window, as far as the time line needs it.
class CTimeLineDesk : public CDesk, public CMainWnd, public UserLock, public Releases {
public:
    void SceneStarted(CPage &page, CScene &scene) override {
        // Noted before the windows are told, so the order of starts can be read here even while no
        // window has been added.
        started << scene.name;
        windows.ForEach(&CDeskWindow::SceneStarted, page, scene);
    }
    void SceneEnding(CPage &page, CScene &scene) override { windows.ForEach(&CDeskWindow::SceneEnding, page, scene); }
    void SceneGone(CScene &scene) override { windows.ForEach(&CDeskWindow::SceneGone, scene); }

    CDeskWindows &Windows() override { return windows; }
    Releases &Release() override { return *this; }
    void ReleaseScenes() override { GetShow()->pages.ReleaseScenes(); }
    UserLock &Lock() override { return *this; }
    bool IsLocked(int feature) const override { return locked.contains(feature); }
    bool CheckLock(int feature) override {
        // Counts refusals only: the bool adds 1 for a locked feature and 0 for a free one.
        // IsLocked alone leaves the count as it is.
        questions += IsLocked(feature);
        return !IsLocked(feature);
    }

    CDeskWindows windows;
    QStringList started;
    QVector<int> locked;
    int questions = 0;

private:
    // Declared last, so it is built when the other members exist and goes before they do.
    CPublishedMainWnd published{*this};
};

/// A show with the scenes Red, Green and Blue, each for its channel, and a time line of a minute. Its record is filled
/// before Open.
class TimeLineWindow : public testing::Test {
protected:
    TimeLineWindow() {
        LoadTranslations(":/Tarvik/Resources/");
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
        for (const auto &[scene, name, levels] : {std::tuple(&red, "Red", std::vector<quint8>{255, 0, 0}),
                                                  std::tuple(&green, "Green", std::vector<quint8>{0, 255, 0}),
                                                  std::tuple(&blue, "Blue", std::vector<quint8>{0, 0, 255})}) {
            *scene = &show.AddScene(name);
            show.AddStep(**scene, 0, 1000, {{par, levels}});
        }
        // Record returns the first time line by reference, so there has to be one before the next
        // lines use it.
        Set().timeLines.assign(1, {});
        Record().length = 60000;
        // AddBlock indexes the tracks without a check, so its line may be 0 or 1 unless a test
        // adds more.
        Record().tracks.resize(2);
    }
    ~TimeLineWindow() override {
        // Members go only after this body. Without the reset the window would still exist when the
        // theme is taken away.
        window.reset();
        SetTheme(nullptr);
    }

    CTimeLineSet &Set() { return show.show.Content().timeLineSet; }
    CTimeLineData &Record() { return Set().timeLines[0]; }
    void AddBlock(CScene *scene, int start, int length, int line = 0) {
        CTimeBlockData &block = Record().tracks[size_t(line)].blocks.emplace_back();
        block.page = &show.Page();
        block.scene = scene;
        block.start = start;
        block.length = length;
    }
    void AddMedia(int kind, const QString &file, int start, int length = -1) {
        // Only the last track is compared. A first file of a new kind opens track 2, the next of
        // that kind joins it, another kind opens track 3, and the first kind again opens track 4.
        if (Record().tracks.back().kind != kind) {
            Record().tracks.push_back({"Media", kind, 1, true, true, {}});
        }
        CTimeBlockData &block = Record().tracks.back().blocks.emplace_back();
        block.media.file = file;
        block.start = start;
        block.length = length;
    }
    CTimeMarkerData &AddMarker(int ms, bool pauses) {
        CTimeMarkerData &marker = Record().markers.emplace_back();
        marker.time = ms;
        marker.pause = pauses;
        return marker;
    }

    void Open() {
        window = std::make_unique<CTimeLineWnd>();
        desk.windows.Add(*window);
        desk.windows.timeLine = window.get();
        window->resize(1400, 400);
        window->show();
        // A timeout is noted as a failure, but the function goes on, as EXPECT doesn't return.
        EXPECT_TRUE(QTest::qWaitForWindowExposed(window.get(), 60000));
        window->ShowLoaded();
    }
    TimeLineParts &Parts() { return window->Pane().parts; }
    CTransport &Transport() { return Parts().transport; }
    CLineEditor &Editor() { return Parts().editor; }

    void Tick(int ms = 25) {
        // The time line moves first, so what it starts in this step is there when the show ticks.
        window->AdvanceTime(ms, false);
        show.Tick(ms);
    }
    /// Or until it pauses or stops.
    void RunTo(int ms) {
        // The position is looked at between ticks, so it can end past ms: with 25 ms gained per
        // tick, RunTo(1010) from 0 ends at 1025. A transport that doesn't run is left alone.
        while (Transport().IsRunning() && Transport().Position() < ms) {
            Tick();
        }
    }
    /// Saves the show and opens it again, also with time code on.
    void Restart(bool followsTimeCode = false) {
        const QTemporaryDir folder;
        const QString file = folder.filePath("show.ol3");
        window->StoreView();
        show.show.saver.Save(file, {}, {});
        // The file has to be complete before it is loaded below. A failed ASSERT leaves this
        // function only, and the test goes on.
        ASSERT_TRUE(show.show.saver.Wait().ok);
        show.options.midiTimeCode.in = followsTimeCode;
        ASSERT_TRUE(show.show.LoadFromFile(file, [this] { window->ShowClosing(); }).ok);
        // The same window is used again. The pointers red, green and blue are not set anew, so
        // they still hold what the constructor stored.
        window->ShowLoaded();
        show.show.StartSavedScenes();
    }
    /// "R", "GB" ...
    std::string Light() {
        std::string light;
        for (int channel = 0; channel < 3; ++channel) {
            // Every level but 0 counts as light: 255, 0, 10 gives "RB", and a dark output gives an
            // empty text.
            light += show.Output(0, channel) ? std::string(1, "RGB"[channel]) : "";
        }
        return light;
    }
    /// "Red 0-2000, Blue 4000-5000"
    std::string Blocks(int line) {
        QStringList blocks;
        for (const auto &block : Editor().Lines()[size_t(line)]->blocks) {
            // Only the part of the label behind the last " - " is kept; a label without one stays
            // whole.
            blocks << QString("%1 %2-%3").arg(block->label.section(" - ", -1)).arg(block->start).arg(block->stop);
        }
        return blocks.join(", ").toStdString();
    }

    ShowBuilder show;
    CTimeLineDesk desk;
    // Takes references to the show, its options and the desk, so it has to be declared after them.
    CPublished published{show.show, show.options, desk};
    CScene *red = nullptr, *green = nullptr, *blue = nullptr;
    std::unique_ptr<CTimeLineWnd> window;
};
