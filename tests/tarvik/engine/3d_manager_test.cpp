#include "tarvik/engine/3d_manager.h"

#include <gtest/gtest.h>

#include <QSignalSpy>

#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"

namespace {

struct Visualiser : testing::Test {
    // The loopback network has no broadcast address, so this manager speaks to 127.0.0.1 alone, like its user's.
    void SetUp() override { ASSERT_TRUE(manager.Open("127.0.0.1")); }
    void Say(char type) { program.Send(QByteArray(1, type), "127.0.0.1", C3DManager::kDeskPort); }

    StandIn program{"127.0.0.1", C3DManager::kVisualiserPort};
    C3DManager manager;
    std::array<quint8, 512> levels{};
};

// Undoes the shift of 85. The cast wraps round: 200 travels as 285 - 256 = 29, and 29 - 85 is 200
// again when read as quint8.
QByteArray Decode(const QByteArray &body) {
    QByteArray text = body;
    for (char &byte : text) {
        byte = char(byte - 85);
    }
    return text;
}

}  // namespace

TEST_F(Visualiser, GetsThePatchInPieces) {
    QSignalSpy asksWho(&manager, &C3DManager::sendIp), asksPatch(&manager, &C3DManager::sendPatch);
    Say(1);
    ASSERT_TRUE(asksPatch.wait());
    EXPECT_EQ(asksWho.size(), 1);
    manager.SendText(1, 7, 8);
    const QByteArray text = program.Next();
    EXPECT_EQ(text[0], 2);
    EXPECT_EQ(Decode(text.mid(1)), "127.0.0.1|1|7|8");

    manager.SendPatch({});
    // 1025 bytes make pieces of 512, 512 and 1. The empty patch before it must send nothing, or
    // the first piece read below would not be a full one.
    manager.SendPatch(QByteArray(1025, 'x'));
    const int sizes[] = {512, 512, 1};
    for (int i = 0; i < 3; ++i) {
        const QByteArray piece = program.Next();
        // The length is given because the literal holds a zero, where a plain string would end.
        EXPECT_EQ(piece.left(3), QByteArray("\x05\0", 2) + char(i));
        EXPECT_EQ(Decode(piece.mid(3)), QByteArray(sizes[i], 'x'));
    }
    EXPECT_TRUE(program.IsQuiet());
}

TEST_F(Visualiser, GetsLevelsWhileItRuns) {
    levels[511] = 200;
    manager.SendLevels(0, levels.data());
    EXPECT_TRUE(program.IsQuiet());

    QSignalSpy running(&manager, &C3DManager::runningChanged), closed(&manager, &C3DManager::close);
    Say(7);
    ASSERT_TRUE(running.wait());
    manager.SendLevels(3, levels.data());
    const QByteArray message = program.Next();
    EXPECT_EQ(message.left(2), "\x06\x03");
    EXPECT_EQ(message.size(), 514);
    // Two header bytes come first, so address 511 is found at 513.
    EXPECT_EQ(quint8(Decode(message).at(513)), 200);

    Say(3);
    ASSERT_TRUE(closed.wait());
    manager.SendLevels(3, levels.data());
    EXPECT_TRUE(program.IsQuiet());
}
