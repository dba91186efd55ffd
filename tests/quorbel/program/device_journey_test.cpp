/*
 * Runs the program against a simulated device, with a settings file that holds a password. Two
 * runs each switch a scene and then try three ways to close the window, and each way has to ask
 * for the password first. A third start checks that termination asks for nothing and that the file
 * no longer contains the password as typed.
 */
#include <QFile>

#include "tests/harness/network.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/standin/json_device.h"

TEST(QuorbelWithoutADesk, PlaysADeviceAndClosesOnlyWithItsPassword) {
    CQuorbelProgram panel;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    QFile settings(panel.Folder() + "/Quorbel.ini");
    ASSERT_TRUE(settings.open(QIODevice::WriteOnly));
    settings.write("Quorbel=1|0|1|sesame\nLiveOptions=1|1|1|1|1|2\n");
    settings.close();

    // The device outlives the first run, so the second finds the scene lit and its press turns it
    // off; the password must still be known by then.
    for (const bool isFirstStart : {true, false}) {
        panel.StartPanel();
        ASSERT_TRUE(panel.Shows("Noon", !isFirstStart));
        panel.Press("Noon");
        EXPECT_TRUE(QTest::qWaitFor([&] { return device.State().Playing(0) == (isFirstStart ? 2 : 0); }, 30000));

        const QString wrong = "wrong";
        for (const auto &[key, typed] : {std::pair("ctrl+Escape", wrong), {"alt+F4", ""}, {"Escape", "sesame"}}) {
            ASSERT_NE(panel.WaitForWindow(CQuorbelProgram::kTitle), 0u);
            panel.Display().Key(key);
            const qulonglong question = panel.WaitForWindow("^Quorbel$");
            ASSERT_NE(question, 0u) << key;
            panel.Display().Type(typed);
            panel.Display().Key("Return");
            if (typed == wrong) {
                // Waits for this very box by its id, since the one that follows has the same
                // title.
                ASSERT_TRUE(
                    QTest::qWaitFor([&] { return !panel.Display().Windows("^Quorbel$").contains(question); }, 30000));
                ASSERT_NE(panel.WaitForWindow("^Quorbel$"), 0u) << "another box says so";
                panel.Display().Key("Return");
            }
            ASSERT_TRUE(QTest::qWaitFor([&] { return !panel.Display().IsShown("^Quorbel$"); }, 30000));
        }
        ASSERT_TRUE(QTest::qWaitFor([&] { return !panel.Runs(); }, 30000));
        EXPECT_EQ(panel.Close(), 0);
    }
    panel.StartPanel();
    EXPECT_EQ(panel.Terminate(), 0) << "a system that shuts down knows no password";
    ASSERT_TRUE(settings.open(QIODevice::ReadOnly));
    EXPECT_FALSE(settings.readAll().contains("sesame"));
}
