/*
 * Decodes the bytes of a show into a ShowImage: tables at fixed positions, then scenes one behind
 * the other. CReader deciphers the tables once into head, and ReadTables must run first, since the
 * scenes depend on its channel and universe counts. From then on place walks through the file,
 * moved by ReadScene, ReadStep and Levels. The tables and each scene's head are enciphered; the
 * steps are read as they are. The first fault ends the reading and leaves in the image what was
 * read before it.
 */
#include "tests/standin/show_image.h"

#include <QFile>
#include <QFileInfo>

#include "tests/standin/interface_wire.h"

namespace {

constexpr Wire::Key kImageKey = {0x40, 0x41, 0x42, 0x43, 0x44, 0x45, 0x46, 0x47,
                                 0x48, 0x49, 0x4A, 0x4B, 0x4C, 0x4D, 0x4E, 0x4F};
constexpr int kChunks = 64, kSceneHead = 32, kUniverse = 512;

// Where the blocks lie that are the same in both forms.
constexpr int kHeader = 64, kModes = 96, kOffsets = 112, kAreaChannels = 4208, kAreaSlots = 4240, kRemotes = 4272,
              kButtons = 4384, kContacts = 5200, kFunctions = 6480, kDmxInputs = 6512;

// Byte positions in the deciphered tables of the columns that lie elsewhere in each form; end is
// where the first scene starts.
struct Form {
    int colors, channelLists, startTimes, endTimes, startDates, endDates, days, startLights, stopLights, names, end;
};
// From startDates to endDates lie 2048 bytes here, two for each of 1024 slots. In kNewer they are
// 3072, three for each, which moves all the columns behind them.
constexpr Form kOlder = {8624, 8656, 11728, 13776, 15824, 17872, 19920, 21968, 24016, 28112, 60848};
constexpr Form kNewer = {8656, 8688, 11760, 13808, 15856, 18928, 22000, 24048, 26096, 30192, 63152};
// Five areas of 21 numbers take 210 bytes, up to 63138, and so end before kNewer.end.
constexpr int kMoreRemotes = 62928;

// The tables mix both byte orders, so each field needs the right reader: the bytes 01 02 are 258
// for Big and 513 for Little. Positions aren't checked here; callers make sure of the size first.
struct Bytes : QByteArray {
    int Byte(int at) const { return quint8(QByteArray::at(at)); }
    int Big(int at) const { return Byte(at) << 8 | Byte(at + 1); }
    int Little(int at) const { return Byte(at + 1) << 8 | Byte(at); }
    std::vector<int> Row(int at, int count) const {
        std::vector<int> row;
        for (int i = 0; i < count; ++i) {
            row.push_back(Little(at + 2 * i));
        }
        return row;
    }
};

Bytes Deciphered(QByteArray bytes) {
    // Counts in whole blocks of 16 bytes; a shorter rest would stay enciphered. Both forms' tables
    // and the scene head are multiples of 16.
    Wire::Cipher(bytes.data(), bytes.size() / 16, kImageKey, false);
    return {bytes};
}

class CReader {
public:
    CReader(const QByteArray &file, bool isNewer, int baseYear)
        : file{file},
          isNewer(isNewer),
          baseYear(baseYear),
          form(isNewer ? kNewer : kOlder),
          head(Deciphered(file.left(form.end))) {}

    ShowImage Read() {
        // Has to come before ReadTables, which reads up to form.end without further checks.
        if (file.size() < form.end) {
            image.fault = "ends within its tables";
            return image;
        }
        ReadTables();
        place = form.end;
        const int count = head.Big(kHeader + 4);
        // An image of outputs has a block for slot 0 ahead of slot 1, an image of frames has none.
        // With a count of 3, the first holds four blocks and the second three.
        for (int slot = image.universeCount > 0 ? 1 : 0; slot <= count && image.fault.isEmpty(); ++slot) {
            ReadScene(slot);
        }
        if (image.fault.isEmpty() && place != file.size()) {
            image.fault = "goes on behind its last scene";
        }
        return image;
    }

private:
    void ReadTables() {
        image.channels = {head.Big(kHeader), head.Big(kHeader + 2)};
        image.ioMode = head.Byte(kHeader + 6) >> 6;
        image.isSlave = head.Byte(kHeader + 6) & 0x10;
        image.slaveNumber = head.Byte(kHeader + 7);
        image.deviceCount = head.Byte(kHeader + 21);
        image.universeCount = head.Byte(kHeader + 22);
        image.firstUniverse = head.Byte(kHeader + 24);
        image.modes = head.mid(kModes, 16);
        image.contactFunctions = head.mid(kFunctions, 17);
        image.colors = head.mid(form.colors, 32);
        for (int area = 0; area < 5; ++area) {
            const size_t i = size_t(area);
            image.defaultScenes[i] = head.Big(kHeader + 9 + 2 * area);
            image.areaChannels[i] = {head.Little(kAreaChannels + 4 * area), head.Little(kAreaChannels + 4 * area + 2)};
            image.areaSlots[i] = {head.Little(kAreaSlots + 4 * area), head.Little(kAreaSlots + 4 * area + 2)};
            image.buttons[i] = head.Row(kButtons + 2 * 81 * area, 81);
            image.contacts[i] = head.Row(kContacts + 2 * 128 * area, 128);
            image.remotes[i] =
                isNewer ? head.Row(kMoreRemotes + 2 * 21 * area, 21) : head.Row(kRemotes + 2 * 11 * area, 11);
        }
        // Six blocks of 512 bytes follow each other: coarse for both outputs, fine for both, kinds
        // for both. For output 1 they start 512, 1536 and 2560 bytes into the lists.
        for (int output = 0; output < 2; ++output) {
            image.coarse[size_t(output)] = head.Row(form.channelLists + kUniverse * output, 256);
            image.fine[size_t(output)] = head.Row(form.channelLists + kUniverse * (2 + output), 256);
            image.channelKinds[size_t(output)] = head.mid(form.channelLists + kUniverse * (4 + output), kUniverse);
        }
    }

