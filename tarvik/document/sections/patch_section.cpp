/*
 * Writes the fixtures of a show together with the profiles and matrices they need, and rebuilds
 * these from the file. For writing, SortIntoLibraries gathers the fixtures that can share one copy
 * of a profile, and WriteLibraries stores each such set, in full or in the shorter form for 3D.
 * For reading, ReadFixtures takes one set at a time: first the profile, then the matrix, then the
 * fixtures, which point to both. ReadPatch keeps track of the highest universe and asks for a
 * restart if the desk has too few.
 */
#include "tarvik/document/sections/patch_section.h"

#include <QtCore/QHash>
#include <algorithm>

#include "common/profiles/profile_xml.h"
#include "tarvik/document/sections/fixture_section.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/settings/options_store.h"

namespace {

constexpr int kMostModes = 1000;
/// Every cell takes a channel at least.
constexpr int kMostCells = kMaxUniverses * kUniverseChannels;

/// Fixtures that are stored together, with one copy of their profile: those of a matrix, or all others that share it.
struct Library {
    // Null for a set that only shares a profile.
    const CMatrix *matrix = nullptr;
    const CFixtureProfileData *profile = nullptr;
    std::vector<CFixture *> fixtures;
};

// The key is the matrix if the fixture has one that exists, else the profile. With A and C on
// profile P and B in a matrix of the same profile, the result is A, C and then B: sets stand in
// the order of their first fixture.
std::vector<Library> SortIntoLibraries(const CGroup &group) {
    QHash<int, const CMatrix *> matrices;
    for (const CMatrix *matrix : group.matrices) {
        matrices.insert(matrix->id, matrix);
    }
    std::vector<Library> libraries;
    QHash<const void *, int> places;
    for (CFixture *fixture : group.fixtures) {
        const CMatrix *matrix = fixture->matrixId < 0 ? nullptr : matrices.value(fixture->matrixId);
        const void *key = matrix ? static_cast<const void *>(matrix) : fixture->profile;
        // A key not seen yet gets the place just past the end, which the next line takes as the
        // sign to add a set.
        const int place = places.value(key, int(libraries.size()));
        if (size_t(place) == libraries.size()) {
            libraries.push_back({matrix, fixture->profile, {}});
            places.insert(key, place);
        }
        libraries[size_t(place)].fixtures.push_back(fixture);
    }
    return libraries;
}

void WriteMatrix(CTarvikFile &file, const CMatrix &matrix, bool for3D) {
    file.AddMatrixElement(matrix.columns, matrix.rows);
    // The 3D form needs the size in cells but not the layouts in the groups.
    if (for3D) {
        return;
    }
    IntRows rows;
    for (const GroupLayout &layout : matrix.groupLayouts) {
        rows.push_back({layout.position.x(), layout.position.y(), layout.drawMode});
    }
    WriteIntRows(file, "VNGroupParams", rows);
}

void WriteLibraries(CTarvikFile &file, const ShowContent &content, bool for3D, const std::function<void()> &breathe) {
    const CGroup &group = *content.allFixturesGroup;
    if (group.fixtures.isEmpty()) {
        return;
    }
    file.AddSection("VNPatch");
    // Counts the fixtures, not the sets that follow.
    file.WriteInt("VNNumber", group.fixtures.size());
    const ElementRef patch = file.CurrentElement();
    for (const Library &library : SortIntoLibraries(group)) {
        const ElementRef element = file.AddElement(patch, "VNFixtures");
        file.AddElement("VNLibrary");
        file.WriteString("VNName", library.profile->fixtPath);
        // ReadLibrary takes a negative number to mean that there is no matrix.
        file.WriteInt("VNMatrixId", library.matrix ? library.matrix->id : -1);
        file.WriteInt("VNMode", library.profile->currentMode);
        WriteProfile(file, *library.profile, false);
        QHash<const CFixture *, QPoint> cells;
        if (library.matrix) {
            WriteMatrix(file, *library.matrix, for3D);
            for (const CMatrix::Entry &entry : library.matrix->fixtures) {
                cells.insert(entry.fixture, entry.rect.topLeft());
            }
        }
        const QSize size = CMatrix::FixtureSize(library.profile);
        for (CFixture *fixture : library.fixtures) {
            std::vector<GroupLayout> layouts = fixture->groupLayouts;
            if (library.matrix) {  // lies where its matrix has it
                // Layout 0 is replaced below, so it has to exist even if the fixture has none.
                layouts.resize(std::max<size_t>(layouts.size(), 1));
                layouts[0] = {cells.value(fixture), 1, library.matrix->GetGroupLayout(0).drawMode};
            }
            file.AddElement(element, "VNFixture");
            if (!for3D) {
                WriteFixture(file, *fixture, layouts);
                breathe();
                continue;
            }
            QPoint position = layouts.empty() ? QPoint() : layouts[0].position;
            if (library.matrix) {
                // From scene units to column and row: with fixtures of 20 by 10, the position 60,
                // 10 becomes 3, 1.
                position = {position.x() / size.width(), position.y() / size.height()};
            }
            Write3DFixture(file, *fixture, position);
        }
    }
}

/// The element "VNLibrary".
struct LibraryHeader {
    int matrixId = -1, columns = 0, rows = 0;
    std::vector<GroupLayout> layouts;  // of the matrix
    CFixtureProfileData *profile = nullptr;
};

void ReadMatrix(CTarvikFile &file, LibraryHeader &library) {
    const AttributeReader io{file};
    io("VNMatrixSizeX", library.columns, 0, kMostCells);
    io("VNMatrixSizeY", library.rows, 0, kMostCells);
    int drawMode = 0;
    io("VNDrawType", drawMode);
    IntRows rows;
    // The older list is tried only if the newer one is missing. Its rows have no draw mode and
    // take the common one: 4, 7 with draw mode 2 gives the same layout as the newer row 4, 7, 2.
    const bool old = !ReadIntRows(file, "VNGroupParams", rows) && ReadIntRows(file, "VNPosition", rows);
    for (const QVector<int> &row : rows) {
        if (row.size() == (old ? 2 : 3)) {
            library.layouts.push_back({{row[0], row[1]}, 1, old ? drawMode : row[2]});
        }
    }
    if (!rows.empty()) {
        return;
    }
    GroupLayout only;  // the light edition has no groups
    io("VNMatrixPosX", only.position.rx());
    io("VNMatrixPosY", only.position.ry());
    library.layouts.push_back(only);
}

/// A show holds the mode in use alone, and others tell by its number which mode of the profile it is. Older files don't
/// give the number: modes with as many channels count as the same one.
int GuessMode(const CFixtureProfileData &read, const ShowContent &content) {
    // If the known modes of this path are 0 with 8 channels and 2 with 16, a profile with 16
    // channels is mode 2, and one with 12 becomes mode 3, one past the highest.
    int next = 0;
    for (const auto &profile : content.profiles) {
        if (profile->fixtPath != read.fixtPath) {
            continue;
        }
        if (profile->GetChannelCount() == read.GetChannelCount()) {
            return profile->currentMode;
        }
        next = std::max(next, profile->currentMode + 1);
    }
    return std::min(next, kMostModes);
}

LibraryHeader ReadLibrary(CTarvikFile &file, ShowContent &content) {
    LibraryHeader library;
    file.ReadInt("VNMatrixId", library.matrixId);
    if (library.matrixId >= 0 && file.SelectElement("VNMatrix")) {
        ReadMatrix(file, library);
        file.SelectElement("..");
    }
    auto profile = std::make_unique<CFixtureProfileData>();
    ReadProfile(file, *profile);
    int mode = 0;
    if (file.HasAttribute("VNMode")) {
        AttributeReader{file}("VNMode", mode, 0, kMostModes);
    } else {
        // The new profile isn't in content.profiles yet, so it can't be matched with itself.
        mode = GuessMode(*profile, content);
    }
    // The one mode that was read moves to the place its number demands: for mode 3 the list grows
    // to four, and the swap puts it last with empty modes before it. The first resize also makes
    // sure that there is a mode to move.
    profile->modes.resize(1);
    profile->modes.resize(size_t(mode) + 1);
    std::swap(profile->modes.front(), profile->modes.back());
    profile->currentMode = mode;
    library.profile = content.profiles.Append(std::move(profile));
    library.profile->Refresh();
    return library;
}

CMatrix *MakeMatrix(const LibraryHeader &library, ShowContent &content) {
    // Multiplied in 64 bits, since each side alone may be as large as kMostCells. Past this check
    // both sides are at least 1, which AddToMatrix relies on for its limits.
    const qint64 cells = qint64(library.columns) * library.rows;
    if (library.matrixId < 0 || cells <= 0 || cells > kMostCells) {
        return nullptr;
    }
    CMatrix *matrix = content.matrices.Append(
        std::make_unique<CMatrix>(library.profile, library.matrixId, library.columns, library.rows));
    matrix->groupLayouts = library.layouts;
    return matrix;
}

void AddToMatrix(CMatrix &matrix, CFixture &fixture) {
    const QSize size = CMatrix::FixtureSize(matrix.profile);
    const QPoint position = fixture.GetGroupLayout(0).position;
    // Pulls a fixture that lies outside back to the edge: with 4 columns of width 20, x can be 0
    // to 60, so 75 becomes 60.
    const QPoint inside(std::clamp(position.x(), 0, (matrix.columns - 1) * size.width()),
                        std::clamp(position.y(), 0, (matrix.rows - 1) * size.height()));
    fixture.matrixId = matrix.id;
    matrix.AddFixture(&fixture, QRect(inside, size));
}

/// Returns the highest universe.
int ReadFixtures(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectElement("VNLibrary")) {
        return 0;
    }
    // Comes before the fixtures, because ReadFixture gets the profile and AddToMatrix the matrix
    // made from this header.
    const LibraryHeader library = ReadLibrary(file, content);
    file.SelectElement("..");
    CMatrix *matrix = MakeMatrix(library, content);
    int lastUniverse = 0;
    for (int i = 0; file.SelectElement("VNFixture", i); ++i) {
        // Null is skipped, and the loop still goes on to the next element.
        if (std::unique_ptr<CFixture> read = ReadFixture(file, library.profile)) {
            CFixture &fixture = *content.fixtures.Append(std::move(read));
            content.allFixturesGroup->AddFixture(fixture);
            if (fixture.invertPan || fixture.invertTilt) {
                content.invertedFixtures.append(&fixture);
            }
            if (matrix) {
                AddToMatrix(*matrix, fixture);
            }
            lastUniverse = std::max(lastUniverse, fixture.Universe());
        }
        file.SelectElement("..");
    }
    if (matrix) {
        // Waits until the last fixture is in the matrix.
        matrix->UpdateFixtureOrder();
        content.allFixturesGroup->AddMatrix(*matrix);
    }
    return lastUniverse;
}

}  // namespace

