/*
 * Stores the matrix layout in two forms: flat matrices with a patch and profile each, or the
 * stages of a 3D volume that share one profile and wiring. On reading, the shared volume data
 * comes first; then each matrix is appended, sized, checked against the pixel limit and only after
 * that patched. A volume of grids is patched as a whole at the end, when its lowest start address
 * is known. The writing functions choose the same forms by layout.is3D, dmxOutput and the patch
 * kind, so these have to be set before either direction runs.
 */
#include "common/profiles/profile.h"
#include "common/profiles/profile_xml.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/layout/wiring.h"
#include "grelmo/project/output/universe_store.h"

namespace {

// Addresses count from 0 within their universe.
constexpr int kLastAddress = kUniverseChannels - 1;
constexpr size_t kFixturesPerBreath = 512;

/// Strips place their pixels between the cells, so their positions are stored in hundredths.
int PositionScale(const CMatrix &matrix) {
    return matrix.patchKind == PatchKind::Strips ? 100 : 1;
}

template <class Io, class Matrix>
void ForAddressRange(const Io &io, Matrix &matrix) {
    io("VNFirstAddr", matrix.firstAddress, 0, kLastAddress);
    io("VNLastAddr", matrix.lastAddress, 0, kLastAddress);
}

template <class Io, class Matrix>
void ForStripGrid(const Io &io, Matrix &matrix) {
    io("VNMatrixEditSizeX", matrix.editColumns, 0, kLongestSide);
    io("VNMatrixEditSizeY", matrix.editRows, 0, kLongestSide);
    io("VNMatrixOffsetX", matrix.editOffsetX);
    io("VNMatrixOffsetY", matrix.editOffsetY);
}

// --- Reading

/// Reads one section, and keeps count so that nothing is made before it is known to be small enough.
class CMatricesReader {
public:
    CMatricesReader(CProjectXml &file, ProjectContent &content)
        : file(file), io{file}, layout(content.layout), dmxOutput(content.dmxOutput) {}

    bool Read() {
        if (layout.is3D) {
            file.Within("VNMatrixs", [this] { ReadVolume(); });
        }
        // After the first matrix that doesn't fit, the short circuit keeps ReadMatrix from running
        // for the later ones.
        file.ForEachIn("VNMatrixs", "VNMatrix", [this] { fits = fits && ReadMatrix(); });
        const CMatrix *first = layout.matrices.At(0);
        // Grid stages get their channels together, so this has to wait until the last one is read.
        // The first stage speaks for the whole volume. Custom stages already have their channel
        // maps from ReadStagePatch.
        if (fits && layout.is3D && first && first->patchKind == PatchKind::Grid) {
            Patch3DMatrices(layout, volumeStart.value_or(0));
        }
        return fits;
    }

private:
    // Falls back on the RGB profile if the stored one can't be read. The derived values have to be
    // updated here, because the profile is const once it is handed out.
    std::shared_ptr<const CProfile> ReadOwnProfile() const {
        auto profile = std::make_shared<CProfile>();
        if (!ReadProfile(file, *profile)) {
            return CreateRgbProfile();
        }
        profile->UpdateDerived();
        return profile;
    }

    // Has to run before the matrices are read, as each stage takes volumeProfile from here.
    void ReadVolume() {
        io("VNMatrixXYWay", layout.xyWay, 0, kWiringWays - 1);
        io("VNMatrixZWay", layout.zWay);
        file.Within("VNCustomMatrix", [this] { ReadCustomVolume(layout.custom3D); });
        volumeProfile = ReadOwnProfile();
    }

    void ReadCustomVolume(Custom3DLayout &custom) {
        file.ReadIntList("VNAddresses", custom.addresses);
        // These addresses count through all universes. One outside the range moves to its nearer
        // end instead of being dropped, so the list keeps its length and the others their index.
        for (int &address : custom.addresses) {
            address = std::clamp(address, 0, kAllChannels - 1);
        }
        QVector<int> numbers;
        file.ReadIntList("VNPositions", numbers);
        // The numbers are pairs of x and y. From 4, 7, 2 comes the position (4, 7), and the 2
        // without a partner is ignored.
        for (int i = 0; i + 1 < numbers.size(); i += 2) {
            custom.positions.append({numbers[i], numbers[i + 1]});
        }
        file.ForEachIn("VNStages", "VNStates", [&] {
            if (QVector<bool> flags; file.ReadFlags("VNBuffer", flags)) {
                custom.stages.push_back(flags);
            }
        });
    }

