/*
 * Sets up one desk with a saved show for each test and lets a random user work on it while
 * simulated time moves on. SetUp writes the show, opens it through Start and gives the user two
 * callbacks: one passes time, the other tells when a save or a busy desk has to be waited for. The
 * desk's ticker is stopped once it has started, so time moves by calls of Tick. KillAndRestart
 * replaces the desk and compares what both hold, and TearDown closes it with its changes counted
 * as saved. The free functions at the end switch to a fixed page before they open something there.
 */
#pragma once

#include <gtest/gtest.h>

#include <QListWidget>
#include <QScreen>

#include "common/files/vn_file.h"
#include "common/widgets/working_copy.h"
#include "tarvik/document/show_file.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/shell/close_road.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/effect_kinds.h"
#include "tarvik/windows/pages/page_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tests/common/support/difference.h"
#include "tests/common/support/playground.h"
#include "tests/common/support/random_user.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

constexpr int kTickMs = 25;
constexpr int kScenes = 6;

/// A whole desk with a show that has something for each window.
struct DeskEvening : testing::Test {
    void SetUp() override {
        playground.Reset();
        WriteGenericProfiles("Profiles");
        QImage picture(8, 8, QImage::Format_RGB32);
        picture.fill(Qt::red);
        picture.save("Red.png");
        WriteShow();
        Start(show);
        user = std::make_unique<CRandomUser>(*desk, playground.Path());
        user->meanwhile = [this] { LetTimePass(); };
        // A save that has come to a file or message box is left out, since there it is the user
        // who has to answer. A busy desk counts with or without a box.
        user->waitsForFile = [this] { return (desk->file.IsSaving() && !AsksWhere()) || desk->state.busy; };
    }

    // An empty path leaves the choice to the stored settings, which is how KillAndRestart gets its
    // show back after it has set openAtStart.
    void Start(const QString &fileToOpen = {}) {
        desk = std::make_unique<Tarvik>(fileToOpen);
        desk->options.wizard.showStartPage = desk->options.wizard.showDevicesPage = false;
        desk->startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([this] { return bool(desk->state.started); }, 60000));
        desk->ticker.Stop();  // or a time line may reach its end on a slow machine
        ASSERT_TRUE(QTest::qWaitFor([this] { return desk->width() == desk->screen()->size().width(); }, 60000));
    }

    /// A save of triggers that have no file yet waits for the user.
    static bool AsksWhere() {
        const QWidget *front = QApplication::activeModalWidget();
        // qobject_cast gives null for a null pointer too, so without a modal window the answer is
        // false.
        return qobject_cast<const QFileDialog *>(front) || qobject_cast<const QMessageBox *>(front);
    }

    /// The desk has saved by itself, as it does all the time. Then it is gone, whatever is open, and starts again.
    void KillAndRestart() {
        CBoxAnswers boxes;
        desk->options.autoSave = desk->options.lastShow.openAtStart = true;
        desk->options.nbUniverses = desk->document.UniverseCount();  // else each scene would get more of them
        const bool hasFile = !desk->state.showPath.isEmpty();
        if (hasFile) {
            desk->file.Wait();  // it may still write what the user saved
            // The Wait after it lets this save end as well, before the changes are checked and a
            // new desk reads the file.
            desk->AutoSave();
            desk->file.Wait();
            EXPECT_FALSE(desk->state.showChanges.HasUnsaved());
        }
        // The desk is destroyed below without close(), so its settings are stored by hand. The
        // next desk needs them to find the last show.
        CCloseRoad(*desk).StoreSettings();
        desk->options.Keep(desk->settingsKeeper);
        const QByteArray made = WhatWasMade();
        // The user refers to this desk, so it lets go before the desk is destroyed and comes back
        // to the new one.
        user->LetGo();
        desk.reset();

        Start();
        user->ComeBack(*desk);
        if (hasFile) {
            // What plays, what windows note when they look at it, sub-groups that have lost all their fixtures, and
            // universes without a mark.
            const QRegularExpression aside(
                R"re((?s)\s*<VNPresetConfigs/>|\s*<(VNPresetConfigs|VNPlayingEffects)>.*?</\1>)re"
                R"re(| VNPause="."(?= VNBlOut))re"  // which a scene at its end sets, too
                R"re(|\s*<VNSubGroups [^>]*>|\s*<VNSubGroup (?![^>]*VNBeams)[^>]*(/>|(?<!/)>.*?</VNSubGroup>))re"
                R"re(|\s*<VNActivUniverse [^>]*VNActivBuffer="0*"[^>]*>)re"
                R"re(|\s*</\w+>|/(?=>))re"  // an element that held nothing else
                R"re(| VN(Playing(Scene|Order)|TL(CurTime|ZoomPos|ByHand)|TBOff)="[^"]*")re"
                R"re(| VN(Scroll.|Pos.|SceneDrawImageBack)="[^"]*")re");
            // An empty result means that nothing differs but what the pattern covers, such as an
            // attribute VNPosX="12" with the blank before it.
            EXPECT_EQ(FirstDifference(made, WhatWasMade(), aside).toStdString(), "");
        }
    }

    // Built from the model in memory, not read from the file, so that the two desks themselves are
    // compared.
    QByteArray WhatWasMade() {
        return BuildShowDocument(desk->document, [] {}).file->GetXml(0);
    }

    void TearDown() override {
        // The user goes first, as it refers to the desk. Locks and unsaved changes are cleared
        // after that, so that close() doesn't depend on what a test has left behind.
        user.reset();
        desk->options.lockFlags = {};
        desk->state.showChanges.SetSaved();
        desk->state.triggerChanges.SetSaved();
        CBoxAnswers boxes;
        boxes.LeaveAll();
        EXPECT_TRUE(desk->close());
    }

    virtual void WriteShow() {
        ShowBuilder made;
        const std::vector<CFixture *> pars = made.AddFixtures(GenericProfile::Rgb, 20);
        // The first 4 of the 20 stay single and the other 16 go into the matrix, so Select finds
        // fixtures for both of its cases.
        made.AddMatrix({pars.begin() + 4, pars.end()}, 4);
        made.AddFixture(GenericProfile::MovingHead, 0, 100);
        made.AddFixture(GenericProfile::MovingHead, 0, 130);
        made.AddFixture(GenericProfile::Scanner, 0, 160);
        made.AddFixture(GenericProfile::Rgbw, 1, 0);
        for (int i = 0; i < kScenes; ++i) {
            CScene &scene = made.AddScene(QStringLiteral("Scene %1").arg(i), i / 4);
            // Evaluated as (i % 2) * 700: scenes 0, 2 and 4 don't fade, scenes 1, 3 and 5 get 700
            // both ways.
            scene.fadeIn = scene.fadeOut = i % 2 * 700;
            for (size_t step = 0; step < 3; ++step) {
                // Each scene starts one fixture further on. Scene 2 uses fixtures 2 to 4 and so
                // reaches into the matrix, scene 5 uses 5 to 7.
                made.AddStep(scene, 200, 300, {{*pars[step + size_t(i)], {255, quint8(i * 40), 9}}});
            }
            CTriggerSet &set = scene.triggers[CScene::StartTrigger];
            // Key, note and text all follow from the index: scene 2 starts with C, note 2 or "go
            // 2". LetTimePass relies on this for the notes and texts it sends.
            set.SetShortCut(QString(QChar('A' + i)));
            set.midiIn.kind = CMidiTrigger::Note;
            set.midiIn.number = quint8(i);
            set.rs232In = QStringLiteral("go %1").arg(i);
        }
        made.show.saver.Save(show, {}, {});
        ASSERT_TRUE(made.show.saver.Wait().ok);
    }

    void LetTimePass() {
        if (desk->state.busy) {
            return;
        }
        // Four ticks of 25 ms make 100 ms for each call.
        for (int tick = 0; tick < 4; ++tick) {
            desk->ticker.Tick(kTickMs);
        }
        const int scene = user->Random(kScenes);
        if (const int source = user->Random(20); source == 0) {
            emit desk->midiIn.noteOn(0, uchar(scene), 100);
        } else if (source == 1) {
            desk->triggerSources.Text(QStringLiteral("go %1").arg(scene));
        }
    }

    /// The matrix, or all that is no part of it.
    void Select(bool matrix) {
        SelectIf([matrix](const CFixture &fixture) { return (fixture.matrixId >= 0) == matrix; });
    }

    // The function is asked twice for each fixture and has to give the same answer both times.
    // Cells of unwanted fixtures are deselected too, and since the model is changed directly, the
    // selection and the views have to be told at the end.
    void SelectIf(const std::function<bool(const CFixture &)> &isWanted) {
        CGroup &group = *desk->document.Content().currentGroup;
        group.selectedFixtures.clear();
        group.selectedMatrices.clear();
        for (CFixture *fixture : qAsConst(group.fixtures)) {
            fixture->SelectAllCells(isWanted(*fixture));
            if (isWanted(*fixture)) {
                group.Select(*fixture);
            }
        }
        desk->document.selection.OnSelectionChanged();
        desk->ViewsOutdated(View::Selection);
    }

    void Run(Command command) { desk->commands[command].trigger(); }

    void ShowTool(CToolTabs::Tool tool) {
        desk->options.windowParams.currentTab = tool;
        desk->tools->RestoreFront();
    }

    const QString show = playground.Path() + "/Show.ol3";
    std::unique_ptr<Tarvik> desk;
    std::unique_ptr<CRandomUser> user;
    // AddEffect takes it modulo the number of effect kinds, so it may run past the end of the
    // table.
    int round = 0;
};

