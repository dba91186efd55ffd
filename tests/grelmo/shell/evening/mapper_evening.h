#pragma once

#include <gtest/gtest.h>

#include <QScreen>

#include "common/files/vn_file.h"
#include "grelmo/shell/close_road.h"
#include "grelmo/shell/grelmo.h"
#include "tests/common/support/difference.h"
#include "tests/common/support/playground.h"
#include "tests/common/support/random_user.h"
#include "tests/grelmo/support/test_project.h"
#include "tests/tarvik/shell/box_answers.h"

/// A whole mapper with a project that has something for each window.
struct MapperEvening : testing::Test {
    void SetUp() override {
        playground.Reset();
        QImage picture(8, 8, QImage::Format_RGB32);
        picture.fill(Qt::red);
        picture.save("Red.png");
        WriteProject();
        Start(file);
        user = std::make_unique<CRandomUser>(*mapper, playground.Path());
        user->meanwhile = [this] { LetTimePass(); };
        user->waitsForFile = [this] { return mapper->file.IsSaving(); };
    }

    void Start(const QString &fileToOpen = {}) {
        mapper = std::make_unique<Grelmo>(fileToOpen);
        mapper->options.wizard = {false, false};
        mapper->options.dmx.artNet = false;
        mapper->startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->isStarted; }, 60000));
        mapper->ticker.Stop();  // at once, or a time line that goes on plays up to its end meanwhile
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->width() == mapper->screen()->size().width(); }, 60000));
    }

    /// The mapper has saved by itself, as it does all the time. Then it is gone, whatever is open, and starts again.
    void KillAndRestart() {
        CBoxAnswers boxes;
        mapper->options.autoSave = mapper->options.lastShow.openAtStart = true;
        const bool hasFile = !mapper->file.Path().isEmpty();
        if (hasFile) {
            mapper->SetModified();  // what an editor tries out isn't counted yet
            mapper->file.Wait();    // it may still write what the user saved
            mapper->AutoSave();
            mapper->file.Wait();
            EXPECT_FALSE(mapper->state.changes.HasUnsaved());
        }
        CCloseRoad(*mapper).StoreSettings();
        mapper->options.Keep(mapper->settingsKeeper);
        const QByteArray made = WhatWasMade();
        user->LetGo();
        mapper->settingsKeeper.Stop();  // a sound input that goes lets timers act once more
        mapper.reset();

        Start();
        user->ComeBack(*mapper);
        if (hasFile) {
            // What plays, what is in view, and how a background without a picture would be shown.
            const QRegularExpression aside(
                R"re((?s)<VNPlaySelections.*</VNPlaySelections>| VN(TL(CurTime|ZoomPos)|TBOff)="[^"]*")re"
                R"re(| VNBackground="0[^"]*")re");
            EXPECT_EQ(FirstDifference(made, WhatWasMade(), aside).toStdString(), "");
        }
    }

    QByteArray WhatWasMade() {
        const QString copy = playground.Path() + "/Copy.ol4";
        mapper->project.files.SaveCopy(copy, {}, {});
        EXPECT_TRUE(mapper->project.files.Wait().ok);
        CVNFile content("2.1");
        EXPECT_TRUE(content.Load(copy) && QFile::remove(copy));
        return content.GetXml(0);
    }

    void TearDown() override {
        user.reset();
        mapper->options.LockFlag(kLockClose) = false;
        mapper->state.changes.SetSaved();
        CBoxAnswers boxes;
        boxes.LeaveAll();
        EXPECT_TRUE(mapper->close());
    }

    /// With a scene for each kind of effect.
    void WriteProject() {
        CTestProject made;
        made.AddMatrix({8, 6}, 0);
        made.AddMatrix({4, 4}, 512);
        for (int type = 0; MakeEffect(EffectType(type)); ++type) {
            CMatrixScene &scene = made.Scene(made.AddScene(QStringLiteral("Scene %1").arg(type), Qt::red));
            scene.layers.front() = MakeEffect(EffectType(type));
            scene.triggers.SetShortCut(QString(QChar('A' + type)));
        }
        made.AddTransition(300);
        made.AddSelection({{0, 0, 3, 3}, {4, 2, 2, 2}});
        made.AddSelection({{1, 1, 2, 2}}, 1);
        ASSERT_TRUE(made.project.files.SaveNow(file).ok);
    }

    void LetTimePass() {
        constexpr int kTickMs = 25;
        mapper->ticker.Tick(4 * kTickMs);
        const QChar key('A' + user->Random(26));
        if (user->Random(10) == 0) {
            mapper->HandleMessage(QStringLiteral("-") + key);
        }
    }

    const QString file = playground.Path() + "/Project.ol4";
    std::unique_ptr<Grelmo> mapper;
    std::unique_ptr<CRandomUser> user;
    int round = 0;
};
