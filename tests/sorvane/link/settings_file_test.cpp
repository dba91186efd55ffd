/*
 * Checks that settings text and CDataStore agree in both directions, and which look a scene gets
 * when the device's show changes. The fixture's two helpers share one path in a temporary folder:
 * text goes through LoadSettings into a store, and a store goes through SaveSettings into text, so
 * a test can chain them into a round trip. Looks are asked for by key and scene name, and a test
 * that follows a show calls EnterShow before it edits or looks.
 */
#include "sorvane/link/store/settings_file.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "sorvane/link/store/data_store.h"

using namespace sorvane;

namespace {

class SettingsFile : public testing::Test {
protected:
    SettingsFile() { qputenv("XDG_CONFIG_HOME", folder.path().toUtf8()); }  // for the key of the secrets

    // Flushes before LoadSettings opens the same path, since this QFile is still open and its
    // buffered bytes would be missing from what is read. WriteOnly truncates, so nothing of an
    // earlier text remains.
    CDataStore Loaded(const QByteArray &text) {
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(text) == text.size() && file.flush());
        CDataStore store;
        LoadSettings(store, path);
        return store;
    }
    QByteArray Saved(const CDataStore &store) {
        EXPECT_TRUE(SaveSettings(store, path));
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    // Has to stay above path, whose initialiser asks it for the file name; members are initialised
    // in the order of their declaration.
    QTemporaryDir folder;
    const QString path = folder.filePath("Sorvane.ini");
};

}  // namespace

TEST_F(SettingsFile, KeepsItsFormat) {
    // In the text the id comes before the zone: 3;0;Opening is asked for below as {false, 0, 3}
    // and 2;1;Fog as {true, 1, 2}. The colour 255 comes back as red, so red is in the lowest byte.
    const QByteArray custom =
        "\nCustom=A1B2C3D4~Bar;C:/Pictures/bar.png;1;4;1|;;0;2;0|;;0;2;0|;;0;2;0|;;0;2;0~;0;2;0|;0;2;0|;0;2;0|;0;2;0~"
        "3;0;Opening;0;0;255;1;1;1;1;0;0;30000;~2;1;Fog;fog.png;3;7;65280;1;0\n";
    const CDataStore store = Loaded("Serial=A1B2C3D4\r\nMenuVisible=1|1|0|1" + custom);
    const ButtonCustom scene = store.ShownButton({false, 0, 3}, "Opening");
    EXPECT_EQ(scene.name, "Opening");
    EXPECT_EQ(scene.color, QColor(Qt::red));
    EXPECT_TRUE(scene.timing.timed && scene.timing.countdown && !scene.timing.autoStop);
    EXPECT_EQ(scene.timing.durationMs, 30000);
    EXPECT_FALSE(store.ShownButton({true, 1, 2}, "Fog").visible);
    EXPECT_TRUE(store.ShownButton({false, 0, 3}, "Pyro").name == "Pyro" &&
                store.ShownButton({true, 1, 2}, "Air").visible)
        << "other buttons in their places";

    const QByteArray text = Saved(store);
    // Keys missing from the input are written with their defaults, and the CR after the serial is
    // gone. The 2048 zeros are one digit per channel, 4 times 512.
    EXPECT_TRUE(
        text.startsWith("PictPath=\nLan=1\nInternet=0\nCustomScenes=1\nButtonSize=0\nMergeAreas=0\nPwdState=0\n"
                        "PwdValue=\nSvLogin=\nSvPwd=\nSvMail=\nSerial=A1B2C3D4\nIpServer=\nNetInt=\n"
                        "MenuVisible=1|1|0|1\nChannels=0;255;0;0;5;0;;" +
                        QByteArray(2048, '0') + "|0;255;"));
    EXPECT_TRUE(text.endsWith(custom + "SvAddress=\nIpPlayed=\n"));
}

TEST_F(SettingsFile, AnyNameComesBackAndNoPasswordShows) {
    // Holds the separators ; | ~ & = and a line break, which would split the line if they were
    // written as they are, and letters outside ASCII.
    const QString odd = QString::fromUtf8("a;b|c~d&e=\n\u00e9\u4e16");
    CDataStore store;
    store.serial = odd;
    store.lockPassword = "open sesame";
    store.account.password = "backstage";
    store.SetZone(4, {{2, 3}, odd, odd, true});
    store.SetChannelPage(3, {{1, 1}, odd, {}, true});
    ButtonCustom trigger = ButtonCustom::Plain({true, 2, 9}, odd);
    trigger.picture = odd;
    store.SetButton(trigger);
    CustomChannel &fader = store.customChannels[3][4];
    fader.name = odd;
    fader.channels[3].set(511);

    const QByteArray text = Saved(store);
    EXPECT_FALSE(text.contains("sesame") || text.contains("backstage"));
    CDataStore again = Loaded(text);
    again.EnterShow({ButtonCustom::Plain(trigger.key, odd)});
    EXPECT_EQ(again.lockPassword + again.account.password, "open sesamebackstage");
    for (const QString &name : {again.GetZone(4).name, again.GetZone(4).picture, again.GetChannelPage(3).name,
                                again.StoredButton(trigger.key, odd).picture, again.customChannels[3][4].name}) {
        EXPECT_EQ(name, odd);
    }
    EXPECT_TRUE(again.customChannels[3][4].channels == fader.channels);
}

