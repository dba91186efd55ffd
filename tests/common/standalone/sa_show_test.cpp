#include "common/standalone/sa_show.h"

#include <gtest/gtest.h>

#include "common/standalone/sa_config.h"
#include "common/triggers/sa_time_trigger.h"

TEST(SaShow, ConfigurationsComeBackFromTheInterface) {
    CSaConfig config;
    config.universes = {0, -1, -1, -1};  // an input has none
    config.channelCounts = {512, 100, 0, 0};
    config.ioMode = 2;
    config.mergeInOut = config.msLtp = config.displayOff = config.summerTime = config.slave = true;
    SaOptions options;
    ApplySaConfig(config, true, 256, options);
    EXPECT_EQ(options.channels, (std::array<int, 2>{256, 100}));
    EXPECT_TRUE(options.merge && options.ltp && options.displayOff && options.summerTime && options.slave);

    CSaConfig read;
    read.universes[1] = 3;
    ReadSaConfig(options, true, false, read);
    EXPECT_TRUE(read.mergeInOut && read.msLtp && read.displayOff && read.summerTime && read.slave);
    EXPECT_EQ(read.ioMode, 2);
    EXPECT_EQ(read.universes[1], 3);
    options.portConfig = 1;
    ReadSaConfig(options, true, true, read);
    EXPECT_EQ(read.ioMode, 0);
    options.isBlank = true;
    ReadSaConfig(options, true, false, read);
    EXPECT_FALSE(read.mergeInOut || read.slave);
    EXPECT_EQ(read.universes[1], -1);

    config.ioMode = 0;
    ApplySaConfig(config, false, 512, options);
    EXPECT_EQ(options.channels, (std::array<int, 2>{512, 0}));
    EXPECT_FALSE(options.merge || options.ltp || options.displayOff);
    EXPECT_TRUE(options.summerTime);
}

TEST(SaShow, TriggersAreTakenOverAsFarAsTheyHold) {
    CSaTimeTrigger trigger;
    trigger.button = 79;
    trigger.contact = 126;
    trigger.dmxInLevel = 9;  // without a channel
    trigger.startDate = trigger.endDate = QDate(2024, 3, 5);
    trigger.startTime = trigger.endTime = QTime(14, 30);
    trigger.startLightValue = 7;
    trigger.months[2] = true;
    const struct {
        bool hasStart, hasEnd, repeat, releaseTime;
        bool start, endDate, endTime, days;
    } cases[] = {
        {false, true, true, true, false, false, false, false}, {true, false, false, true, true, false, false, false},
        {true, true, false, false, true, true, true, false},   {true, true, true, false, true, true, false, true},
        {true, false, true, true, true, false, true, true},
    };
    for (const auto &test : cases) {
        trigger.hasStart = test.hasStart;
        trigger.hasEnd = test.hasEnd;
        trigger.repeat = test.repeat;
        trigger.releaseTime = test.releaseTime;
        SaScene scene;
        SetSaTrigger(trigger, scene);
        EXPECT_EQ(scene.trigger.button, 80);
        EXPECT_EQ(scene.trigger.contact, 127);
        EXPECT_EQ(scene.trigger.dmxInput, 0);
        EXPECT_EQ(scene.repeats, test.repeat);
        EXPECT_EQ(scene.trigger.startDate.isValid() && scene.trigger.startTime.isValid(), test.start);
        EXPECT_EQ(scene.trigger.endDate.isValid(), test.endDate);
        EXPECT_EQ(scene.trigger.endTime.isValid(), test.endTime);
        EXPECT_EQ(scene.trigger.dayStop, test.days ? 30 : -1);
        EXPECT_EQ(scene.trigger.startLight, test.days ? 7 : 0);
    }
}
