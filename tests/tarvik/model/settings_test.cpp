/*
 * Writes settings to a temporary folder, reads them back through a second store and compares the
 * two. Change gives a setting another value and Text turns it into a string; ForEachSetting
 * applies either to the stored settings in a fixed order, so the texts of two stores can be
 * compared by index. Further tests feed single lines, old or damaged, through a load and a save
 * and look at what is written. The language is shared by the whole process and not part of a
 * store, so tests that change it have to set it back.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <type_traits>

#include "common/base/texts.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// A program folder with a settings file.
class Settings : public testing::Test {
protected:
    // The user's configuration folder is moved into the temporary one, so that a test neither
    // reads nor changes real settings. The folder is a member and exists before this body runs;
    // stores are created after it.
    Settings() { qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder.filePath("user"))); }
    ~Settings() override {
        // The language outlives the fixture and would otherwise carry over into the next test.
        SetLanguage(0);
        qunsetenv("XDG_CONFIG_HOME");
    }

    QString Path(const QString &name) const { return folder.filePath(name); }
    QByteArray Content(const QString &name) const {
        QFile file(Path(name));
        // A missing file gives the same empty result as an empty one, so tests that need the
        // difference ask QFile::exists.
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void Write(const QString &name, const QByteArray &content) const {
        QFile file(Path(name));
        // A failed ASSERT leaves only this function; the calling test goes on.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
    }

    /// What the next run writes when it finds these lines.
    QList<QByteArray> LinesAfter(const QByteArray &lines) const {
        // Replaces the whole file, so lines from an earlier call don't add to these. The result is
        // the file after saving, which shows both how a line was understood and how it is written.
        Write("Tarvik.ini", lines);
        COptionsStore store(folder.path());
        store.Load();
        EXPECT_TRUE(store.Save());
        return Content("Tarvik.ini").split('\n');
    }

    // Deletes itself with its content when the fixture is destroyed, after the destructor's body.
    const QTemporaryDir folder;
};

// --- Another value for each setting, and a text that shows it

void Change(bool &value) {
    // The overloads of Change and Text have to stand above the templates that call them: for
    // built-in types a template finds only functions declared before it.
    value = !value;
}
void Change(int &value) {
    // Moves positive numbers down and others up by one, so a value at its upper limit stays in
    // range and 0 doesn't become negative.
    value += value > 0 ? -1 : 1;
}
void Change(quint8 &value) {
    value ^= 1;
}
void Change(QRgb &value) {
    // Flips the highest and the lowest bit, so a colour that loses its alpha or is cut to fewer
    // bits on the way is noticed.
    value ^= 0x80000001;
}
void Change(QString &value) {
    // Holds the characters that separate fields, list entries and keys, a line break and a letter
    // outside ASCII. The %7C is the usual escape for the bar and must come back as these three
    // characters, not as a bar.
    value += " |;#=%7C é\n";
}
void Change(QPoint &value) {
    value += {1, 2};
}
void Change(QRect &value) {
    value = QRect(-10, 20, 300, 200);
}
void Change(QDate &value) {
    // Needs a valid date, as adding a day to an invalid one leaves it invalid and thus unchanged.
    value = value.addDays(1);
}
void Change(QVector<int> &value) {
    value = {100, 0, 300};
}
void Change(QStringList &value) {
    // The empty entry in the middle must keep its place, and the separators inside the names must
    // not split them.
    value = QStringList{"a|b.vns", "", "c;d.vns"};
}
void Change(CTriggerSet &value) {
    // The shortcut "#" is also the character that stands between trigger sets in a line, so it has
    // to be escaped. F1 is used unless it is already set.
    value.SetShortCut(value.shortCut == "F1" ? "#" : "F1");
    value.autoRelease = !value.autoRelease;
    value.midiIn.kind = CMidiTrigger::Note;
    value.midiOut.kind = CMidiTrigger::Controller;
    value.dmxIn.kind = CDmxTrigger::Level;
    value.dmxIn.channel = 511;
    value.rs232In = "go|;#";
}
void Change(std::vector<NamedSwitch> &value) {
    // An entry without a name has to survive as well.
    value = {{"Port | 1", true}, {"", false}};
}
void Change(std::vector<DeviceConfig> &value) {
    // The second device gets only a number, so the defaults of its other fields pass through the
    // file too.
    value.resize(2);
    value[0] = {7, true, {{{1, 2, 3, 4}, {5, 6, 7, 8}}}};
    value[1].deviceId = 9;
}

QString Text(const QString &value) {
    return value;
}
// Takes bool, bytes, ints and colours alike; a byte is promoted to int and so appears as a number,
// not as a character. Other types without an overload of their own fail to compile instead of
// being compared wrongly.
template <class Number, class = std::enable_if_t<std::is_arithmetic_v<Number>>>
QString Text(Number value) {
    return QString::number(value);
}
QString Text(const QPoint &value) {
    return Text(value.x()) + ',' + Text(value.y());
}
QString Text(const QRect &value) {
    return Text(value.topLeft()) + ' ' + Text(value.bottomRight());
}
QString Text(const QDate &value) {
    return value.toString(Qt::ISODate);
}
QString Text(const QStringList &value) {
    return value.join(" / ");
}
QString Text(const QVector<int> &value) {
    QStringList texts;
    for (const int number : value) {
        texts += Text(number);
    }
    return Text(texts);
}
QString Text(const CTriggerSet &value) {
    // Only what enters this text is compared, so a new field of a trigger set needs a place here
    // as well as in Change.
    return value.GetText() + Text(value.keyCode) + Text(value.autoRelease) + Text(value.midiOut.kind) + value.rs232In;
}
QString Text(const std::vector<NamedSwitch> &value) {
    QStringList texts;
    for (const NamedSwitch &entry : value) {
        texts += entry.name + Text(entry.on);
    }
    return Text(texts);
}
QString Text(const std::vector<DeviceConfig> &value) {
    QStringList texts;
    for (const DeviceConfig &config : value) {
        QVector<int> numbers{config.deviceId, config.merge};
        for (const DeviceConfig::Port &port : config.ports) {
            // Gives the same order as the settings line: number, merge, then four values for each
            // port.
            numbers << port.mode << port.universe << port.channels << port.altUniverse;
        }
        texts += Text(numbers);
    }
    return Text(texts);
}

/// Every setting that is stored, but the lists that the live panel hides.
template <class Use>
void ForEachSetting(COptionsStore &s, Use use) {
    // Calls use for one value after the other, from left to right. The values are passed by
    // reference, so Change alters the store itself. A new setting is tested only once it is listed
    // below.
    const auto all = [&use](auto &...values) { (use(values), ...); };
    const auto each = [&use](auto &list) {
        for (auto &value : list) {
            use(value);
        }
    };
    all(s.wizard.showStartPage, s.wizard.showDevicesPage, s.wizard.useUsb, s.wizard.useEthernet);
    all(s.lastShow.openAtStart, s.lastShow.recent, s.themeFont.family, s.themeFont.size, s.geometry);
    all(s.stayOnTop, s.autoSave, s.nbUniverses, s.nbChannels, s.nbDmxRows, s.ptPrecision, s.viewRender2D, s.whiteAuto);
    all(s.dmxMode, s.saTriggers);
    all(s.artNetOut.period, s.artNetOut.allUniverses, s.artNetOut.syncPacket, s.artNetOut.noRefresh);
    all(s.artNetIn.enabled, s.artNetIn.shortName, s.artNetIn.longName, s.artNetIn.subNet, s.artNetIn.portCount);
    // Each entry is a setting of its own, but the file holds just as many of them as portCount
    // says.
    each(s.artNetIn.portUniverse);
    all(s.localAddresses.devices, s.localAddresses.artNet, s.localAddresses.link3D, s.localAddresses.remoteServer);
    all(s.remoteServer.serverPort, s.remoteServer.clientPort);
    auto &w = s.wireless;
    all(w.mode, w.apSsid, w.apKeyOn, w.apKey, w.spareSsid, w.spareKey, w.ssid, w.password, w.security, w.keyType);
    all(w.dhcp, w.address, w.mask, w.gateway);
    all(s.deviceConfigs, s.devicesOpen, s.midiIn, s.midiOut, s.audioDevices.input, s.audioDevices.output);
    all(s.playerTypes.sound, s.playerTypes.video);
    auto &v = s.videoRecording;
    all(v.period, v.spare, v.stopAfterTime, v.seconds, v.stopAfterCount, v.count);
    auto &r = s.dmxRecording;
    all(r.period, r.timeAsFade, r.waitFirstChange, r.stopAfterTime, r.seconds, r.stopAfterCount, r.count);
    auto &b = s.beat;
    all(b.enabled, b.levelDisplay, b.mode, b.minBpm, b.maxBpm, b.bpm, b.threshold, b.gain);
    all(s.beatTriggers.onOff, s.beatTriggers.manual, s.beatTriggers.press, s.beatTriggers.fader);
    each(s.colorPresets);
    each(s.positionPresets);
    // The fields are listed one by one, since Change and Text have no overload for the preset
    // itself.
    for (auto &offset : s.offsetPresets) {
        all(offset.pan, offset.tilt, offset.reference);
    }
    each(s.saModes);
    each(s.saColors);
    for (auto &year : s.summerDates.years) {
        all(year.start, year.end);
    }

    for (LinkCard &link : s.linkCards) {
        all(link.address, link.chosen, link.card);
    }
    all(s.startScenes, s.startSpServer, s.sound.on, s.sound.volume);
    all(s.rs232.baudRate, s.rs232.byteSize, s.rs232.parity, s.rs232.stopBits);
    all(s.liveOptionsWindow.height, s.liveOptionsWindow.onTop, s.triggerWindowCloses);
    auto &p = s.windowParams;
    all(p.currentPage, p.currentTab, p.pagesTabs, p.fixturesTabs, p.timelineTabs, p.livePanel, p.sideBySide);
    each(s.toolWindows);
    all(s.subGroups.mode, s.subGroups.releaseMode, s.subGroups.sizes, s.subGroups.rect, s.offsetWindow);
    each(s.lockFlags);
    each(s.commandTriggers);
    all(s.midiTimeCode.in, s.midiTimeCode.out, s.midiTimeCode.rate);
}

QStringList Texts(COptionsStore &store) {
    QStringList texts;
    // One text for each value, in the order of the calls; two stores give lists that match by
    // index as long as their fixed-size lists are equally long.
    ForEachSetting(store, [&texts](const auto &value) { texts += Text(value); });
    return texts;
}

}  // namespace

TEST_F(Settings, EachComesBackFromTheFile) {
    COptionsStore first(folder.path());
    // With all 16 ports in use each port universe is written; with fewer, the changed universes
    // behind the count would be lost and the comparison would fail.
    first.artNetIn.portCount = 16;
    const QStringList defaults = Texts(first);
    ForEachSetting(first, [](auto &value) { Change(value); });
    // Change has just made it 15, so it is set back before saving.
    first.artNetIn.portCount = 16;
    first.SetLockPassword("let me | in");
    // The path isn't among the settings listed above and is checked on its own at the end.
    first.lastShow.path = "My|show.vns";
    SetLanguage(3);
    ASSERT_TRUE(first.Save());
    // Without this reset the language would still be 3 from before, and the check below would pass
    // even if Load didn't read it.
    SetLanguage(0);

    COptionsStore second(folder.path());
    second.Load();
    const QStringList written = Texts(first), read = Texts(second);
    EXPECT_EQ(read, written);
    // The loop reads both lists by index, so it must not start unless they are equally long.
    ASSERT_EQ(written.size(), defaults.size());
    // Guards the test itself: a setting that Change leaves as it was would come back equal even if
    // it were never stored. Only the port count, set back to 16, may appear here.
    QStringList same;
    for (int i = 0; i < written.size(); ++i) {
        if (written[i] == defaults[i]) {
            same += written[i];
        }
    }
    EXPECT_EQ(same, QStringList("16")) << "all but the port count were changed";
    EXPECT_EQ(second.lastShow.path, "My|show.vns");
    EXPECT_EQ(GetLanguage(), 3);
    EXPECT_TRUE(second.CheckLockPassword("let me | in"));
    EXPECT_FALSE(second.CheckLockPassword("let me"));
}

TEST_F(Settings, AFreshFileHoldsTheDefaults) {
    COptionsStore store(folder.path());
    // Saved without loading, so the file shows the defaults of a new store.
    ASSERT_TRUE(store.Save());
    // Six equal trigger sets, joined by "#"; three of the lines below end in the same text.
    const QByteArray buttons = "0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;\n";
    const QByteArray own =
        "StartScenes=1\nStartSpServer=0\nSound=1|100\nRS232=9600|8|0|0\nTriggerWnd=0\n"
        "LiveOptWnd=-1|0\nWindowParams=0|0|1|1|1|0|1||\n"
        "ToolWndsParams=0;0;0;0|0;0;0;0|0;0;0;0|0;0;0;0|0;0;0;0\nSubGroupsParams=0|1||0;0;0;0\n"
        "OffsetParams=0;0;0;0\nLockOptions=|0|0|1|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0\n"
        "ReleaseTriggers=" +
        buttons + "LiveTriggers=" + buttons + "CmdTriggers=" + buttons +
        "FadingTriggers=0;1;0;Space;;;#0;1;0;;;;#0;1;0;;;;\n"
        "TimelineTriggers=0;1;0;Space;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0#0#1\n";
    const QByteArray content = Content("Tarvik.ini");
    EXPECT_TRUE(content.startsWith("Wizard=1|1|0|0\nThemeFont="));
    // Compares everything from this key to the end of the file, so order and line breaks count
    // here, unlike in the loop below, which only looks for single lines.
    EXPECT_EQ(content.mid(content.indexOf("StartScenes")), own);
    const QList<QByteArray> lines = content.split('\n');
    // Colours are written as signed 32-bit numbers: -65536 is 0xffff0000, opaque red, and -1 is
    // opaque white.
    for (const char *line :
         {"Geometry=0|0|0|0", "NbUniverses=4", "LastShow=1|", "BpmOpt=0|0|0|0|200|60|50|0", "IpConfig=||127.0.0.1|",
          "ArtNetConfig=25|0|0|0", "ArtInConfig=0|Tarvik|Tarvik - Tarvik|0|1|0", "MidiInConfig=", "AudioConfig=|",
          "NetworkConfig=0|ssid|1|5082617394|ssid|5082617394|ssid|zqw|2|1|1|192.168.0.2|255.255.255.0|192.168.0.1",
          "SaColors=-16776961|-65281|-65536|-256|-16711936|-16711681|-1|-7543041", "PlayerTypes=3|1",
          "BpmTriggers=0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;"}) {
        EXPECT_TRUE(lines.contains(line)) << line;
    }
    // Empty device lists leave out their line altogether, whereas an empty list of MIDI inputs
    // still writes its key.
    EXPECT_FALSE(content.contains("DevicesConfig") || content.contains("DevicesOpen"));
}

TEST_F(Settings, LinesOfOlderRunsAndDamagedOnes) {
    // What a short list of presets leaves open is filled up: colours with white, offsets with
    // zeros.
    const QByteArray white = "|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1";
    const QByteArray noOffsets = "|0;0;0|0;0;0|0;0;0|0;0;0|0;0;0|0;0;0|0;0;0|0;0;0|0;0;0";
    // Numbers are limited, so 100000 universes become 128, but the 2D view has no lower bound and
    // keeps -3. A line that lacks fields is dropped whole, which is why the 40 of an earlier Sound
    // line stays. Lists on repeated lines add up, as 10;20 and 30 do. Keys must match exactly,
    // including case and blanks; unknown ones are written back unchanged. A device needs all its
    // fields and a number other than 0.
    const struct {
        QByteArray read, written;
    } cases[] = {
        {"Wizard=0|0|0", "Wizard=1|1|0|0"},  // an element is missing
        {"wizard=0|0|0|0", "Wizard=1|1|0|0"},
        {"StartScenes=2", "StartScenes=0"},
        {"Sound=0", "Sound=1|100"},
        {"Sound=1|40\nSound=0", "Sound=1|40"},
        {"Language=15", "Language=0"},
        {"Language=4", "Language=4"},
        {"NbUniverses=100000", "NbUniverses=128"},
        {"NbUniverses=four", "NbUniverses=1"},
        {"2DViewRender=9", "2DViewRender=4"},
        {"2DViewRender=-3", "2DViewRender=-3"},
        {"ArtInConfig=1|a|b|0|99|5", "ArtInConfig=1|a|b|0|16|0;1;2;3;4;5;6;7;8;9;10;11;12;13;14;15"},
        {"ArtInConfig=1|a|b|0|2|7;-1", "ArtInConfig=1|a|b|0|2|7;-1"},
        {"ArtInConfig=1|a|b|0|2|7", "ArtInConfig=1|a|b|0|2|0;1"},
        {"LastShow=0|x|1|2|3|4|5|6|7", "LastShow=0|x|1|2|3|4|5"},
        {"AudioConfig=a=b|c", "AudioConfig=a=b|c"},
        {"ClrPresets=1|2", "ClrPresets=1|2" + white},
        {"OffsetPresets=1;2;-5", "OffsetPresets=1;2;0" + noOffsets},
        {"MidiInConfig=a|1\nMidiInConfig=b|0|odd", "MidiInConfig=a|1|b|0"},
        {"DevicesConfig=0;0;0;0;0;0;0;0;0;0|5;1;1;2;3;4;5;6;7;8|6;1", "DevicesConfig=5;1;1;2;3;4;5;6;7;8"},
        {"OffsetParams=10;20;300;200", "OffsetParams=10;20;300;200"},
        {"ToolWndsParams=1;2;3;4|0;0;0;0|1;2;3|0;0;0;0|5;6;7;8",
         "ToolWndsParams=1;2;3;4|0;0;0;0|0;0;0;0|0;0;0;0|5;6;7;8"},
        {"WindowParams=1|2|0|0|0|0|0|100;200|300", "WindowParams=1|2|0|0|0|0|0|100;200|300"},
        {"WindowParams=1|2|0|0|0|1|0|100;200|300", "WindowParams=1|2|0|0|0|1|0||"},
        {"SubGroupsParams=1|1|10;20|0;0;0;0\nSubGroupsParams=1|1|30|0;0;0;0", "SubGroupsParams=1|1|10;20;30|0;0;0;0"},
        {"LockOptions=|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1", "LockOptions=|1|0|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1"},
        {"LockOptions=|0|0|0|0|0|0|0|0|1|0|0|0", "LockOptions=|0|0|1|0|0|0|0|1|0|0|0|0|0|0|0|0|0|0"},
        {"LockOptions=|1|1", "LockOptions=|0|0|1|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0"},
        {"TimelineTriggers=#####1#1", "TimelineTriggers=0;1;0;Space;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0;1;0;;;;#0#0#1"},
        {"FutureKey=a|b=c\r", "FutureKey=a|b=c"},  // of a later version
        {"NbUniverses =9", "NbUniverses =9"},
    };
    for (const auto &[read, written] : cases) {
        const QList<QByteArray> lines = LinesAfter(read);
        // Looks for the whole line, so a value that merely begins the same doesn't count.
        EXPECT_TRUE(lines.contains(written)) << read.constData() << "\n-> " << written.constData();
        // The Language lines change the setting for the whole process, which would show in the
        // cases that follow.
        SetLanguage(0);
    }
}

TEST_F(Settings, SummerDatesThatAreMissingKeepTheirDefaults) {
    // A year with only a start keeps its default end, but one with only an end keeps both
    // defaults: 01.11.2011 is dropped. Years that aren't in the line keep theirs up to the last,
    // 2059.
    const QList<QByteArray> lines = LinesAfter("SumWinDates=01.04.2010;|;01.11.2011|02.04.2012;03.11.2012");
    const auto line = std::find_if(lines.begin(), lines.end(), [](auto &l) { return l.startsWith("SumWinDates="); });
    // The next checks read through the iterator, which must not happen at the end of the list.
    ASSERT_NE(line, lines.end());
    EXPECT_TRUE(line->startsWith("SumWinDates=01.04.2010;31.10.2010|27.03.2011;30.10.2011|02.04.2012;03.11.2012|"));
    EXPECT_TRUE(line->endsWith("|30.03.2059;26.10.2059"));
}

TEST_F(Settings, APasswordInTheClearUnlocksAndIsThenProtected) {
    Write("Tarvik.ini", "LockOptions=1234|0|0|1|0|0|0|0|0|0|0|0|0|0|0|0|0|0|0\n");
    COptionsStore store(folder.path());
    store.Load();
    EXPECT_TRUE(store.CheckLockPassword("1234"));
    ASSERT_TRUE(store.Save());
    // The password still has to open the lock in the next run, so the last part loads the
    // rewritten file with a new store.
    EXPECT_FALSE(Content("Tarvik.ini").contains("LockOptions=1234"));
    COptionsStore next(folder.path());
    next.Load();
    EXPECT_TRUE(next.CheckLockPassword("1234"));
    EXPECT_FALSE(next.CheckLockPassword("123"));
}

TEST_F(Settings, WirelessKeysInTheClearAreReadAndThenProtected) {
    Write("Tarvik.ini", "NetworkConfig=2|a|1|ABCDEF0123|b|5082617394|home|let me in|2|1|1|192.168.0.2|m|g\n");
    // The first run reads the keys in the clear, the second reads what the first has saved, so the
    // same checks cover both forms.
    for (int run = 0; run < 2; ++run) {
        COptionsStore store(folder.path());
        store.Load();
        EXPECT_EQ(store.wireless.apKey, "ABCDEF0123");
        EXPECT_EQ(store.wireless.spareKey, "5082617394");
        EXPECT_EQ(store.wireless.password, "let me in");
        ASSERT_TRUE(store.Save());
        const QByteArray content = Content("Tarvik.ini");
        EXPECT_FALSE(content.contains("ABCDEF0123") || content.contains("let me in"));
    }
}

TEST_F(Settings, AFileThatCannotBeReadIsKept) {
    Write("Tarvik.ini", "StartScenes=0\n");
    const qint64 tooLarge = 100 * 1024 * 1024;
    // Grows the file beyond what the store is willing to read. Its StartScenes=0 is then not taken
    // over, and the default of 1 is written.
    ASSERT_TRUE(QFile::resize(Path("Tarvik.ini"), tooLarge));
    COptionsStore store(folder.path());
    store.Load();
    ASSERT_TRUE(store.Save());
    // The first save moves the unread file aside. The file in place is then the store's own, so a
    // second save must not set aside another one.
    ASSERT_TRUE(store.Save());
    EXPECT_EQ(QFile(Path("Tarvik.ini.old")).size(), tooLarge);
    EXPECT_FALSE(QFile::exists(Path("Tarvik.ini.old2")));
    EXPECT_TRUE(Content("Tarvik.ini").contains("StartScenes=1"));
}

TEST_F(Settings, AFileThatCannotBeWrittenIsReported) {
    // The folder doesn't exist and Save doesn't create it, so it has to fail and fill in the
    // message.
    COptionsStore store(folder.filePath("missing"));
    QString error;
    EXPECT_FALSE(store.Save(&error));
    EXPECT_FALSE(error.isEmpty());
}

TEST_F(Settings, DevicesAreFoundByNameAndNumber) {
    COptionsStore store(folder.path());
    store.devicesOpen = {{"A", false}, {"B", true}};
    EXPECT_FALSE(store.IsDeviceOpen("A"));
    EXPECT_TRUE(store.IsDeviceOpen("B"));
    // A device that isn't in the list counts as open.
    EXPECT_TRUE(store.IsDeviceOpen("new"));
    store.deviceConfigs.resize(2);
    store.deviceConfigs[1].deviceId = 12;
    EXPECT_EQ(store.deviceConfigs.at(1).deviceId, 12);
}

TEST_F(Settings, TheEffectLibraryComesBack) {
    COptionsStore first(folder.path());
    auto effect = std::make_unique<CCurveEffect>(4000);
    effect->intensity = 42;
    // The library owns its effects, so the local pointer is empty from here on.
    first.effectLibrary[3] = std::move(effect);
    ASSERT_TRUE(first.Save());

    COptionsStore second(folder.path());
    second.Load();
    ASSERT_TRUE(second.effectLibrary[3]);
    EXPECT_EQ(second.effectLibrary[3]->length, 4000);
    // The cast relies on slot 3 holding a curve effect, the type that was put there; the pointer
    // was checked before.
    EXPECT_EQ(static_cast<CCurveEffect &>(*second.effectLibrary[3]).intensity, 42);
    EXPECT_FALSE(second.effectLibrary[2]);
    ASSERT_TRUE(second.Save());
    // A library that was read properly is simply replaced and leaves no copy behind.
    EXPECT_FALSE(QFile::exists(Path("Tarvik.eff.old")));
}

TEST_F(Settings, AnEffectLibraryIsReadUpToItsLastGoodEffect) {
    Write("Tarvik.ini", "\n");
    // Effects without a type or with an unknown one are skipped, and reading goes on behind them.
    // The type chooses the slot, so the second effect of type 3 replaces the first and its length
    // of 2 remains.
    Write("Tarvik.eff",
          "<VNFile Version=\"2.0\"><VNEffects><VNEffect/><VNEffect VNEType=\"7\"/><VNEffect VNEType=\"-1\"/>"
          "<VNEffect VNEType=\"3\" VNELen=\"1\"/><VNEffect VNEType=\"3\" VNELen=\"2\"/></VNEffects></VNFile>");
    COptionsStore store(folder.path());
    store.Load();
    ASSERT_TRUE(store.effectLibrary[3]);
    EXPECT_EQ(store.effectLibrary[3]->length, 2);
}

TEST_F(Settings, AnEffectLibraryThatWasNotReadIsKept) {
    Write("Tarvik.eff", "damaged");
    // The name for the first copy is already taken. The damaged library has to go to the next free
    // one, so that the older copy isn't lost, and again only the first save moves anything.
    Write("Tarvik.eff.old", "older");
    Write("Tarvik.ini", "\n");
    COptionsStore store(folder.path());
    store.Load();
    ASSERT_TRUE(store.Save());
    ASSERT_TRUE(store.Save());
    EXPECT_EQ(Content("Tarvik.eff.old"), "older");
    EXPECT_EQ(Content("Tarvik.eff.old2"), "damaged");
    EXPECT_FALSE(QFile::exists(Path("Tarvik.eff.old3")));
    EXPECT_NE(Content("Tarvik.eff"), "damaged");
}

TEST(SettingsTexts, ChannelLists) {
    // Texts count channels from 1 to 512, the lists from 0, so "1-3+5" gives 0, 1, 2 and 4. Commas
    // and blanks are accepted, but a plus is written, and two neighbours already become a range.
    // Order and repeats are kept. The last text holds only parts that are refused, such as 0, 513,
    // ranges that don't rise or that leave the 512 channels.
    const struct {
        const char *text;
        QVector<int> channels;
        const char *again;
    } cases[] = {
        {"1-3+5", {0, 1, 2, 4}, "1-3+5"},  {" 7 +512", {6, 511}, "7+512"},
        {"1-3, 5", {0, 1, 2, 4}, "1-3+5"}, {"1+2+3+5+6", {0, 1, 2, 4, 5}, "1-3+5-6"},
        {"4+4+3", {3, 3, 2}, "4+4+3"},     {"0+513+5-5+9-3+-4+1-2-3+510-513+a++", {}, ""},
    };
    for (const auto &[text, channels, again] : cases) {
        QVector<int> parsed;
        CAppSettings::ParseChannelList(text, parsed);
        EXPECT_EQ(parsed, channels) << text;
        EXPECT_EQ(CAppSettings::ChannelListToText(parsed), again);
    }
}

TEST(SettingsTexts, Colors) {
    EXPECT_EQ(CAppSettings::ColorToText({1, 2, 3, 255}), "1|2|3|255");
    // Each part is cut to a byte, so 300 becomes 300 - 256 = 44. A text with fewer than four parts
    // gives the default colour, not a partly filled one.
    EXPECT_EQ(CAppSettings::TextToColor("1|2|3|300"), (Rgbw{1, 2, 3, 44}));
    EXPECT_EQ(CAppSettings::TextToColor("1|2|3"), Rgbw());
}
