/*
 * Checks what an options store keeps in its ini file. The fixture puts a store on a temporary
 * folder: Write lays raw lines there, Load takes them in, and Saved has the store write the file
 * and hands back its lines. Expectations compare whole lines, so the order of fields and their
 * separators count as much as the values. Where a value has to come from the file and not from
 * memory, a second store is opened on the same folder.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "common/base/texts.h"
#include "grelmo/project/settings/options_store.h"

namespace {

struct Settings : testing::Test {
    // WriteOnly empties the file first, so what is written replaces all former lines. The file
    // closes as it goes out of scope, which flushes it before a Load.
    void Write(const QByteArray &lines) {
        QFile file(folder.filePath("Grelmo.ini"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(lines);
    }

    /// The lines that the store saves.
    QStringList Saved() {
        // EXPECT and not ASSERT, since gtest's ASSERT needs a function that returns nothing.
        EXPECT_TRUE(store.Save());
        QFile file(folder.filePath("Grelmo.ini"));
        file.open(QIODevice::ReadOnly);
        return QString::fromUtf8(file.readAll()).split('\n');
    }

    // The language is set by a free function and outlives the fixture, so it goes back to 0 before
    // the next test.
    void TearDown() override { SetLanguage(0); }

    // Has to stand before the store, which is built from its path and has to be gone before the
    // folder is deleted.
    QTemporaryDir folder;
    COptionsStore store{folder.path()};
};

}  // namespace

TEST_F(Settings, AFreshProgramWritesItsDefaults) {
    // Nothing was loaded, so these lines come from the store's own initial values.
    const QStringList lines = Saved();
    for (const char *line :
         {"Geometry=0;0;0;0", "Wizard=1|1|0|0|0", "Unicast=0", "LastShow=1|", "DmxMode=1|1|0", "ArtNetConfig=25|0|0|0",
          "ArtInConfig=0|Grelmo|Tavron - Grelmo|0|1|0", "sACNConfig=25|100|0|2.0.0.11", "sACNInConfig=0|1|0|0",
          "IpConfig=|||", "BpmOpt=0|1|1|0|200|100|860|60|50|0", "ViewParams=1000|0|0|1", "LockOptions=|0|0|0|0|0|0|0|0",
          "SaModes=0|1|2|3|4|5|6|1|1|1|1|0|0|0|0", "VideoOutputParams="}) {
        // The whole line has to match: "VideoOutputParams=" fails as soon as anything follows the
        // equals sign.
        EXPECT_TRUE(lines.contains(line)) << line;
    }
    EXPECT_TRUE(lines.filter(QRegExp("^Devices")).isEmpty());
}

TEST_F(Settings, WhatIsReadIsWrittenAgain) {
    // The values differ from the defaults, such as Wizard=0|1|1|1|1 against 1|1|0|0|0, so a line
    // that Load passes over comes back changed.
    const QStringList lines{"Geometry=10;20;800;600",
                            "Language=2",
                            "Wizard=0|1|1|1|1",
                            "Unicast=1|10.0.0.7|10.0.0.8",
                            "LastShow=0|/a.ol4|/a.ol4|/b.ol4",
                            "DmxMode=0|0|1",
                            "ArtInConfig=1|In|Long|3|2|7;9",
                            "sACNConfig=40|150|1|10.0.0.9",
                            "sACNMulticast=0",
                            "sACNCid={01234567-89ab-4def-8123-456789abcdef}",
                            "sACNInConfig=1|0|5|200",
                            "IpConfig=1.1.1.1|2.2.2.2|3.3.3.3|4.4.4.4",
                            "MidiInConfig=Pad|0|Keys|1",
                            "DevicesOpen=A12|0",
                            "SerialPorts=ttyUSB0|0",
                            "DevicesConfig=77;0;2;1;0;1;2;2;0;2;1;3;512;3;2;254;0;4",
                            "SaModes=6|255|2|3|4|5|0|0|1|0|1|0|1|0|1",
                            "VideoOutputParams=1;0;1;5;6;70;80;2|0;1;0;0;0;0;0;1"};
    Write(lines.join('\n').toUtf8());
    store.Load();
    EXPECT_EQ(store.dmx.sacnOut.priority, 150);
    // Behind the two leading fields 77;0 come four for each port, so port 3 is 2;254;0;4 and its
    // universe 254.
    EXPECT_EQ(store.deviceConfigs.at(0).ports[3].universe, 254);
    EXPECT_EQ(store.VideoOutput(0).rect, QRect(5, 6, 70, 80));
    // The text holds the '|' that also separates fields in the file, so it has to come back in one
    // piece.
    store.audioDevices.input = "Line | 1";
    store.transitionTriggers.pause.rs232In = "a#b|c";
    store.SetLockPassword("backstage");

    const QStringList saved = Saved();
    for (const QString &line : lines) {
        EXPECT_TRUE(saved.contains(line)) << line.toStdString();
    }
    // No line may show the password as typed, yet the second store below has to accept it.
    EXPECT_TRUE(saved.filter("backstage").isEmpty());
    COptionsStore again(folder.path());
    again.Load();
    EXPECT_EQ(again.audioDevices.input, "Line | 1");
    EXPECT_EQ(again.transitionTriggers.pause.rs232In, "a#b|c");
    EXPECT_TRUE(again.transitionTriggers.slider.valueTrigger);
    EXPECT_TRUE(again.CheckLockPassword("backstage"));
}

TEST_F(Settings, TheOutputOfAllMatricesIsBehindTheOthersInOlderOnes) {
    // Nothing here says whether the second entry belongs to a second matrix or to the output of
    // all. With 2, both entries are taken by matrices, so the whole output must be a new one. With
    // 1, the second entry is the whole output.
    Write("VideoOutputParams=0;1;1;5;6;70;80;0|0;1;1;90;6;70;80;0");
    store.Load();
    Saved();
    COptionsStore ofTwoMatrices(folder.path());
    ofTwoMatrices.Load();
    EXPECT_FALSE(ofTwoMatrices.WholeOutput(2).maximized) << "it would cover the second one";
    store.Load();
    EXPECT_EQ(store.WholeOutput(1).rect, QRect(90, 6, 70, 80));
    // Now the file is saved after the whole output was asked for, so its place is settled and it
    // keeps its rect even with 2.
    Saved();
    store.Load();
    EXPECT_EQ(store.WholeOutput(2).rect, QRect(90, 6, 70, 80)) << "whatever is added";
}

TEST_F(Settings, DamagedLinesChangeNothingAndNumbersStayInRange) {
    // Too few fields leave the default, as in DmxMode. Numbers beyond their range are cut: 99 to
    // 15, 255 to 200, 40 to 16 and -4 to 0. The lone 5 behind a 2 gives way to 0;1.
    Write(
        "DmxMode=0|0\nLanguage=15\nArtInConfig=1|a|b|99|2|5\nsACNConfig=0|255|0|x\nNbDmxRows=40\nsACNCid=none\n"
        "sACNInConfig=1|1|-4|-1\nVideoOutputParams=1;2|0;0;0;0;0;0;0;9\n");
    store.Load();
    EXPECT_FALSE(store.languageFound);
    // "none" is no identifier, so the store has to have one of its own.
    EXPECT_FALSE(store.sacnSource.isNull());
    const QStringList saved = Saved();
    for (const char *line : {"DmxMode=1|1|0", "ArtInConfig=1|a|b|15|2|0;1", "sACNConfig=1|200|0|x", "NbDmxRows=16",
                             "sACNInConfig=1|1|0|0", "VideoOutputParams=0;1;0;0;0;0;0;1|0;0;0;0;0;0;0;2"}) {
        EXPECT_TRUE(saved.contains(line)) << line;
    }
}

// The first two calls differ in the last flag alone, and without it the color palette takes over.
// The first flag may be false.
TEST_F(Settings, TheWhitePaletteOnlyReturnsWhereThereAreBothWhites) {
    store.colorPicker = {CAppSettings::ColorPalette, CAppSettings::WhitePalette};
    EXPECT_EQ(store.GetColorPickerMode(true, true, true), CAppSettings::WhitePalette);
    EXPECT_EQ(store.GetColorPickerMode(true, true, false), CAppSettings::ColorPalette);
    EXPECT_EQ(store.GetColorPickerMode(false, true, true), CAppSettings::WhitePalette);
}
