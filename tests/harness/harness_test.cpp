/*
 * Runs the Sample program through the harness itself: typed keys must come out as printed text,
 * the screen must be readable, and a port shared by two programs and the test must work. The tests
 * wait for output before they type, because keys sent earlier could miss a program that is still
 * starting.
 */
#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include <QUdpSocket>

#include "tests/harness/network.h"
#include "tests/harness/program.h"

TEST(Harness, KeysReachTheProgramAndItsScreenCanBeSeen) {
    CProgramUnderTest program("Sample", SAMPLE_DIR);
    program.Start();
    ASSERT_NE(program.WaitForWindow("Sample"), 0u);
    ASSERT_TRUE(program.WaitForOutput("port taken"));
    program.Display().Click({900, 500});
    program.Display().Type("Green [1]");
    EXPECT_TRUE(program.WaitForOutput("text Green \\[1\\]")) << program.Output().toStdString();

    const QImage picture = program.Display().Picture();
    EXPECT_EQ(picture.size(), QSize(1920, 1080));
    // This pixel lies 20 from the right and lower edges of the screen, which a window of ordinary
    // size wouldn't cover.
    EXPECT_EQ(picture.pixelColor(1900, 1060), QColor("#204060")) << "the window isn't maximised";
    EXPECT_EQ(program.Close(), 0);
}

TEST(Harness, ProgramFolderStaysFromStartToStart) {
    CProgramUnderTest program("Sample", SAMPLE_DIR);
    for (const char *start : {"start first", "start again"}) {
        program.Start();
        EXPECT_TRUE(program.WaitForOutput(start));
        ASSERT_NE(program.WaitForWindow(), 0u);
        EXPECT_EQ(program.Close(), 0);
    }
}

TEST(Harness, ProgramsWithOnePortReachEachOtherAndTheTest) {
    QUdpSocket device;
    // The test takes the port in its own namespace, so it can play a device beside both programs.
    ASSERT_TRUE(device.bind(QHostAddress::AnyIPv4, 8093));
    CProgramUnderTest one("Sample", SAMPLE_DIR), two("Sample", SAMPLE_DIR);
    for (CProgramUnderTest *program : {&one, &two}) {
        program->Start();
        ASSERT_TRUE(program->WaitForOutput("port taken"));
        ASSERT_NE(program->WaitForWindow(), 0u);
    }
    one.Display().Type("call");
    EXPECT_TRUE(two.WaitForOutput("hello from " + one.Address()));
    EXPECT_TRUE(device.waitForReadyRead(10000));
    device.writeDatagram("answer", QHostAddress(two.Address()), 8093);
    EXPECT_TRUE(two.WaitForOutput("answer from " + TestNetwork::kTestAddress));
}

TEST(Harness, CrashesAndWrongConnectionsFailTheTest) {
    for (const char *word : {"crash", "complain"}) {
        // Passes only when the block yields exactly one non-fatal failure whose message contains
        // the word. The program lives inside the block, so what its destructor reports counts too.
        EXPECT_NONFATAL_FAILURE(
            {
                CProgramUnderTest program("Sample", SAMPLE_DIR);
                program.Start();
                program.WaitForWindow();
                program.Display().Type(word);
                program.WaitForOutput(QStringLiteral("text %1").arg(word));
                program.Close();
            },
            word);
    }
}