    QTime Time(int column, int slot) const {
        // The hour is in the high byte: 0x0C1E is 12:30.
        const int packed = head.Little(column + 2 * slot);
        return {packed >> 8, packed & 0xFF};
    }

    QDate Date(int column, int slot) const {
        if (isNewer) {
            const int at = column + 3 * slot;
            return {2000 + head.Byte(at), head.Byte(at + 1), head.Byte(at + 2)};
        }
        // Four bits of years since baseYear, four of the month and eight of the day, the last two
        // counted from 0. With 2010 as base, 0x5B18 is 25 December 2015. The newer form above
        // stores month and day as they are and ignores baseYear.
        const int packed = head.Little(column + 2 * slot);
        return {baseYear + (packed >> 12), (packed >> 8 & 15) + 1, (packed & 0xFF) + 1};
    }

    // The first block tells for each chunk of the levels where it is stored.
    QByteArray Levels(int count) {
        // 512 levels make 64 chunks of 8; if the first entry of the block is 5, levels 0 to 7 come
        // from bytes 40 to 47. 100 levels make 64 chunks of 1, and the remaining 36 follow in
        // plain order. Below 64 levels there are as many chunks as levels.
        const int size = qMax(count / kChunks, 1), chunks = qMin(count, kChunks);
        QByteArray levels;
        for (int chunk = 0; chunk < chunks; ++chunk) {
            levels += file.mid(place + head.Byte(chunk) * size, size);
        }
        levels += file.mid(place + chunks * size, count - chunks * size);
        // Moves on by the full count even when the file was too short, which is how ReadScene
        // notices a cut step.
        place += count;
        return levels;
    }

    void ReadScene(int slot) {
        const int offset = head.Little(kOffsets + 4 * slot) | head.Little(kOffsets + 4 * slot + 2) << 16;
        const Bytes own = Deciphered(file.mid(place, kSceneHead));
        // The size is tested before Big(0), so that a cut head isn't read past its end.
        if (offset != place || own.size() < kSceneHead || own.Big(0) != slot) {
            image.fault = QString("slot %1 isn't where the table says").arg(slot);
            return;
        }
        place += kSceneHead;
        ShowImage::Scene scene;
        // constData makes the name end at its first zero byte, or after 32 bytes when it fills its
        // field.
        scene.name = QString::fromUtf8(head.mid(form.names + 32 * slot, 32).constData());
        scene.fadeIn = own.Big(2);
        scene.jumpCode = own.Byte(6);
        scene.months = own.Big(9) & 0xFFF;
        scene.weekDays = own.Byte(11);
        scene.contactType = own.Byte(12);
        scene.restart = own.Byte(13);
        scene.area = own.Byte(14);
        scene.noRelease = own.Byte(15);
        scene.loops = own.Big(16);
        scene.jumpTarget = own.Big(18);
        scene.dmxInput = head.Little(kDmxInputs + 2 * slot);
        scene.startTime = Time(form.startTimes, slot);
        scene.endTime = Time(form.endTimes, slot);
        scene.startDate = Date(form.startDates, slot);
        scene.endDate = Date(form.endDates, slot);
        scene.firstDay = head.Byte(form.days + 2 * slot);
        scene.lastDay = head.Byte(form.days + 2 * slot + 1);
        scene.startLight = head.Little(form.startLights + 2 * slot);
        scene.stopLight = head.Little(form.stopLights + 2 * slot);
        // ReadStep reads four bytes at place unchecked, so they must be there. This also stops a
        // count that is far too high.
        for (int i = 0; i < own.Big(7) && place + 4 <= file.size(); ++i) {
            scene.steps.push_back(ReadStep());
        }
        if (int(scene.steps.size()) < own.Big(7) || place > file.size()) {
            image.fault = QString("ends within slot %1").arg(slot);
        } else if (slot > 0) {
            image.scenes.push_back(scene);
        }
    }

    ShowImage::Step ReadStep() {
        ShowImage::Step step;
        for (int i = 0; i < image.universeCount; ++i) {
            step.levels.push_back(Levels(kUniverse));
        }
        // Only steps of outputs begin with fade and wait, two bytes each with the high one first.
        // The second output has levels only with ioMode 1 and channels of its own.
        if (image.universeCount == 0) {
            step.fade = file.Big(place);
            step.wait = file.Big(place + 2);
            place += 4;
            step.levels.push_back(Levels(image.channels[0]));
            if (image.ioMode == 1 && image.channels[1] > 0) {
                step.levels.push_back(Levels(image.channels[1]));
            }
        }
        return step;
    }

    const Bytes file;
    const bool isNewer;
    const int baseYear;
    // Must stay declared before head, whose initializer uses form.end.
    const Form &form;
    const Bytes head;
    ShowImage image;
    int place = 0;
};

}  // namespace

ShowImage ShowImage::Read(const QByteArray &bytes, bool isNewerForm, int baseYear) {
    return CReader(bytes, isNewerForm, baseYear).Read();
}

ShowImage ShowImage::ReadFile(const QString &path, int baseYear) {
    QFile file(path);
    // A file that can't be opened counts as empty and so yields the fault about the tables.
    return Read(file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray(),
                QFileInfo(path).fileName().contains("v2"), baseYear);
}