    bool ReadMatrix() {
        CMatrix &matrix = *layout.matrices.Append(std::make_unique<CMatrix>());
        io("VNName", matrix.name);
        io("VNMatrixPatch", matrix.patchKind, PatchKind::Strips);
        file.ReadHundredths("VNMatrixPosX", matrix.viewOffsetX);
        file.ReadHundredths("VNMatrixPosY", matrix.viewOffsetY);
        // The sides get no real upper limit here, because ApplySize has to see the stored numbers
        // to refuse a matrix that is too large.
        io("VNMatrixSizeX", matrix.width, 0, std::numeric_limits<int>::max());
        io("VNMatrixSizeY", matrix.height, 0, std::numeric_limits<int>::max());
        io("VNMatrixOut", matrix.outputKind, OutputKind::Dimmer);
        // Needed before ApplySize, which works out the size in cells from the profile. A flat
        // matrix without DMX output gets no profile.
        if (layout.is3D || dmxOutput) {
            matrix.profile = layout.is3D ? volumeProfile : ReadOwnProfile();
        }
        if (!ApplySize(matrix)) {
            return false;
        }
        if (layout.is3D) {
            ReadStagePatch(matrix);
        } else if (dmxOutput) {
            ReadFlatPatch(matrix);
        }
        return true;
    }

    // Checks the sides twice: as stored, so that the numbers are small enough to calculate with,
    // and again after the profile has enlarged them. The pixels add up over all matrices, so many
    // small ones can exceed the limit together.
    bool ApplySize(CMatrix &matrix) {
        if (std::max(matrix.width, matrix.height) > kLongestSide) {
            return false;
        }
        // Has to be taken before ApplyProfileSize changes width and height. The cast comes before
        // the multiplication, which could overflow an int.
        const qint64 fixtures = qint64(matrix.width) * matrix.height;
        matrix.ApplyProfileSize(layout.is3D);
        // A damaged profile may pile any number of beams onto one pixel, and a grid gets an entry for each.
        const bool hasEntryPerBeam = !layout.is3D && matrix.patchKind == PatchKind::Grid;
        // The larger of two counts is added. A grid of 10 by 4 fixtures with 2 by 3 cells each has
        // 20 by 12, or 240 pixels; if its profile lists 9 cells per fixture, 40 times 9 makes 360
        // entries, and 360 is added.
        pixels +=
            std::max(qint64(matrix.width) * matrix.height, hasEntryPerBeam ? fixtures * matrix.cellsPerFixture : 0);
        return std::max(matrix.width, matrix.height) <= kLongestSide && pixels <= kMostPixels;
    }

    void ReadPlan(CMatrix &matrix) {
        file.ReadMediaPath("VNMatrixBack", matrix.backgroundFile);
        // Whether there is a picture isn't stored by itself but follows from the path.
        matrix.hasBackground = !matrix.backgroundFile.isEmpty();
        file.ReadHundredths("VNMatrixBgAlpha", matrix.backgroundAlpha, 0, 1);
    }

    void ReadStagePatch(CMatrix &matrix) {
        if (matrix.patchKind == PatchKind::Custom) {
            ReadPlan(matrix);
            ReadFixtures(matrix);
            // ReadMatrix has just appended this stage, so the last index is its own.
            matrix.UpdateChannelMap(layout.matrices.Count() - 1);
            return;
        }
        if (int start = 0; file.ReadInt("VNAddress", start)) {
            // Keeps the lowest address of the stages: 40, 10 and 25 give 40, then 10, then 10
            // again. A stage without an address changes nothing.
            volumeStart = std::min(start, volumeStart.value_or(start));
        }
        ForAddressRange(io, matrix);
        io("VNJumpUniverse", matrix.jumpUniverse);
    }

