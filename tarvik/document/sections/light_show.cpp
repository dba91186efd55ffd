/*
 * Recognises shows of the light edition and turns their scenes, programs and view settings into
 * the pages and the general group of the desk. ReadLightScenes sets up a first page and lets
 * ReadScenes spread the scenes over pages by their area, adding pages as needed. ReadLightParams
 * then reads the common parameters, whose stand-alone areas refer to those pages, and puts the
 * scene view into the general group.
 */
#include "tarvik/document/sections/light_show.h"

#include "common/files/attributes.h"
#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/sections/params_section.h"
#include "tarvik/document/sections/scenes/scene_section.h"
#include "tarvik/document/sections/scenes/steps_section.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

constexpr int kMostAreas = 1000;  // a greater number is damage

CPage &AddPage(ShowContent &content, const QString &name) {
    content.currentPage = content.pages.Append(std::make_unique<CPage>(name));
    return *content.currentPage;
}

// Adds pages until the area has one: with a single page, area 2 adds "Zone 2" and "Zone 3" and
// returns the latter. An area out of range goes to the playing page instead, so a damaged number
// can't create pages without end.
CPage &PageOfArea(ShowContent &content, int area) {
    if (area < 0 || area >= kMostAreas) {
        return *content.playingPage;
    }
    while (content.pages.Count() <= area) {
        AddPage(content, QStringLiteral("Zone %1").arg(content.pages.Count() + 1));
    }
    return *content.pages.At(area);
}

/// Scenes control all channels of the fixtures in their steps. Only programs say which ones they mean.
void MarkStepFixtures(CScene &scene) {
    for (const auto &step : scene.steps) {
        for (const CFixtureLevelWriter &writer : step->Writers()) {
            const CFixture &fixture = writer.Fixture();
            // Channels beyond the end of the universe are left out.
            const int end = std::min(fixture.Address() + fixture.ChannelCount(), kUniverseChannels);
            for (int address = fixture.Address(); address < end; ++address) {
                scene.active.Set(fixture.Universe(), address);
            }
        }
    }
}

void ReadScenes(CTarvikFile &file, const char *section, bool programs, ShowContent &content) {
    if (!file.SelectSection(section)) {
        return;
    }
    const AttributeReader io{file};
    const CFixtureIds fixtures(content.allFixturesGroup->fixtures);
    for (int i = 0; file.SelectElement("VNScene", i); ++i) {
        int area = 0;
        // Programs have no area of their own and stay with area 0.
        if (!programs) {
            file.ReadInt("VNArea", area);
        }
        CScene &scene = *PageOfArea(content, area).scenes.Append(std::make_unique<CScene>(QString()));
        ReadScene(file, scene, content);
        io.Time("VNFade", scene.fadeIn);
        ReadSteps(file, scene, content, fixtures);
        if (!programs) {
            // Needs the steps that ReadSteps has just added.
            MarkStepFixtures(scene);
        }
        scene.ComputeDuration();
        file.SelectElement("..");
    }
}

}  // namespace

bool IsLightShow(CTarvikFile &file) {
    // The desk has its scenes in pages, and what the user sees in groups.
    return file.SelectSection("VNScenes") || file.SelectSection("VNPrograms") ||
           (file.SelectSection("VNParams") && file.HasAttribute("VNSceneRectX"));
}

void ReadLightScenes(CTarvikFile &file, ShowContent &content) {
    // Has to exist before the scenes are read, since PageOfArea falls back on it.
    content.playingPage = &AddPage(content, QStringLiteral("Scenes"));
    ReadScenes(file, "VNScenes", false, content);
    ReadScenes(file, "VNPrograms", true, content);
}

void ReadLightParams(CTarvikFile &file, ShowContent &content) {
    ReadParams(file, content);
    // ReadParams can leave the cursor in an element further down, so the section is selected
    // again.
    if (!file.SelectSection("VNParams")) {
        return;
    }
    CGroup &view = *content.allFixturesGroup;
    const AttributeReader io{file};
    int width = 0, height = 0;
    io("VNSceneRectX", width, 0);
    io("VNSceneRectY", height, 0);
    view.sceneRect = QRect(0, 0, width, height);
    io("VNSceneDrawGrid", view.drawGrid);
    io("VNSceneMagnetGrid", view.magnetGrid);
    io("VNSceneColorBack", view.backColor);
    io("VNSceneDrawImageBack", view.drawImageBack);
    file.ReadMediaPath("VNSceneImageBack", view.imageBack, view.drawImageBack);
    io("VNSceneImageMode", view.imageMode, 0);
    view.drawImageBack = view.drawImageBack && !view.imageBack.isEmpty();
}