TEST_F(SettingsFile, TakesWhatItCanOfOldAndDamagedLines) {
    // Three values for MenuVisible instead of four leave its defaults. Lan=true isn't a number and
    // reads as off, though Lan is on by default. The fader 1;2;3 is too short and keeps its
    // maximum of 255.
    const CDataStore store = Loaded(
        "=1\nnonsense\nLan=true\nMenuVisible=0|0|0\nSerial=7\n"
        "Channels=1;2;1;1;9;0;Far;01|1;2;3|300;4;0;1;0;26;Last;\n"
        "Custom=too~short&7~x|y~1;0;Old;6;0;-1;1|2;0;Hidden;1;24;0;0;0|3;0~4;0;Bell;0;-1;0;1\n");
    EXPECT_FALSE(store.lan);
    EXPECT_TRUE(store.menuVisible[0]);
    const auto &faders = store.customChannels[0];
    // Digits count from channel 0 on the left: 01 sets channel 1, which as a bitset is the number
    // 2. Icon 9;0 falls back to the fader's own.
    EXPECT_TRUE(faders[0].icon == kFaderIcon && faders[0].channels[0] == 2);
    EXPECT_EQ(faders[1].maximum, 255);
    // 300 is cut to a byte: 300 - 256 = 44.
    EXPECT_TRUE(faders[2].minimum == 44 && faders[2].icon == (IconRef{0, 26}));

    ASSERT_EQ(store.devices.size(), 1);
    EXPECT_EQ(store.devices[0].loose.size(), 3);
    const ButtonCustom old = store.ShownButton({false, 0, 1}, "Old"),
                       hidden = store.ShownButton({false, 0, 2}, "Hidden");
    EXPECT_TRUE(old.name == "Old" && old.visible && old.icon == kSceneIcon && old.color == Qt::white);
    EXPECT_FALSE(hidden.visible);
    EXPECT_TRUE(store.ShownButton({true, 0, 4}, "Bell").icon == kTriggerIcon);
}

TEST_F(SettingsFile, ALookStaysWithItsSceneAndItsShow) {
    const auto showOf = [](const QStringList &names) {
        QVector<ButtonCustom> buttons;
        for (const QString &name : names) {
            buttons.append(ButtonCustom::Plain({false, 0, buttons.size() + 1}, name));
        }
        return buttons;
    };
    const QStringList evening{"Warm", "Blue", "Blue", "Scene 4"}, night{"Scene 1", "Scene 2", "Scene 3", "Scene 4"};
    CDataStore store;
    store.serial = "10002";
    // Changes a look in the show entered last, so EnterShow has to come first. The store is held
    // by reference, so this keeps working after the loaded store is assigned to it.
    const auto dress = [&store](int id, const QString &scene, const QString &name) {
        ButtonCustom look = store.StoredButton({false, 0, id}, scene);
        look.name = name;
        look.custom = true;
        store.SetButton(look);
    };
    const auto look = [&store](const QStringList &names) {
        QStringList shown;
        for (int i = 0; i < names.size(); ++i) {
            shown << store.ShownButton({false, 0, i + 1}, names[i]).name;
        }
        return shown.join('|');
    };
    store.EnterShow(showOf(evening));
    dress(1, "Warm", "a");
    dress(3, "Blue", "b;|~&");
    dress(4, "Scene 4", "c");
    store.EnterShow(showOf(night));
    EXPECT_EQ(look(night), night.join('|'));
    dress(4, "Scene 4", "d");

    store = Loaded(Saved(store));
    // The order matters, as each list is entered from the one before it. Equal names are told
    // apart by their sequence: in the second list the second Blue has id 4 instead of 3 and still
    // shows b;|~&, while the first stays plain. Warm is missing from the third list and has its
    // look again in the fourth.
    const std::pair<QStringList, const char *> states[] = {
        {evening, "a|Blue|b;|~&|c"},
        {{"New", "Blue", "Warm", "Blue", "Scene 4"}, "New|Blue|a|b;|~&|c"},
        {{"New", "Blue", "Blue", "Scene 4"}, "New|Blue|b;|~&|c"},
        {evening, "a|Blue|b;|~&|c"},                               // undone
        {{"Hot", "Blue", "Blue", "Scene 4"}, "Hot|Blue|b;|~&|c"},  // renamed, or another scene in another show
        {evening, "a|Blue|b;|~&|c"},
        {evening + QStringList{"5", "6", "7", "8", "9", "10", "11"}, "a|Blue|b;|~&|c|5|6|7|8|9|10|11"},
        {{"Warm"}, "Warm"},  // another show begins
        {{"Warm", "Cold", "Grey"}, "Warm|Cold|Grey"},
        {evening, "a|Blue|b;|~&|c"},
        {night, "Scene 1|Scene 2|Scene 3|d"},
        {{"Scene 4"}, "Scene 4"},  // a new scene, as any show has them
        {{"Alone"}, "Alone"},
    };
    for (const auto &[names, shown] : states) {
        store.EnterShow(showOf(names));
        EXPECT_EQ(look(names), shown);
    }
    EXPECT_EQ(store.devices[0].shows.size(), 3);

    store.EnterShow(showOf({"Fire", "Fog"}));
    dress(2, "Fog", "e");
    // Fog leaves before Ice and Sun come, and its id 2 goes to Ice, which gets a look of its own.
    // When Fog returns with id 4, it has to find e again, and f has to stay with Ice.
    store.EnterShow(showOf({"Fire"}));
    store.EnterShow(showOf({"Fire", "Ice", "Sun"}));
    dress(2, "Ice", "f");
    const QStringList undone{"Fire", "Ice", "Sun", "Fog"};
    store.EnterShow(showOf(undone));
    EXPECT_EQ(look(undone), "Fire|f|Sun|e") << "also when it had gone before the show grew";
}
