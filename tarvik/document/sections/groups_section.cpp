/*
 * Writes the groups of a show to the section "VNGroups" and reads them back, with their views,
 * selections and sub-groups. WriteGroups and ReadGroups walk the list and hand each group to
 * WriteGroup or ReadGroup; the general group has an element of its own, which also holds the
 * preset controls. Reading depends on order: the general group comes first, ReadMembers then fills
 * another group from it, and ReadGroup after that restores the selection and sub-groups, which
 * name fixtures by number. The helpers share the cursor of the file, so one that goes down into an
 * element has to come back up before the next one starts.
 */
#include "tarvik/document/sections/groups_section.h"

#include <QtCore/QtMath>
#include <algorithm>

#include "common/files/attributes.h"
#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

namespace {

constexpr int kLargestZoom = 10'000;  // hundredths

// Names the view attributes once for both directions: with an AttributeWriter the group is const
// and its fields are stored, with an AttributeReader they are filled. A field added here is
// therefore written and read under the same name.
template <class Io, class Group>
void ForView(const Io &io, Group &group) {
    io("VNSceneDrawGrid", group.drawGrid);
    io("VNSceneMagnetGrid", group.magnetGrid);
    io("VNSceneColorBack", group.backColor);
    io("VNSceneDrawImageBack", group.drawImageBack);
    io("VNSceneImageBack", group.imageBack);
    io("VNSceneImageMode", group.imageMode);
}

template <class Io, class Config>
void ForPresetConfig(const Io &io, Config &config) {
    io("VNPosX", config.posX);
    io("VNPosY", config.posY);
    io("VNDisplayType", config.displayType, -1);
    io("VNDisplaySize", config.displaySize, -1);
    io("VNPrDisplayType", config.presetDisplayType, -1);
}

// --- Fixtures with their cells: the number, then one flag for each cell

QVector<int> CellsToRow(const CFixture &fixture, const QVector<bool> &cells) {
    // Fixture 12 with the cells true, false, true becomes 12, 1, 0, 1.
    QVector<int> row{fixture.id};
    for (const bool selected : cells) {
        row.append(selected);
    }
    return row;
}

// The reverse of CellsToRow: place 0 holds the number and is skipped, and a value other than 0
// counts as selected. A row with the number alone gives no cells.
QVector<bool> RowToCells(const QVector<int> &row) {
    QVector<bool> cells;
    for (int i = 1; i < row.size(); ++i) {
        cells.append(row[i] != 0);
    }
    return cells;
}

// The lists fixtures and fixtureCells run in parallel, so one index serves both. A fixture without
// a selected cell gets no row.
void WriteSelection(CTarvikFile &file, const CGroup &group) {
    IntRows rows;
    for (int i = 0; i < group.fixtures.size(); ++i) {
        if (group.fixtureCells[i].contains(true)) {
            rows.push_back(CellsToRow(*group.fixtures[i], group.fixtureCells[i]));
        }
    }
    WriteIntRows(file, "VNGrpSel", rows);
}

// The index from `fixtures` is used for group.fixtures and group.fixtureCells alike, so `fixtures`
// must have been built from this group's list in its present order.
void ReadSelection(CTarvikFile &file, CGroup &group, const CFixtureIds &fixtures) {
    IntRows rows;
    ReadIntRows(file, "VNGrpSel", rows);
    for (const QVector<int> &row : rows) {
        const int index = fixtures.IndexOf(row[0]);
        const QVector<bool> cells = RowToCells(row);
        // A row counts only if it has exactly as many cells as the fixture has now: 12, 1, 0, 1 is
        // dropped if fixture 12 has four cells. The fixture then keeps the cells it had.
        if (index < 0 || cells.size() != group.fixtureCells[index].size()) {
            continue;
        }
        group.fixtureCells[index] = cells;
        group.Select(*group.fixtures[index]);
    }
}

// --- The view

void WriteView(CTarvikFile &file, const CGroup &group, bool general) {
    file.WriteInt("VNScrollX", group.scroll.x());
    file.WriteInt("VNScrollY", group.scroll.y());
    ForView(AttributeWriter{file}, group);
    // Stored as whole hundredths: 1.25 is written as 125, and ReadView divides by 100 again.
    file.WriteInt("VNZoom", qRound(group.zoom * 100));
    if (general) {
        file.WriteInt("VNSceneRectX", group.sceneRect.width());
        file.WriteInt("VNSceneRectY", group.sceneRect.height());
    } else {
        file.WriteBool("VNCommonPos", group.commonPos);
        const QRect &crop = group.cropRect;
        // A rectangle without width or height isn't written, and ReadView leaves cropRect alone
        // when the attribute is missing.
        if (crop.isValid()) {
            WriteIntRows(file, "VNCropRect", {{crop.left(), crop.top(), crop.width(), crop.height()}});
        }
    }
}

void ReadView(CTarvikFile &file, CGroup &group, bool general) {
    const AttributeReader io{file};
    // These start with the present scroll and a zoom of 100, which is 1.0, because they are copied
    // to the group whether or not something was read into them.
    int x = group.scroll.x(), y = group.scroll.y(), zoom = 100;
    io("VNScrollX", x);
    io("VNScrollY", y);
    group.scroll = {x, y};
    ForView(io, group);
    file.ReadMediaPath("VNSceneImageBack", group.imageBack, group.drawImageBack);
    // Comes after the path is settled: without an image there is nothing to draw, whatever the
    // flag in the file says.
    group.drawImageBack &= !group.imageBack.isEmpty();
    io("VNZoom", zoom, 1, kLargestZoom);
    group.zoom = float(zoom) / 100;
    if (general) {
        int width = 0, height = 0;
        io("VNSceneRectX", width, 0);
        io("VNSceneRectY", height, 0);
        // Only the size is stored, so the scene of the general group starts at 0, 0 again after
        // loading.
        group.sceneRect = {0, 0, width, height};
        return;
    }
    io("VNCommonPos", group.commonPos);
    IntRows rows;
    if (ReadIntRows(file, "VNCropRect", rows) && rows.front().size() == 4) {
        group.cropRect = {rows[0][0], rows[0][1], rows[0][2], rows[0][3]};
    }
}

// --- Sub-groups

void WriteSubGroups(CTarvikFile &file, const CGroup &group) {
    // No element at all stands for an empty list; ReadSubGroups takes its absence the same way.
    if (group.subGroups.IsEmpty()) {
        return;
    }
    const ElementRef groupElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNSubGroups");
    file.WriteInt("VNNumber", group.subGroups.Count());
    for (const auto &subGroup : group.subGroups) {
        // The parent is given explicitly, because after the first round the cursor is in the
        // sub-group before.
        file.AddElement(list, "VNSubGroup");
        file.WriteString("VNName", subGroup->name);
        file.WriteInt("VNPosX", subGroup->place.column);
        file.WriteInt("VNPosY", subGroup->place.row);
        file.WriteColor("VNColor", subGroup->color);
        IntRows rows;
        for (const CellSelection &entry : subGroup->fixtures) {
            rows.push_back(CellsToRow(*entry.fixture, entry.cells));
        }
        WriteIntRows(file, "VNBeams", rows);
        subGroup->triggers.Save(file);
    }
    // WritePresetConfigs runs next for the general group and takes the current element as its
    // parent, so the cursor has to be back on the group.
    file.GoTo(groupElement);
}

void ReadSubGroups(CTarvikFile &file, CGroup &group, const CFixtureIds &fixtures) {
    if (!file.SelectElement("VNSubGroups")) {
        return;
    }
    const AttributeReader io{file};
    // Goes on until no element with the next index is found; the stored "VNNumber" isn't
    // consulted.
    for (int i = 0; file.SelectElement("VNSubGroup", i); ++i) {
        auto subGroup = std::make_unique<CSubGroup>();
        io("VNName", subGroup->name);
        io("VNPosX", subGroup->place.column, -1);
        io("VNPosY", subGroup->place.row, -1);
        io("VNColor", subGroup->color);
        subGroup->triggers.Load(file);
        IntRows rows;
        ReadIntRows(file, "VNBeams", rows);
        for (const QVector<int> &row : rows) {
            // A row needs the number and at least one cell. Rows for fixtures that the group
            // doesn't have are passed over.
            CFixture *fixture = row.size() < 2 ? nullptr : fixtures.Find(row[0]);
            if (!fixture) {
                continue;
            }
            QVector<bool> cells = RowToCells(row);
            // Unlike the selection, a row of another length is kept and fitted to the fixture: the
            // cells 1, 1 become 1, 1, 0, 0 for a fixture with four, and surplus cells are cut off.
            cells.resize(fixture->selectedCells.size());
            subGroup->fixtures.push_back({fixture, cells});
        }
        // A sub-group that has lost its last fixture is dropped, so the sub-groups in memory can
        // be fewer than those in the file.
        if (!subGroup->fixtures.empty()) {
            group.subGroups.Append(std::move(subGroup));
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

// --- Preset controls

void WritePresetConfigs(CTarvikFile &file, const CGroup &group) {
    const ElementRef groupElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNPresetConfigs");
    for (const CGroup::ProfileConfigs &entry : group.presetConfigs) {
        const ElementRef profile = file.AddElement(list, "VNProfileConfig");
        // Path and mode together identify the profile, since one path can occur with several
        // modes. FindProfile looks for the same pair.
        file.WriteString("VNFixtPath", entry.profile->fixtPath);
        file.WriteInt("VNMode", entry.profile->currentMode);
        for (const auto &config : entry.configs) {
            file.AddElement(profile, "VNPresetConfig");
            file.WriteInt("VNChannel", config->channel);
            file.WriteInt("VNChanIndType", config->channelIndexType);
            ForPresetConfig(AttributeWriter{file}, *config);
        }
    }
    file.GoTo(groupElement);
}

/// Older files don't say which mode is meant: the first one that the show uses.
const CFixtureProfileData *FindProfile(const CTarvikFile &file, const ShowContent &content) {
    QString path;
    int mode = 0;
    if (!file.ReadString("VNFixtPath", path)) {
        return nullptr;
    }
    // With a mode in the file both path and mode must agree; without one the path is enough.
    const bool anyMode = !file.ReadInt("VNMode", mode);
    for (const auto &profile : content.profiles) {
        if (profile->fixtPath == path && (anyMode || profile->currentMode == mode)) {
            return profile.get();
        }
    }
    return nullptr;
}

void ReadPresetConfigs(CTarvikFile &file, const ShowContent &content) {
    if (!file.SelectElement("VNPresetConfigs")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNProfileConfig", i); ++i) {
        const CFixtureProfileData *profile = FindProfile(file, content);
        for (int j = 0; file.SelectElement("VNPresetConfig", j); ++j) {
            int channel = -1, index = -1;
            // Channel and index type together say which control is meant, so an entry that lacks
            // either is skipped. The settings go into the config that the general group returns
            // for them, and nothing is read if it returns null.
            if (file.ReadInt("VNChannel", channel) && file.ReadInt("VNChanIndType", index)) {
                if (PresetConfig *config = content.allFixturesGroup->GetPresetConfig(profile, channel, index)) {
                    ForPresetConfig(AttributeReader{file}, *config);
                }
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

// --- Groups

template <class Item>
void WriteIds(CTarvikFile &file, const char *name, const QVector<Item *> &items) {
    // An empty list leaves no attribute behind.
    QVector<int> ids;
    for (const Item *item : items) {
        ids.append(item->id);
    }
    if (!ids.isEmpty()) {
        file.WriteIntList(name, ids);
    }
}

/// The fixtures and matrices of a group other than "General", which has all.
void ReadMembers(const CTarvikFile &file, CGroup &group, const CGroup &general, const CFixtureIds &all) {
    // Members are looked up by number among those of the general group, which must therefore be
    // complete by now. Numbers that aren't found are left out without failing the load.
    QVector<int> fixtures, matrices;
    file.ReadIntList("VNFixtures", fixtures);
    for (const int id : qAsConst(fixtures)) {
        if (CFixture *fixture = all.Find(id)) {
            group.AddFixture(*fixture);
        }
    }
    file.ReadIntList("VNMatrix", matrices);
    for (const int id : qAsConst(matrices)) {
        if (CMatrix *matrix = general.FindMatrix(id)) {
            group.AddMatrix(*matrix);
        }
    }
}

void WriteGroup(CTarvikFile &file, const CGroup &group, bool general) {
    file.WriteString("VNName", group.name);
    if (!general) {
        WriteIds(file, "VNFixtures", group.fixtures);
        WriteIds(file, "VNMatrix", group.matrices);
    }
    file.WriteInt("VNPage", group.linkedPage);
    group.triggers.Save(file);
    WriteView(file, group, general);
    WriteSelection(file, group);
    WriteSubGroups(file, group);
}

void ReadGroup(CTarvikFile &file, CGroup &group, bool general) {
    const AttributeReader io{file};
    io("VNName", group.name);
    io("VNPage", group.linkedPage, -1);
    group.triggers.SetShortCut(QString());  // that of a new show
    group.triggers.Load(file);
    ReadView(file, group, general);
    // Built here because the group must have its members first: from the patch for the general
    // group, from ReadMembers for the others.
    const CFixtureIds fixtures(group.fixtures);
    ReadSelection(file, group, fixtures);
    ReadSubGroups(file, group, fixtures);
}

}  // namespace

void WriteGroups(CTarvikFile &file, const ShowContent &content) {
    file.AddSection("VNGroups");
    file.WriteInt("VNNumber", content.groups.Count());
    const ElementRef groups = file.CurrentElement();
    for (const auto &group : content.groups) {
        const bool general = group.get() == content.allFixturesGroup;
        file.AddElement(groups, general ? "VNGlobalGroup" : "VNGroup");
        WriteGroup(file, *group, general);
        if (general) {
            WritePresetConfigs(file, *group);
        }
    }
}

void ReadGroups(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNGroups")) {
        return;
    }
    CGroup &general = *content.allFixturesGroup;
    if (file.SelectElement("VNGlobalGroup")) {
        ReadGroup(file, general, true);
        ReadPresetConfigs(file, content);
        file.SelectElement("..");
    }
    // One index over the general group serves the groups that follow; it is built once, after that
    // group has been read.
    const CFixtureIds all(general.fixtures);
    for (int i = 0; file.SelectElement("VNGroup", i); ++i) {
        CGroup &group = *content.groups.Append(std::make_unique<CGroup>(QString()));
        ReadMembers(file, group, general, all);
        ReadGroup(file, group, false);
        file.SelectElement("..");
    }
    // Taken at the end, when ReadSelection has restored what was selected in the general group.
    content.restoreSelFixtures = general.selectedFixtures;
    content.restoreSelItems = general.selectedMatrices;
}
