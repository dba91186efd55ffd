#include "common/devices/standalone/sa_image_writer.h"

#include <gtest/gtest.h>
#include <QBuffer>

namespace {

/// Deciphers what lies in the image at a place.
QByteArray Read(const QByteArray &image, int at, int length) {
    QByteArray block = image.mid(at, (length + 15) / 16 * 16);
    Aes128(TestDeviceKeys().key[3]).Decrypt(block.data(), block.size());
    EXPECT_EQ(block.mid(length), QByteArray(block.size() - length, '\0')) << at;
    return block.left(length);
}

SaShow MakeShow() {
    SaShow show;
    show.options.channels = {24, 0};
    show.options.sceneCount = 2;
    show.options.startScenes = {1, 2, 0, 0, 0};
    show.options.noRelease = true;
    show.options.deviceCount = 1;
    show.areas = {{{0, 511}, {512, 1023}}};
    show.colors[7] = {1, 2, 3, 4};
    show.contactFunctions[16] = 9;
    show.outputs[0].coarse[0] = 0x102;
    show.outputs[1].fine[255] = 0x304;
    show.outputs[1].kinds[511] = 0x81;

    SaScene first;
    first.number = 1;
    first.stepCount = 2;
    first.name = QStringLiteral("One");
    first.trigger.button = 80;
    first.trigger.remote = 10;
    first.trigger.startDate = QDate(2024, 3, 5);
    first.trigger.startTime = QTime(14, 30);
    first.trigger.endTime = QTime(23, 59);
    SaScene second = first;
    second.number = 2;
    second.area = 1;
    second.fadeIn = 0x304;
    second.loops = 0x506;
    second.nextScene = 1;
    second.repeats = second.months[0] = true;
    second.name = QString(40, QLatin1Char('x'));
    second.trigger = {};
    second.trigger.contact = 127;
    second.trigger.contactType = 4;
    second.trigger.remote = 20;
    second.trigger.dmxInput = 0x0A64;
    second.trigger.dayStart = 0;
    second.trigger.dayStop = 30;
    second.trigger.endDate = QDate(2025, 12, 31);
    second.trigger.endTime = QTime(12, 0);  // not used, as the light ends the scene
    second.trigger.startLight = 0x123;
    second.trigger.stopSensitivity = 7;
    show.scenes = {first, second};
    return show;
}

class FullDevice : public QBuffer {
protected:
    qint64 writeData(const char *data, qint64 length) override {
        return pos() + length > 70000 ? -1 : QBuffer::writeData(data, length);
    }
};

}  // namespace

TEST(SaImageWriter, EveryTableHasItsPlace) {
    const struct {
        int old, current;  // 0: not in this form
        const char *bytes;
    } places[] = {
        {64, 64, "0018 0000 0002 01 00 00 0001 0002 0000 0000 0000 00 00 01 00 00 00"},
        {96, 96, "000102030405FF"},
        {112, 0, "B0ED0000 ECED0000 44EE0000 00000000"},  // 60848, then 60 and 88 bytes more
        {0, 112, "B0F60000 ECF60000 44F70000 00000000"},
        {4208, 4208, "0000FF01 0002FF03 00000000"},
        {4240, 4240, "01000100 02000200 00000000"},
        {4272 + 20, 4272 + 20, "0100 0000"},
        {4384 + 160, 4384 + 160, "0100 0000"},
        {5200 + 256 + 254, 5200 + 256 + 254, "0200 0000"},
        {6480 + 16, 6480 + 16, "0900"},
        {6512, 6512, "0000 0000 640A 0000"},
        {8560, 0, "1B02 1E09"},
        {8624 + 28, 8656 + 28, "01020304"},
        {8656, 8688, "0201 0000"},
        {8656 + 3 * 512 + 510, 8688 + 3 * 512 + 510, "0403 00"},
        {10704 + 1023, 10736 + 1023, "81"},
        {11728, 11760, "FFFF 1E0E FFFF"},
        {13776, 13808, "FFFF 3B17 FFFF"},
        {15824, 0, "FFFF 04E2 FFFF"},
        {0, 15856, "FFFFFF 180305 FFFFFF"},
        {17872, 0, "FFFF FFFF 1EFB"},
        {0, 18928, "FFFFFF FFFFFF 190C1F"},
        {19920, 0, "0000 0000 001E"},
        {0, 22000, "0000 0000 011F"},
        {21968, 24048, "0000 0000 2301"},
        {24016, 26096, "0000 0000 0000"},
        {26064, 28144, "000000"},
        {27088, 29168, "000007"},
        {28112 + 32, 30192 + 32, "4F6E6500"},
        {28112 + 64 + 29, 30192 + 64 + 29, "787800 00"},
        {0, 62928 + 2 * 41, "0200 0000"},
        {60848, 63152, "0000 0000 00 00 00 0001 0000 00 00 00 00 00 0000 0000"},
    };
    for (const int level : {9, 13}) {
        SCOPED_TRACE(level);
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        SaImagePlan plan;
        plan.featureLevel = level;
        plan.outputs = {24};
        ASSERT_TRUE(CSaImageWriter(file, TestDeviceKeys(), plan, 1).WriteHeader(MakeShow()));
        const QByteArray image = file.data();
        EXPECT_EQ(image.size(), (level == 13 ? 63152 : 60848) + 32 + 4 + 24);
        EXPECT_EQ(image.right(28), QByteArray(28, '\0'));
        for (const auto &place : places) {
            const int at = level == 13 ? place.current : place.old;
            if (at == 0) {
                continue;
            }
            const QByteArray expected = QByteArray::fromHex(place.bytes);
            QByteArray blocks = image.mid(at / 16 * 16, 64);
            Aes128(TestDeviceKeys().key[3]).Decrypt(blocks.data(), blocks.size());
            EXPECT_EQ(blocks.mid(at % 16, expected.size()).toHex(), expected.toHex()) << at;
        }
    }
}