void WritePatch(CTarvikFile &file, const ShowContent &content, const std::function<void()> &breathe) {
    WriteLibraries(file, content, false, breathe);
}

void Write3DPatch(CTarvikFile &file, ShowContent &content) {
    // No callback is needed, because the branch for 3D doesn't call it.
    WriteLibraries(file, content, true, nullptr);
    for (const auto &fixture : content.fixtures) {
        // What the 3D side is given is now current, so changes are tracked from here on.
        fixture->updated = false;
    }
}

bool ReadPatch(CTarvikFile &file, ShowContent &content) {
    // A show without a patch is valid and needs no restart.
    if (!file.SelectSection("VNPatch")) {
        return true;
    }
    int lastUniverse = 0;
    for (int i = 0; file.SelectElement("VNFixtures", i); ++i) {
        lastUniverse = std::max(lastUniverse, ReadFixtures(file, content));
        file.SelectElement("..");
    }
    // Universes count from 0: if the desk has 4 and a fixture is in universe 5, the option is set
    // to 6 and the result is false. The fixtures have been added to the content by then.
    if (lastUniverse < content.UniverseCount()) {
        return true;
    }
    GetOptions()->nbUniverses = lastUniverse + 1;
    GetDesk().state.restartRequired = true;
    return false;
}
