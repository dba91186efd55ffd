/*
 * Switches scenes at random from the desk's keys and from two remotes whose links lose datagrams,
 * then compares what each remote shows with what is on the wire. Each round of twelve deeds is
 * followed by a pause, in which lost news can be made good, before all three must agree. The wire
 * counts as the truth, and the remotes are measured against it.
 */
#include <QElapsedTimer>
#include <QRandomGenerator>
#include <QThread>

#include "tests/harness/lossy_cable.h"
#include "tests/harness/wire.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr int kLevel = 200, kChannels = 8;  // of a fixture
constexpr int kLongestPingMs = 5000;        // Quorbel's
const QStringList kScenes = {"Warm", "Cold", "Fog", "Strobe"};

/// Each scene lights a lamp of its own, and the second ends all others.
void FillShow(ShowBuilder &desk) {
    for (int i = 0; i < kScenes.size(); ++i) {
        CScene &scene = desk.AddScene(kScenes[i]);
        // Lamps stand eight channels apart, so the scenes are read at channels 0, 8, 16 and 24.
        desk.AddStep(scene, 0, 1000, {{desk.AddFixture(GenericProfile::Rgb, 0, i * kChannels), {kLevel, 0, 0}}});
        scene.triggers[CScene::StartTrigger].SetShortCut(QStringLiteral("F%1").arg(5 + i));
        // With "Cold" one deed changes several scenes: if "Warm" and "Fog" play, channels 0 and 16
        // fall while 8 rises, and a remote has to learn all of it.
        scene.release = i == 1 ? Release::All : Release::Nothing;
    }
}

}  // namespace

/// Every fifth datagram is lost between the desk and either remote, while scenes are switched on all sides.
TEST(RemotesOnABadNetwork, ShowWhatTheStageDoes) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    CSorvaneProgram sorvane;
    CQuorbelProgram panel;
    // The cables are in place before the programs start, so their first exchange with the desk
    // suffers losses too.
    const CLossyCable toSorvane(sorvane.Address()), toPanel(panel.Address());
    sorvane.StartSorvane();
    panel.StartPanel();
    ASSERT_TRUE(sorvane.Shows(kScenes[0], false) && panel.Shows(kScenes[0], false));

    QString seen;
    const auto agree = [&] {
        // Cleared at each try, so that a failure reports the last disagreement only.
        seen.clear();
        for (int i = 0; i < kScenes.size(); ++i) {
            // Only the full 200 counts as playing; any level on the way there or back doesn't.
            const bool isPlaying = wire.History(i * kChannels).back() == kLevel;
            const bool isRight = sorvane.IsLit(kScenes[i]) == isPlaying && panel.IsLit(kScenes[i]) == isPlaying;
            seen += isRight ? QString() : kScenes[i] + (isPlaying ? " plays, " : " doesn't play, ");
        }
        return seen.isEmpty();
    };
    // A fixed seed repeats the same deeds and pauses in each run, though not the same timing of
    // the programs.
    QRandomGenerator random(54);
    for (int round = 0; round < 5; ++round) {
        for (int deed = 0; deed < 12; ++deed) {
            const int scene = random.bounded(kScenes.size());
            switch (random.bounded(3)) {
                case 0:
                    // The same mapping as in FillShow: scene 2, "Fog", is F7.
                    desk.Display().Key(QStringLiteral("F%1").arg(5 + scene));
                    break;
                case 1:
                    sorvane.Press(kScenes[scene]);
                    break;
                default:
                    panel.Press(kScenes[scene]);
            }
            QThread::msleep(random.bounded(300u));
        }
        // A remote that missed a change may not learn of it before the next ping, so nothing is
        // compared until the longest interval is over.
        QThread::msleep(kLongestPingMs);
        EXPECT_TRUE(QTest::qWaitFor(agree, 1000))
            << round << ": " << seen.toStdString() << sorvane.SavedPicture() << panel.SavedPicture();
    }
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}
