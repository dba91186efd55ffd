/*
 * Saves and loads the fading buttons, each with its name, position, triggers and two lists of
 * scenes. Both lists go through the same code, driven by kLists, which pairs a member of the
 * button with its element names. A scene is stored as page index and position on the page and is
 * turned back into pointers on reading, which works only once the pages are loaded.
 */
#include "tarvik/document/sections/fading_buttons_section.h"

#include "common/files/attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/pages/page.h"

namespace {

/// A list of scenes, one to fade out and one to fade in.
struct SceneList {
    std::vector<CFadingButton::Entry> CFadingButton::*scenes;
    const char *list, *entry;
};
// Writing and reading both walk this table, so a changed name affects both, and files already
// saved with the old one lose that list.
constexpr SceneList kLists[] = {{&CFadingButton::fadeOut, "VNFBScenesOut", "VNFBSceneOut"},
                                {&CFadingButton::fadeIn, "VNFBScenesIn", "VNFBSceneIn"}};

template <class Io, class Button>
void ForAttributes(const Io &io, Button &button) {
    io("VNName", button.name);
    io("VNFBPos", button.position, -1);
}

}  // namespace

void WriteFadingButtons(CTarvikFile &file, const ShowContent &content) {
    file.AddSection("VNFadingButs");
    // The count is only written: reading goes on until no further element is found.
    file.WriteInt("VNNumber", content.fadingButtons.Count());
    // Adding elements moves the current one, so the parents are kept at each level: buttons, the
    // button, its list.
    const ElementRef buttons = file.CurrentElement();
    for (const auto &button : content.fadingButtons) {
        const ElementRef element = file.AddElement(buttons, "VNFadingBut");
        ForAttributes(AttributeWriter{file}, *button);
        button->triggers.Save(file);
        for (const SceneList &names : kLists) {
            const auto &scenes = (*button).*names.scenes;
            if (scenes.empty()) {
                continue;
            }
            const ElementRef list = file.AddElement(element, names.list);
            file.WriteInt("VNNumber", int(scenes.size()));
            for (const CFadingButton::Entry &entry : scenes) {
                file.AddElement(list, names.entry);
                file.WriteInt("VNFBScPage", entry.page->pageIndex);
                file.WriteInt("VNFBScScene", entry.scene->pagePosition);
            }
        }
    }
}

void ReadFadingButtons(CTarvikFile &file, ShowContent &content) {
    if (!file.SelectSection("VNFadingButs")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNFadingBut", i); ++i) {
        // An element without a name makes no button, but its position in the file still counts for
        // i.
        if (file.HasAttribute("VNName")) {
            CFadingButton &button = *content.fadingButtons.Append(std::make_unique<CFadingButton>());
            ForAttributes(AttributeReader{file}, button);
            button.triggers.Load(file);
            for (const SceneList &names : kLists) {
                if (!file.SelectElement(names.list)) {
                    // Nothing was selected here, so there is no step back to make either.
                    continue;
                }
                for (int j = 0; file.SelectElement(names.entry, j); ++j) {
                    int pageIndex = -1, sceneIndex = -1;
                    file.ReadInt("VNFBScPage", pageIndex);
                    file.ReadInt("VNFBScScene", sceneIndex);
                    CPage *page = content.pages.At(pageIndex);
                    // An entry whose page or scene doesn't exist is left out, and the button keeps
                    // the others.
                    if (CScene *scene = page ? page->scenes.At(sceneIndex) : nullptr) {
                        (button.*names.scenes).push_back({page, scene});
                    }
                    file.SelectElement("..");
                }
                // Each successful SelectElement needs its own step back; one too few and the
                // second list would be sought inside the first.
                file.SelectElement("..");
            }
        }
        file.SelectElement("..");
    }
}
