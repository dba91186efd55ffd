/*
 * Reads a show file of either format into a ShowContent, counts the universes of a file's patch,
 * and builds the document that gets saved. Reading goes section by section and stops when the
 * patch can't be read. Building first lets the windows store their views in the content, then
 * writes the sections in turn and calls `breathe` between them.
 */
#include "tarvik/document/show_file.h"

#include "common/files/attributes.h"
#include "tarvik/document/sections/commands_section.h"
#include "tarvik/document/sections/fading_buttons_section.h"
#include "tarvik/document/sections/groups_section.h"
#include "tarvik/document/sections/light_show.h"
#include "tarvik/document/sections/masks_section.h"
#include "tarvik/document/sections/params_section.h"
#include "tarvik/document/sections/patch_section.h"
#include "tarvik/document/sections/scenes/effect_scenes_section.h"
#include "tarvik/document/sections/scenes/pages_section.h"
#include "tarvik/document/sections/scenes/trigger_buttons_section.h"
#include "tarvik/document/sections/time_show_section.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

constexpr int kMostPackedUniverses = 16;  // greater shows are stored as plain text

bool ReadShow(CTarvikFile &file, ShowContent &content) {
    ReadMasks(file, content);
    // The patch alone can make reading fail. The masks read before it then stay in a half-filled
    // content, which the caller throws away.
    if (!ReadPatch(file, content)) {
        return false;
    }
    ReadGroups(file, content);
    ReadPages(file, content);
    ReadEffectScenes(file, content);
    ReadFadingButtons(file, content);
    ReadTimeShow(file, content);
    ReadCommands(file, content);
    ResolveTriggerButtonRefs(content);
    ReadParams(file, content);
    return true;
}

bool ReadLightShow(CTarvikFile &file, ShowContent &content) {
    if (!ReadPatch(file, content)) {
        return false;
    }
    ReadLightScenes(file, content);
    ReadLightParams(file, content);
    return true;
}

}  // namespace

FileReport ReadShowFile(const QString &path, ShowContent &content) {
    FileReport report;
    CTarvikFile file;
    if (!file.Load(path, &report.error)) {
        return report;
    }
    report.ok = IsLightShow(file) ? ReadLightShow(file, content) : ReadShow(file, content);
    // This reaches `content` because CShow::ReadContent has made it the show's own while it is
    // read. It also runs after a failed read.
    GetShow()->selection.RestoreSaved();
    if (report.ok) {
        // A show can open and still carry an error text: `ok` stays true when media are missing.
        report.error = file.MissingMediaNotice();
    }
    return report;
}

int CountUniverses(const QString &path) {
    int count = 0;
    CTarvikFile file;
    if (file.LoadStart(path, "VNGroups") && file.SelectSection("VNPatch")) {
        ForEachElement(file, "VNFixtures", [&] {
            ForEachElement(file, "VNFixture", [&] {
                int universe = 0;
                // The highest universe decides, not the number in use: fixtures in universes 0 and
                // 3 give a count of 4.
                AttributeReader{file}("VNUniverse", universe, 0, kMaxUniverses - 1);
                count = std::max(count, universe + 1);
            });
        });
    }
    return count;
}

CFileSaver::Document BuildShowDocument(CShow &show, const std::function<void()> &breathe) {
    GetDesk().StoreViews();
    const auto document = std::make_shared<CTarvikFile>();
    CTarvikFile &file = *document;
    file.NewDocument();
    ShowContent &content = show.Content();
    // The source is a parameter because WriteParams takes the whole show and the others its
    // content. Sections that are written without this helper get `breathe` themselves.
    const auto write = [&](auto section, auto &from) {
        section(file, from);
        breathe();
    };
    write(WriteParams, show);
    write(WriteMasks, content);
    WritePatch(file, content, breathe);
    breathe();
    write(WriteGroups, content);
    WritePages(file, content, breathe);
    WriteEffectScenes(file, content, breathe);
    breathe();
    write(WriteFadingButtons, content);
    write(WriteTimeShow, content);
    write(WriteCommands, content);
    // The flag asks for a packed file: 16 used universes still give true, 17 give false.
    return {document, content.allFixturesGroup->UsedUniverseCount() <= kMostPackedUniverses};
}