/// Of another kind in each round.
inline void AddEffect(DeskEvening &evening) {
    const EffectKind &kind = kStepEffectKinds[size_t(evening.round) % kStepEffectKinds.size()];
    evening.desk->file.OpenFirst(evening.show);  // ends the last editor
    evening.Select(false);
    if (!SuitsSelection(kind.type)) {
        evening.Select(true);
    }
    evening.desk->windows.pages->SetCurrentPage(0);
    evening.Run(Command::AddScene);
    // The effect is found by its translated name in a tool tip. Hidden lists are passed over, as a
    // click needs a visible row.
    for (auto *list : evening.user->Find("CPagesWnd")->findChildren<QListWidget *>()) {
        for (int row = 0; list->isVisible() && row < list->count(); ++row) {
            if (list->item(row)->toolTip() == Translate(kind.name)) {
                return QTest::mouseClick(list->viewport(), Qt::LeftButton, {},
                                         list->visualItemRect(list->item(row)).center());
            }
        }
    }
}

inline void AddTriggerButton(DeskEvening &evening) {
    evening.desk->windows.pages->SetCurrentPage(1);
    evening.Run(Command::AddTrigger);
    // The new button is expected at the end of the page. Without buttons the index is -1 and no
    // editor is asked for.
    const int last = evening.desk->document.Content().currentPage->buttons.Count() - 1;
    if (last >= 0) {
        emit evening.desk->findChild<CPageWnd *>()->editWanted({PageButton::Command, 0, last, {}});
    }
}

inline void EditScene(DeskEvening &evening) {
    // Page 1 here is the one that tests reach as Content().pages.At(0).
    evening.desk->windows.pages->SetCurrentPage(1);
    evening.desk->windows.pages->EditScene(0);
}
