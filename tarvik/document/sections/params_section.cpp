/*
 * Saves and restores the settings of a show that belong to no single group or page, from the
 * stand-alone areas to the Art-Net nodes. Simple values are attributes of the section, numbers in
 * series are packed into integer lists, and presets and nodes have elements of their own.
 * WriteParams takes the live levels from the running show, while ReadParams only parks them in
 * savedLiveLevels. Scenes are stored by their index in a page and fixtures by their number, so
 * pages and patch have to be in place before reading.
 */
#include "tarvik/document/sections/params_section.h"

#include <algorithm>

#include "common/files/attributes.h"
#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/branding.h"

namespace {

constexpr int kHighestPosition = 0xffff;
constexpr int kHighestAreaBound = 1023;

// Used for writing and reading alike, so the names and the order can't drift apart. The flag
// stands before the picture because io.Media gets it as well.
template <class Io, class Content>
void ForAttributes(const Io &io, Content &content) {
    io("VNSceneMoveLocked", content.fixturesLocked);
    io("VNDrawPicture", content.effectsPictureOn);
    io.Media("VNPicture", content.effectsPicturePath, content.effectsPictureOn);
    io("VNDisplayMode", content.effectsPictureMode);
}

// --- Stand-alone areas: each takes the scenes of the page with its number

void WriteAreas(CTarvikFile &file, const ShowContent &content) {
    // Both lists have one entry for each of the kSaAreas areas, even where there is no page, so
    // that the place in the list tells the area. A missing page gives -1 for the scene.
    QVector<int> bounds, scenes;
    for (int i = 0; i < kSaAreas; ++i) {
        const CPage *page = content.pages.At(i);
        bounds.append(content.saAreaBounds[size_t(i)]);
        scenes.append(page ? page->scenes.IndexOf(content.saDefaultScenes[size_t(i)]) : -1);
    }
    file.WriteIntList("VNSAAreas", bounds);
    file.WriteIntList("VNDefaultStartScenes", scenes);
}

void ReadAreas(const CTarvikFile &file, ShowContent &content) {
    QVector<int> bounds, scenes;
    file.ReadIntList("VNSAAreas", bounds);
    // A shorter list from the file leaves the remaining areas as they are, and surplus entries are
    // ignored.
    for (int i = 0; i < std::min(bounds.size(), kSaAreas); ++i) {
        // Bounds from -1 to 1023 are taken; with 511, 2000 the first area gets 511 and the second
        // keeps its value.
        if (bounds[i] >= -1 && bounds[i] <= kHighestAreaBound) {
            content.saAreaBounds[size_t(i)] = bounds[i];
        }
    }
    file.ReadIntList("VNDefaultStartScenes", scenes);
    for (int i = 0; i < std::min(scenes.size(), kSaAreas); ++i) {
        if (const CPage *page = content.pages.At(i)) {
            // The index counts within the page of the same number, so the scenes must be in the
            // order they were saved in.
            content.saDefaultScenes[size_t(i)] = page->scenes.At(scenes[i]);
        }
    }
}

// --- Position presets

void WritePosPresets(CTarvikFile &file, const ShowContent &content) {
    if (content.posPresets.IsEmpty()) {
        return;
    }
    // The cursor ends up in the last fixture element written here, which is why WriteParams
    // returns to the section afterwards.
    file.AddPanTiltPositionsElement(content.posPresets.Count());
    for (const auto &preset : content.posPresets) {
        file.AddPanTiltPosElement();
        for (const CPositionPreset::Entry &entry : preset->entries) {
            file.AddPanTiltFixtElement(entry.fixture->id);
            file.WriteInt("VNPosX", entry.position.pan);
            file.WriteInt("VNPosY", entry.position.tilt);
        }
    }
}

void ReadPosPresets(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectElement("VNPanTiltPositions")) {
        return;
    }
    const AttributeReader io{file};
    const CFixtureIds fixtures(content.allFixturesGroup->fixtures);
    for (int i = 0; file.SelectElement("VNPanTiltPos", i); ++i) {
        // The preset is added before its entries are known and stays even if none of its fixtures
        // exist, so the presets after it keep their places.
        CPositionPreset &preset = *content.posPresets.Append(std::make_unique<CPositionPreset>());
        for (int j = 0; file.SelectElement("VNPanTiltFixt", j); ++j) {
            int id = -1;
            file.ReadInt("VNId", id);
            CPositionPreset::Entry entry{fixtures.Find(id), {}};
            io("VNPosX", entry.position.pan, 0, kHighestPosition);
            io("VNPosY", entry.position.tilt, 0, kHighestPosition);
            // Checked only after the position is read; an entry whose number has no fixture is
            // dropped.
            if (entry.fixture) {
                preset.entries.push_back(entry);
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void WriteArtNetNodes(CTarvikFile &file, const ShowContent &content) {
    if (content.artNetNodes.isEmpty()) {
        return;
    }
    file.AddArtNodesElement(content.artNetNodes.size());
    file.WriteInt("VNUniverses", content.UniverseCount());  // else only scenes tell it
    for (const QString &node : content.artNetNodes) {
        file.AddArtNodeElement(node);
    }
}

void ReadArtNetNodes(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectElement("VNArtNodes")) {
        return;
    }
    // Kept apart from the actual number of universes; this function doesn't change that one.
    file.ReadInt("VNUniverses", content.savedUniverses);
    for (int i = 0; file.SelectElement("VNArtNode", i); ++i) {
        QString node;
        if (file.ReadString("VNArtNodeData", node)) {
            content.artNetNodes.append(node);
        }
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

// --- Lists of channels: universe, address, level

void WriteChannelList(CTarvikFile &file, const char *name, const QVector<int> &levels) {
    if (!levels.isEmpty()) {
        file.WriteIntList(name, levels);
    }
}

// Takes the list in threes and keeps the channels that the show has. Of seven numbers the first
// six give two channels, and the odd one at the end is ignored.
void ReadChannelList(const CTarvikFile &file, const char *name, const ShowContent &content,
                     std::vector<Mask::Channel> &channels) {
    QVector<int> levels;
    file.ReadIntList(name, levels);
    for (int i = 0; i + 2 < levels.size(); i += 3) {
        if (content.IsChannel(levels[i], levels[i + 1])) {
            channels.push_back({levels[i], levels[i + 1], quint8(levels[i + 2])});
        }
    }
}

void WriteLiveLevels(CTarvikFile &file, const CShow &show) {
    QVector<int> levels;
    for (int universe = 0; universe < show.UniverseCount(); ++universe) {
        // Universes that the show doesn't use are left out, even if they have live marks.
        if (!show.Content().universeUsed[size_t(universe)]) {
            continue;
        }
        for (int address = 0; address < kUniverseChannels; ++address) {
            // The mark decides and not the level, so a channel held at 0 is stored too.
            if (show.layers.liveMarks[size_t(universe)][size_t(address)]) {
                levels << universe << address << show.layers.liveLevels[size_t(universe)][size_t(address)];
            }
        }
    }
    WriteChannelList(file, "VNLiveLevels", levels);
}

void WriteSaDimmerChoices(CTarvikFile &file, const ShowContent &content) {
    QVector<int> levels;
    for (const Mask::Channel &choice : content.saDimmerChoices) {
        levels << choice.universe << choice.address << choice.level;
    }
    WriteChannelList(file, "VNSADimmers", levels);
}

}  // namespace

void WriteParams(CTarvikFile &file, const CShow &show) {
    const ShowContent &content = show.Content();
    const AttributeWriter io{file};
    file.AddSection("VNParams");
    // Remembered because the helpers below move the cursor; attributes and elements that follow
    // them must still land in the section.
    const ElementRef params = file.CurrentElement();
    file.WriteString("ShowVersion", QString::fromLatin1(kProgramVersion));
    io.Optional("VNTriggersCfg", content.triggerPath);
    ForAttributes(io, content);
    WriteAreas(file, content);
    WriteLiveLevels(file, show);
    WriteSaDimmerChoices(file, content);
    WritePosPresets(file, content);
    file.GoTo(params);
    WriteArtNetNodes(file, content);
    file.AddElement(params, "VNEffectsTrigger");
    content.effectsTriggerSet.Save(file);
}

// Without the section the content keeps its values. The areas look up pages and scenes, and the
// presets look up fixtures, so none of this can run before those are loaded.
void ReadParams(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNParams")) {
        return;
    }
    file.ReadString("ShowVersion", content.showVersion);
    file.ReadMediaPath("VNTriggersCfg", content.triggerPath);
    ForAttributes(AttributeReader{file}, content);
    ReadAreas(file, content);
    ReadChannelList(file, "VNLiveLevels", content, content.savedLiveLevels);
    ReadChannelList(file, "VNSADimmers", content, content.saDimmerChoices);
    ReadPosPresets(file, content);
    ReadArtNetNodes(file, content);
    if (file.SelectElement("VNEffectsTrigger")) {
        content.effectsTriggerSet.Load(file);
    }
}
