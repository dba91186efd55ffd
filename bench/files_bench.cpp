// How fast the files of the suite are read and written, for a show with 5,000 steps of 50 fixtures.
// floor: common_ground
#include <QFile>
#include <QTemporaryDir>
#include <QXmlStreamReader>

#include "bench/limits.h"
#include "common/files/vn_file.h"

namespace {

// Builds a large show and a set of fixture profiles as XML and times how they are read, written,
// opened, saved and scanned. ReadTree, WriteTree and ScanProfiles run beside a plain yardstick on
// the same data, either a bare run of the XML reader or a plain read of the files, which makes
// them depend less on the machine. OpenShow and SaveShow have a fixed limit of time instead. All
// file work happens in temporary folders, which go when the benchmark ends.
constexpr int kSteps = 5000;
constexpr int kFixtures = 50;
constexpr int kProfiles = 5000;

CVNFile BuildShow() {
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    const ElementRef scene = file.AddElement("VNScene");
    // Six levels of 128, which take three digits each as decimal numbers.
    const QByteArray levels(6, '\x80');
    for (int step = 0; step < kSteps; ++step) {
        const ElementRef stepElement = file.AddElement(scene, "VNStep");
        file.WriteString("VNName", QStringLiteral("Step"));
        file.WriteInt("VNFadeTime", step);
        for (int fixture = 0; fixture < kFixtures; ++fixture) {
            // The writes below name no element and belong to the one added last, so the order of
            // these calls decides where the values land.
            file.AddElement(stepElement, "VNFixture");
            file.WriteInt("VNId", fixture);
            file.WriteBool("VNOn", true);
            file.WriteDecimalBytes("VNDmx", levels);
        }
    }
    return file;
}

const CVNFile &Show() {
    // Built at the first call and shared from then on. ReadTree and WriteTree make that call
    // before their timing starts.
    static const CVNFile show = BuildShow();
    return show;
}

// Goes through every token and keeps nothing, so it's the least that reading this XML can cost
// with Qt's reader.
void RunOver(const QByteArray &xml) {
    QXmlStreamReader reader(xml);
    while (!reader.atEnd()) {
        reader.readNext();
    }
}

void ReadTree(benchmark::State &state) {
    const QByteArray xml = Show().GetXml(1);
    state.SetLabel(std::to_string(xml.size() / 1'000'000) + " MB");
    CVNFile file(QStringLiteral("2.0"));
    CompareTimes(
        state, [&] { file.LoadXml(xml); }, [&] { RunOver(xml); }, 3);
}
BENCHMARK(ReadTree)->Unit(benchmark::kMillisecond);

void WriteTree(benchmark::State &state) {
    const QByteArray xml = Show().GetXml(1);
    CompareTimes(
        state, [] { Show().GetXml(1); }, [&] { RunOver(xml); }, 3);
}
BENCHMARK(WriteTree)->Unit(benchmark::kMillisecond);

/// What a show reader does, without the objects that it fills.
int ReadSteps(CVNFile &file) {
    // Adds up what was read so that the caller has a result to hold on to. A step gives 1225 for
    // the ids 0 to 49 and 50 * 6 = 300 for the levels; 5000 steps make 7,625,000, well within an
    // int.
    int sum = 0;
    QByteArray levels;
    file.SelectElement("VNScene");
    // The loop ends at the first index that has no element, so the reader needs no count
    // beforehand.
    for (int step = 0; file.SelectElement("VNStep", step); ++step) {
        for (int fixture = 0; file.SelectElement("VNFixture", fixture); ++fixture) {
            int id = 0;
            bool on = false;
            file.ReadInt("VNId", id);
            file.ReadBool("VNOn", on);
            file.ReadDecimalBytes("VNDmx", levels);
            sum += id + levels.size();
            // Back up to the step. Without it the next fixture would be looked for inside this
            // one.
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
    return sum;
}

void OpenShow(benchmark::State &state) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    // Saved once outside the loop, so only reading is timed.
    Show().Save(path, true);
    for (auto _ : state) {
        CVNFile file(QStringLiteral("2.0"));
        file.Load(path);
        // Uses the sum, or the compiler might drop reading whose result nobody needs.
        benchmark::DoNotOptimize(ReadSteps(file));
    }
    LimitTime(state, 300);
}
BENCHMARK(OpenShow)->Unit(benchmark::kMillisecond);

void SaveShow(benchmark::State &state) {
    const QTemporaryDir folder;
    for (auto _ : state) {
        // The tree is built anew each time, so the limit covers building and writing together.
        BuildShow().Save(folder.filePath(QStringLiteral("show.ol3")), true);
    }
    LimitTime(state, 700);
}
BENCHMARK(SaveShow)->Unit(benchmark::kMillisecond);

CVNFile BuildProfile() {
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    const ElementRef profile = file.AddElement("VNProfile");
    // The properties stand before the modes, which lets ScanProfiles find the type without the
    // long part of the file.
    file.AddElement(profile, "VNProperties");
    for (const char *const name : {"VNFixtPath", "VNFixtType", "VNShapeType", "VNPictureIndex", "VN3DObject"}) {
        file.WriteInt(name, 12);
    }
    file.AddElement(profile, "VNModes");
    const ElementRef mode = file.AddElement("VNMode");
    // 16 channels with 8 presets each make 128 presets, by far the larger part of the file.
    for (int channel = 0; channel < 16; ++channel) {
        const ElementRef element = file.AddElement(mode, "VNChannel");
        for (int preset = 0; preset < 8; ++preset) {
            file.AddElement(element, "VNPreset");
            file.WriteInt("VNPresetType", preset);
            file.WriteString("VNPresetName", QStringLiteral("Preset %1 %2").arg(channel).arg(preset));
            file.WriteInt("VNPresetDmxStart", preset * channel);
            // The highest is 7 * 32 + 15 = 239, so every end fits a DMX value.
            file.WriteInt("VNPresetDmxEnd", preset * 32 + channel);
        }
    }
    return file;
}

void ScanProfiles(benchmark::State &state) {
    const QTemporaryDir folder;
    QStringList paths;
    const CVNFile profile = BuildProfile();
    for (int i = 0; i < kProfiles; ++i) {
        paths += folder.filePath(QStringLiteral("%1.op1").arg(i));
        // All the files are written before either side is timed.
        profile.Save(paths.last(), true);
    }
    const auto scan = [&paths] {
        for (const QString &path : paths) {
            CVNFile file(QStringLiteral("2.0"));
            int type = 0;
            // Names the modes as the place to stop, as the type comes before them. The chain ends
            // at the first step that fails, and the type then stays 0.
            const bool read = file.LoadStart(path, "VNModes") && file.SelectElement("VNProfile") &&
                              file.SelectElement("VNProperties") && file.ReadInt("VNFixtType", type);
            benchmark::DoNotOptimize(read);
        }
    };
    // The yardstick opens the same files and reads them to the end, but looks at nothing in them.
    const auto readFiles = [&paths] {
        for (const QString &path : paths) {
            QFile file(path);
            const bool open = file.open(QIODevice::ReadOnly);
            benchmark::DoNotOptimize(open);
            benchmark::DoNotOptimize(file.readAll());
        }
    };
    CompareTimes(state, scan, readFiles, 3);
}
BENCHMARK(ScanProfiles)->Unit(benchmark::kMillisecond);

}  // namespace