TEST(SaImageWriter, ScenesAndStepsCanBePutInOrderAgain) {
    const struct {
        int header[2], steps[2];
        int mixed;  // positions that are mixed among themselves
    } cases[] = {
        {{24, 0}, {24, 0}, 24}, {{150, 32}, {150, 32}, 32}, {{512, 512}, {512, 512}, 64}, {{0, 40}, {0, 40}, 0}};
    std::array<quint8, 512> levels[2];
    for (size_t i = 0; i < 512; ++i) {
        levels[0][i] = quint8(i % 251);
        levels[1][i] = quint8(i % 241 + 7);
    }
    for (const auto &test : cases) {
        SCOPED_TRACE(test.header[0]);
        SaShow show = MakeShow();
        show.options.channels = {test.header[0], test.header[1]};
        SaImagePlan plan;
        plan.outputs = {test.steps[0], test.steps[1]};
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        CSaImageWriter writer(file, TestDeviceKeys(), plan, 7);
        ASSERT_TRUE(writer.WriteHeader(show) && writer.WriteScene(show.scenes[1]));
        ASSERT_TRUE(writer.WriteStep(0x102, 70000, {levels[0].data(), levels[1].data()}));

        const QByteArray image = file.data();
        const int stepSize = 4 + test.steps[0] + test.steps[1];
        const int scene = 63152 + 32 + stepSize;
        ASSERT_EQ(image.size(), scene + 32 + stepSize);
        EXPECT_EQ(Read(image, scene, 20).toHex(),
                  "000203040601000002800100040001000506"
                  "0001");
        EXPECT_EQ(image.mid(scene + 32, 4).toHex(), "0102fbf4");

        const QByteArray places = Read(image, 0, 64);
        const int used = qMin(64, qMax(test.header[0], test.header[1]));
        QVector<bool> taken(64);
        for (int i = 0; i < used; ++i) {
            const int place = quint8(places[i]);
            EXPECT_EQ(place < test.mixed, i < test.mixed);
            EXPECT_FALSE(taken[place]);
            taken[place] = true;
        }
        EXPECT_EQ(places.mid(used), QByteArray(64 - used, '\0'));

        int at = scene + 36;
        for (int output = 0; output < 2; ++output) {
            const int count = test.steps[output];
            const int size = qMax(1, count / 64);
            for (int i = 0; i < count; ++i) {
                const int part = i / size;
                const int from = part < 64 ? quint8(places[part]) * size + i % size : i;
                ASSERT_EQ(quint8(image[at + from]), levels[output][size_t(i)]) << output << " " << i;
            }
            at += count;
        }
    }
}

TEST(SaImageWriter, ArtNetShowsHoldWholeUniverses) {
    SaShow show = MakeShow();
    SaImagePlan plan;
    plan.featureLevel = 12;
    plan.firstUniverse = 3;
    plan.universeCount = 2;
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    CSaImageWriter writer(file, TestDeviceKeys(), plan, 7);
    ASSERT_TRUE(writer.WriteHeader(show));
    EXPECT_EQ(file.size(), 60848);
    EXPECT_EQ(Read(file.data(), 64, 32).left(4).toHex(), "02000200");
    EXPECT_EQ(Read(file.data(), 64, 32).mid(22, 3).toHex(), "020003");
    EXPECT_EQ(Read(file.data(), 112, 16).toHex(), "b0ed0000b0ed0000d0f5000000000000");
    std::array<quint8, 512> levels;
    for (size_t i = 0; i < levels.size(); ++i) {
        levels[i] = quint8(i / 8);
    }
    ASSERT_TRUE(writer.WriteUniverse(levels.data()));
    const QByteArray places = Read(file.data(), 0, 64);
    for (int part = 0; part < 64; ++part) {
        EXPECT_EQ(file.data().mid(60848 + 8 * places[part], 8), QByteArray(8, char(part)));
    }
}

TEST(SaImageWriter, TellsWhenTheImageIsCutOrTooLong) {
    SaShow show = MakeShow();
    SaImagePlan plan;
    plan.outputs = {512, 512};
    const std::array<quint8, 512> levels = {};
    FullDevice full;
    full.open(QIODevice::WriteOnly);
    CSaImageWriter writer(full, TestDeviceKeys(), plan, 1);
    ASSERT_TRUE(writer.WriteHeader(show));
    bool isWhole = true;
    for (int i = 0; i < 10; ++i) {
        isWhole = writer.WriteStep(0, 0, {levels.data(), levels.data()});
    }
    EXPECT_FALSE(isWhole);
    EXPECT_FALSE(writer.WriteScene(show.scenes[0]));

    QBuffer file;
    file.open(QIODevice::WriteOnly);
    plan.universeCount = 8;
    show.scenes.clear();
    for (int i = 1; i <= 20; ++i) {
        SaScene scene;
        scene.number = i;
        scene.stepCount = 65535;
        show.scenes.push_back(scene);
    }
    EXPECT_FALSE(CSaImageWriter(file, TestDeviceKeys(), plan, 1).WriteHeader(show));
}
