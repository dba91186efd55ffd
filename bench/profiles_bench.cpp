// floor: common_data

#include <QFile>
#include <QTemporaryDir>

#include "bench/limits.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "common/profiles/profile_tables.h"
#include "common/profiles/profile_xml.h"
#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"

namespace {

// Times the work on fixture profiles, from reading the headers of 5000 files and loading one of
// them to grouping and linking channels in memory, and also the matching of triggers. The files
// are written once, on the first request for the library, and shared by the benchmarks that read
// from disk; the others build their data themselves. Reading headers is held against reading the
// same files in full, the rest against fixed times.
constexpr int kProfiles = 5000;

/// A moving head as manufacturers describe them: three modes with some twenty channels, full of presets.
CProfile MakeMovingHead() {
    CProfile profile;
    profile.fixtType = FixtureType::MovingHead;
    profile.modes.resize(3);
    for (CProfileChannelList &mode : profile.modes) {
        for (int type = ChannelType::Pan; type <= ChannelType::Blue; ++type) {
            CProfileChannel *channel = mode.Append(std::make_unique<CProfileChannel>());
            channel->type = type;
            channel->name = GetChannelTypeName(type, kDeskProfiles);
            // A channel that can't have presets gets none. The others get twelve, side by side: 0
            // to 19, 20 to 39 and so on up to 220 to 239, which stays within a byte.
            for (int i = 0; channel->HasPresets() && i < 12; ++i) {
                CProfilePreset *preset = channel->AddDimmerPreset(i * 20, i * 20 + 19, i == 0);
                // The remainder keeps the type between 1 and 56, and neighbouring channels start
                // with different ones.
                preset->type = 1 + (type + i) % 56;
                preset->name = QStringLiteral("%1 %2").arg(GetPresetTypeName(preset->type)).arg(i);
                preset->picture = GetPresetTypeIcon(preset->type, 0);
            }
        }
    }
    return profile;
}

/// The library of profiles, written once for all benchmarks.
class CLibrary {
public:
    CLibrary() {
        CProfile profile = MakeMovingHead();
        for (int i = 0; i < kProfiles; ++i) {
            // One number differs from file to file; everything else is the same profile saved
            // again.
            profile.sizeX = i;
            paths.append(folder.filePath(QStringLiteral("%1.op1").arg(i)));
            profile.Save(paths.last(), kDeskProfiles);
        }
    }

    // Declared before the paths and ready before the constructor's body writes into it. The files
    // disappear with it when the program ends.
    QTemporaryDir folder;
    QStringList paths;
};

const CLibrary &Library() {
    // Built on the first call. Callers ask for it before their timed part, so writing 5000 files
    // isn't counted.
    static const CLibrary library;
    return library;
}

void HeadersOfAllProfilesAgainstReadingTheFiles(benchmark::State &state) {
    const QStringList &paths = Library().paths;
    CompareTimes(
        state,
        [&paths] {
            int modes = 0;
            for (const QString &path : paths) {
                ProfileHeader header;
                ReadProfileHeader(path, header);
                modes += header.modeCount;
            }
            // Each file has three modes, so the sum must be 15000. A header that failed to load
            // would otherwise make the benchmark look faster.
            if (modes != 3 * kProfiles) {
                qFatal("The headers are wrong.");
            }
        },
        [&paths] {
            qint64 size = 0;
            for (const QString &path : paths) {
                // The yardstick reads every byte of the same files without parsing any; headers
                // may take three times as long.
                QFile file(path);
                file.open(QIODevice::ReadOnly);
                size += file.readAll().size();
            }
            benchmark::DoNotOptimize(size);
        },
        3);
}
BENCHMARK(HeadersOfAllProfilesAgainstReadingTheFiles)->Unit(benchmark::kMillisecond);

void LoadOneProfile(benchmark::State &state) {
    const QString path = Library().paths.first();
    for (auto _ : state) {
        // A new profile in each round, so loading never meets what an earlier round left.
        CProfile profile;
        profile.Load(path, kDeskProfiles);
        benchmark::DoNotOptimize(profile.GetChannelCount());
    }
    LimitTime(state, 5);
}
BENCHMARK(LoadOneProfile)->Unit(benchmark::kMillisecond);

void GroupTheChannelsOfOneProfile(benchmark::State &state) {
    CProfile profile = MakeMovingHead();
    for (auto _ : state) {
        benchmark::DoNotOptimize(ProfileTables::Build(*profile.Mode(), profile.GetBeamCount(), kDeskProfiles));
    }
    LimitTime(state, 0.1);
}
BENCHMARK(GroupTheChannelsOfOneProfile)->Unit(benchmark::kMillisecond);

/// The profile of a pixel matrix has three channels for each pixel, and every edit of one links them anew.
void EditAPixelMatrix(benchmark::State &state) {
    constexpr int kPixels = 128 * 128;
    CProfileChannelList mode;
    for (int i = 0; i < 3 * kPixels; ++i) {
        // Red and the two types after it by turns, for 3 * 16384 = 49152 channels.
        mode.Append(std::make_unique<CProfileChannel>())->type = ChannelType::Red + i % 3;
    }
    for (auto _ : state) {
        // Links the whole list even if one channel was edited, so the cost grows with the matrix.
        RelinkChannels(mode);
    }
    LimitTime(state, 40);
}
BENCHMARK(EditAPixelMatrix)->Unit(benchmark::kMillisecond);

/// A show full of triggers, all of which meet every change of the input between two frames.
void TestTenThousandTriggers(benchmark::State &state) {
    std::vector<CTriggerSet> sets(10000);
    for (size_t i = 0; i < sets.size(); ++i) {
        sets[i].dmxIn.kind = CDmxTrigger::Level;
        // The triggers are spread over 512 channels: 10000 is 19 * 512 + 272, so channels 0 to 271
        // have twenty each and the others nineteen.
        sets[i].dmxIn.channel = static_cast<int>(i % 512);
    }
    std::array<quint8, 512> levels{};
    CFaderMemory faders;
    for (auto _ : state) {
        // All levels go up by one, and 255 wraps to 0, so every round brings a change on all
        // channels. Equal levels would give the triggers nothing new.
        levels.fill(static_cast<quint8>(levels[0] + 1));
        // The memory lives outside the loop because a change shows only against the levels of the
        // round before.
        const TriggerEvent event = faders.Dmx(0, levels.data());
        int started = 0;
        for (const CTriggerSet &set : sets) {
            started += RunsCommand(set, event);
        }
        // Uses the count, so that the compiler can't drop the loop over the triggers.
        benchmark::DoNotOptimize(started);
    }
    LimitTime(state, 1);
}
BENCHMARK(TestTenThousandTriggers)->Unit(benchmark::kMillisecond);

}  // namespace