    void ReadFlatPatch(CMatrix &matrix) {
        if (matrix.patchKind == PatchKind::Grid) {
            int start = 0;
            file.ReadInt("VNAddress", start);
            // The range and the wiring way are read first, so that they are in the matrix when
            // PatchMatrix works on it.
            ForAddressRange(io, matrix);
            io("VNMatrixXYWay", matrix.wiringWay, 0, kWiringWays - 1);
            PatchMatrix(matrix, start);
            return;
        }
        ReadPlan(matrix);
        ReadFixtures(matrix);
        // Comes after the fixtures, since the map has to cover the patch entries that they add.
        matrix.UpdateChannelMap(CMatrix::kEveryCell);
        if (matrix.patchKind == PatchKind::Strips) {
            ForStripGrid(io, matrix);
            // An index points into the patch, so the fixtures have to be read before: with 8
            // entries it may run from 0 to 7.
            file.ForEachIn("VNStrips", "VNStrip",
                           [&] { io("VNIndex", matrix.stripIndexes.emplace_back(), 0, int(matrix.patch.size()) - 1); });
        }
    }

    // Leaves out a fixture whose channel doesn't exist or whose position lies further than
    // kLongestSide from zero, and goes on with the next. A stored x of 250 becomes 2.5 on a matrix
    // of strips and stays 250 on others.
    void ReadFixtures(CMatrix &matrix) {
        const double scale = PositionScale(matrix);
        file.ForEachIn("VNFixtures", "VNFixture", [&] {
            int universe = 0, address = 0, x = 0, y = 0;
            file.ReadInt("VNUniverse", universe);
            file.ReadInt("VNAddress", address);
            file.ReadInt("VNPosX", x);
            file.ReadInt("VNPosY", y);
            if (IsChannel(universe, address) && std::abs(x / scale) <= kLongestSide &&
                std::abs(y / scale) <= kLongestSide) {
                matrix.AppendPatchEntry({universe, address, float(x / scale), float(y / scale)});
            }
        });
    }

