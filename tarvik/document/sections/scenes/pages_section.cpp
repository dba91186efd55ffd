/*
 * Writes and reads the pages, and on each page its attributes, triggers, scenes and trigger
 * buttons. WriteScene and ReadScene handle a scene without its steps and leave the cursor on its
 * element, where the steps are added or read next. A scene that was playing when the show was
 * saved is noted in content.restartScenes with its page and order, not started here.
 */
#include "tarvik/document/sections/scenes/pages_section.h"

#include "common/files/attributes.h"
#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/sections/scenes/scene_section.h"
#include "tarvik/document/sections/scenes/steps_section.h"
#include "tarvik/document/sections/scenes/trigger_buttons_section.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

// The flag comes before the picture because its value is passed along with it; on reading it must
// already be the stored one.
template <class Io, class Page>
void ForAttributes(const Io &io, Page &page) {
    io("VNName", page.name);
    io("VNDrawPicture", page.drawPicture);
    io.Media("VNPicture", page.picture, page.drawPicture);
    io("VNDisplayMode", page.displayMode);
}

void WriteScenes(CTarvikFile &file, const CPage &page, const ShowContent &content,
                 const std::function<void()> &breathe) {
    if (page.scenes.IsEmpty()) {
        return;
    }
    const ElementRef pageElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNScenes");
    file.WriteInt("VNNumber", page.scenes.Count());
    for (int i = 0; i < page.scenes.Count(); ++i) {
        // Not const, as WriteScene updates the password and the release list text in the scene
        // itself.
        CScene &scene = *page.scenes.At(i);
        file.AddElement(list, "VNScene");
        WriteScene(file, scene, page, content);
        breathe();
        WriteSteps(file, scene, breathe);
    }
    file.GoTo(pageElement);
}

void ReadScenes(CTarvikFile &file, CPage &page, ShowContent &content, const CFixtureIds &fixtures) {
    if (!file.SelectElement("VNScenes")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNScene", i); ++i) {
        CScene &scene = *page.scenes.Append(std::make_unique<CScene>(QString()));
        ReadScene(file, scene, content);
        ReadSteps(file, scene, content, fixtures);
        // Has to follow ReadSteps, since the steps aren't in the scene before.
        scene.ComputeDuration();
        bool playing = false;
        // WriteScene stores this flag as false for scenes that a time line brings back, so those
        // aren't queued a second time.
        if (file.ReadBool("VNPlayingScene", playing) && playing) {
            SavedPlay &play = content.restartScenes.emplace_back();
            play.page = &page;
            play.scene = &scene;
            file.ReadInt("VNPlayingOrder", play.order);
        }
        file.SelectElement("..");
    }
    // Done once the page has all its scenes, not after each one.
    page.RestoreSceneOrder();
    file.SelectElement("..");
}

}  // namespace

void WritePages(CTarvikFile &file, ShowContent &content, const std::function<void()> &breathe) {
    // All pages are numbered before the first one is written, so a scene's data can refer to pages
    // further on.
    for (int i = 0; i < content.pages.Count(); ++i) {
        content.pages.At(i)->pageIndex = i;
        content.pages.At(i)->NumberScenes();
    }
    file.AddSection("VNPages");
    file.WriteInt("VNNumber", content.pages.Count());
    const ElementRef pages = file.CurrentElement();
    for (const auto &page : content.pages) {
        file.AddElement(pages, "VNPage");
        ForAttributes(AttributeWriter{file}, *page);
        page->triggers.Save(file);
        WriteScenes(file, *page, content, breathe);
        WriteTriggerButtons(file, *page);
    }
}

void ReadPages(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNPages")) {
        return;
    }
    const CFixtureIds fixtures(content.allFixturesGroup->fixtures);
    for (int i = 0; file.SelectElement("VNPage", i); ++i) {
        CPage &page = *content.pages.Append(std::make_unique<CPage>(QString()));
        ForAttributes(AttributeReader{file}, page);
        page.triggers.Load(file);
        ReadScenes(file, page, content, fixtures);
        ReadTriggerButtons(file, page);
        file.SelectElement("..");
    }
}
