#include <gtest/gtest.h>

#include <QCoreApplication>

#include "grelmo/effects/broadcast/chroma_broadcast.h"
#include "grelmo/effects/broadcast/chroma_broadcast_effect.h"
#include "tests/grelmo/support/effects.h"

TEST(Broadcast, TheLibraryIsBoundOnceAndItsColoursRunAlongTheRows) {
    EXPECT_EQ(CChromaBroadcast().LoadChromaBroadcast({}, ChromaBroadcastCallback), CChromaBroadcast::kNotFound);
    CChromaBroadcastEffect effect;
    effect.InitSize(3, 2);
    effect.Play(25);
    EXPECT_EQ(qAlpha(effect.image.pixel(0, 0)), 0);

    CChromaBroadcast broadcast({"/nowhere", QCoreApplication::applicationDirPath() + "/broadcast"});
    qputenv("BROADCAST_REFUSES", "1");
    EXPECT_EQ(broadcast.LoadChromaBroadcast({}, ChromaBroadcastCallback), CChromaBroadcast::kRefused);
    EXPECT_EQ(broadcast.UnloadChromaBroadcast(), CChromaBroadcast::kNotLoaded);
    qunsetenv("BROADCAST_REFUSES");
    EXPECT_TRUE(broadcast.Start());
    EXPECT_TRUE(broadcast.Start());
    EXPECT_EQ(broadcast.UnloadChromaBroadcast(), CChromaBroadcast::kDone);
    EXPECT_EQ(qgetenv("BROADCAST_CALLS"), "Init Init Register UnRegister UnInit ");

    effect.Play(25);
    EXPECT_EQ(Letters(effect.image, {Qt::red, Qt::green, Qt::blue, QColor(1, 2, 3), Qt::white}), "012 340");
}