    CProjectXml &file;
    const AttributeReader io;
    CMatrixLayout &layout;
    // Copied when the reader is made; a later change in the content has no effect on it.
    const bool dmxOutput;
    std::shared_ptr<const CProfile> volumeProfile;
    // Empty until a stage has an address. Starting from 0 instead, the minimum could never rise
    // above it.
    std::optional<int> volumeStart;
    qint64 pixels = 0;
    bool fits = true;
};

// --- Writing

void WriteCommon(CProjectXml &file, const CMatrix &matrix, bool sizeInFixtures) {
    file.WriteString("VNName", matrix.name);
    file.WriteInt("VNMatrixPatch", int(matrix.patchKind));
    file.WriteHundredths("VNMatrixPosX", matrix.viewOffsetX);
    file.WriteHundredths("VNMatrixPosY", matrix.viewOffsetY);
    // Undoes the enlargement by the profile: a grid 20 cells wide with fixtures of 2 cells is
    // stored as 10. The cell sizes must not be 0 here. Stages, strips and matrices without DMX
    // output are stored undivided.
    file.WriteInt("VNMatrixSizeX", matrix.width / (sizeInFixtures ? matrix.cellWidth : 1));
    file.WriteInt("VNMatrixSizeY", matrix.height / (sizeInFixtures ? matrix.cellHeight : 1));
    file.WriteInt("VNMatrixOut", int(matrix.outputKind));
}

void WriteOwnProfile(CProjectXml &file, const CMatrix &matrix) {
    if (matrix.profile) {
        WriteProfile(file, *matrix.profile, true);
    }
}

void WriteFixtures(CProjectXml &file, const CMatrix &matrix) {
    const ElementRef element = file.CurrentElement();
    const ElementRef list = file.AddList(element, "VNFixtures", int(matrix.patch.size()));
    for (size_t i = 0; i < matrix.patch.size(); ++i) {
        const PatchEntry &entry = matrix.patch[i];
        file.AddElement(list, "VNFixture");
        file.WriteInt("VNUniverse", entry.universe);
        file.WriteInt("VNAddress", entry.address);
        // Reverses the division in ReadFixtures: 2.5 on a strip becomes 250. With a scale of 1, a
        // fraction is lost.
        file.WriteInt("VNPosX", TruncateScaled(entry.x, PositionScale(matrix)));
        file.WriteInt("VNPosY", TruncateScaled(entry.y, PositionScale(matrix)));
        // True for entries 0, 512, 1024 and so on, so even a short list calls it once.
        if (i % kFixturesPerBreath == 0) {
            file.Breathe();
        }
    }
    // WriteFlatMatrix adds the list of strips to the current element, which has to be the matrix
    // again.
    file.GoTo(element);
}

/// The picture on which a matrix was wired.
void WritePlan(CProjectXml &file, const CMatrix &matrix) {
    if (matrix.hasBackground) {
        file.WriteString("VNMatrixBack", matrix.backgroundFile);
        file.WriteHundredths("VNMatrixBgAlpha", matrix.backgroundAlpha);
    }
}

void WriteGridRange(CProjectXml &file, const CMatrix &matrix) {
    file.WriteInt("VNAddress", matrix.GetFirstChannel());
    ForAddressRange(AttributeWriter{file}, matrix);
}

// Expects at least one stage, which WriteMatrices ensures, and takes patch kind and profile from
// the first for all of them.
void WriteVolume(CProjectXml &file, const CMatrixLayout &layout) {
    const ElementRef section = file.CurrentElement();
    const CMatrix &first = *layout.matrices.At(0);
    file.WriteInt("VNMatrixPatch", int(first.patchKind));
    file.WriteInt("VNMatrixXYWay", layout.xyWay);
    file.WriteInt("VNMatrixZWay", layout.zWay);
    if (first.patchKind == PatchKind::Custom) {
        QVector<int> numbers;
        for (const QPoint &position : layout.custom3D.positions) {
            numbers << position.x() << position.y();
        }
        file.AddElement("VNCustomMatrix");
        file.WriteIntList("VNAddresses", layout.custom3D.addresses);
        file.WriteIntList("VNPositions", numbers);
        const ElementRef stages = file.AddElement("VNStages");
        for (const QVector<bool> &stage : layout.custom3D.stages) {
            file.AddElement(stages, "VNStates");
            file.WriteFlags("VNBuffer", stage);
        }
        // The profile belongs to the section, where ReadVolume looks for it, and not into the
        // custom matrix that was just written.
        file.GoTo(section);
    }
    WriteOwnProfile(file, first);
}

// Stores no profile, because the stages share the one from WriteVolume. Custom stages have
// fixtures, and grid stages just their address range.
void WriteStage(CProjectXml &file, const CMatrix &matrix) {
    WriteCommon(file, matrix, false);
    if (matrix.patchKind == PatchKind::Custom) {
        WritePlan(file, matrix);
        WriteFixtures(file, matrix);
        return;
    }
    WriteGridRange(file, matrix);
    file.WriteBool("VNJumpUniverse", matrix.jumpUniverse);
}

void WriteFlatMatrix(CProjectXml &file, const CMatrix &matrix) {
    const bool isStrips = matrix.patchKind == PatchKind::Strips;
    WriteCommon(file, matrix, !isStrips);
    WriteOwnProfile(file, matrix);
    if (matrix.patchKind == PatchKind::Grid) {
        WriteGridRange(file, matrix);
        file.WriteInt("VNMatrixXYWay", matrix.wiringWay);
        return;
    }
    if (isStrips) {
        ForStripGrid(AttributeWriter{file}, matrix);
    }
    WritePlan(file, matrix);
    WriteFixtures(file, matrix);
    if (isStrips) {
        const ElementRef strips = file.AddList(file.CurrentElement(), "VNStrips", int(matrix.stripIndexes.size()));
        for (const int index : matrix.stripIndexes) {
            file.AddElement(strips, "VNStrip");
            file.WriteInt("VNIndex", index);
        }
    }
}

}  // namespace

// False means that the matrices are too large. The content then holds those read so far, the last
// of them without a patch, and isn't fit for use.
bool ReadMatrices(CProjectXml &file, ProjectContent &content) {
    return CMatricesReader(file, content).Read();
}

void WriteMatrices(CProjectXml &file, const ProjectContent &content) {
    const CMatrixLayout &layout = content.layout;
    // Without matrices there is no section at all, and WriteVolume can rely on a first one.
    if (layout.matrices.IsEmpty()) {
        return;
    }
    const ElementRef section = file.AddList(file.RootElement(), "VNMatrixs", layout.matrices.Count());
    if (layout.is3D) {
        WriteVolume(file, layout);
    }
    for (const auto &matrix : layout.matrices) {
        file.AddElement(section, "VNMatrix");
        if (layout.is3D) {
            WriteStage(file, *matrix);
        } else if (content.dmxOutput) {
            WriteFlatMatrix(file, *matrix);
        } else {
            // Without DMX output there is neither profile nor patch to store, and ReadMatrix
            // doesn't look for them either.
            WriteCommon(file, *matrix, false);
        }
        file.Breathe();
    }
}
