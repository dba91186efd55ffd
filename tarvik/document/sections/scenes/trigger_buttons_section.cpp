/*
 * Stores the trigger buttons of a page and reads them back, with the links to the scenes and
 * buttons they act on. In the file a link is a pair of numbers, page and place, with a start flag.
 * Reading keeps just these numbers, since a link may lead to a page that comes later;
 * ResolveTriggerButtonRefs turns them into pointers and has to run before the links are used.
 * Writing goes the other way and takes the numbers from the pointers where there are any.
 */
#include "tarvik/document/sections/scenes/trigger_buttons_section.h"

#include "common/base/erase_if.h"
#include "common/base/password.h"
#include "tarvik/document/sections/scenes/scene_attributes.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/pages/page.h"

namespace {

/// The three lists in which a button stores what it acts on.
struct LinkNames {
    const char *pages, *targets, *starts;
};
constexpr LinkNames kSceneLinks = {"VNPages", "VNScenes", "VNStart"};
constexpr LinkNames kButtonLinks = {"VNTrPages", "VNTriggers", "VNTrStart"};

// Serves both directions, so that the names used for writing and reading can't drift apart.
// `Io::kReads` tells which one it is.
template <class Io, class Button>
void ForAttributes(const Io &io, Button &button) {
    ForPlace(io, button.button);
    io("VNTriggerAutoRelease", button.mode, CTriggerButtonData::StartStop, CTriggerButtonData::AutoRelease);
    io("VNTriggerReleaseAll", button.releaseAll);
    io("VNButtonSize", button.button.size);
    ForLook(io, button.button);
    io("VNGo", button.go);
    io("VNPause", button.pause);
    io.Time("VNGoTime", button.goTime);
    // A button that goes to no time line is written without these two attributes. Reading always
    // asks for them.
    if (!Io::kReads && button.timeLineIndex < 0) {
        return;
    }
    io("VNTimeTab", button.timeLineIndex, -1);
    io("VNTimeMarker", button.markerIndex, -1);
}

int PlaceOf(const CScene &scene) {
    return scene.pagePosition;
}

int PlaceOf(const CTriggerButtonData &button) {
    return button.index;
}

// Entry i of the three lists together makes one link, so each link must add to all three.
template <class Link>
void WriteLinks(CTarvikFile &file, const std::vector<Link> &links, const LinkNames &names) {
    if (links.empty()) {
        return;
    }
    QVector<int> pages, targets, starts;
    for (const Link &link : links) {
        // Where the link is resolved, the present position counts, as pages and scenes may have
        // moved since it was read. The stored number is used only without a pointer.
        pages.append(link.page ? link.page->pageIndex : link.pageIndex);
        targets.append(link.target ? PlaceOf(*link.target) : link.targetIndex);
        starts.append(link.start);
    }
    file.WriteIntList(names.pages, pages);
    file.WriteIntList(names.targets, targets);
    file.WriteIntList(names.starts, starts);
}

template <class Link>
void ReadLinks(const CTarvikFile &file, std::vector<Link> &links, const LinkNames &names) {
    QVector<int> pages, targets, starts;
    // The lists are taken together or not at all: with 3 pages and 2 targets no link is read,
    // because it would be unclear which entries belong together.
    if (!file.ReadIntList(names.pages, pages) || !file.ReadIntList(names.targets, targets) ||
        !file.ReadIntList(names.starts, starts) || targets.size() != pages.size() || starts.size() != pages.size()) {
        return;
    }
    for (int i = 0; i < pages.size(); ++i) {
        Link &link = links.emplace_back();
        link.pageIndex = pages[i];
        link.targetIndex = targets[i];
        // Any number other than 1 counts as no start.
        link.start = starts[i] == 1;
    }
}

/// `list`: the page's scenes or buttons.
template <class Link, class List>
void Resolve(std::vector<Link> &links, const ShowContent &content, List CPage::*list) {
    // Both pointers are set anew from the numbers, whatever they were before. `list` is a member
    // pointer, so the same code looks in the scenes or in the buttons of the page found.
    for (Link &link : links) {
        link.page = content.pages.At(link.pageIndex);
        link.target = link.page ? (link.page->*list).At(link.targetIndex) : nullptr;
    }
    // Waits until the loop is done, as erasing moves the links. What goes here is also absent from
    // the next save.
    EraseIf(links, [](const Link &link) { return !link.target; });
}

}  // namespace

void WriteTriggerButtons(CTarvikFile &file, const CPage &page) {
    if (page.buttons.IsEmpty()) {
        return;
    }
    const ElementRef pageElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNTriggerButtons");
    file.WriteInt("VNNumber", page.buttons.Count());
    for (const auto &button : page.buttons) {
        // This changes the button itself, not just what is written, although the page is const:
        // the page holds pointers, and what they point to can still be changed.
        if (!IsProtectedPassword(button->password)) {
            button->password = ProtectPassword(button->password);
        }
        // Names its parent, because the cursor is still on the previous button after that one was
        // written.
        file.AddElement(list, "VNTriggerButton");
        file.WriteString("VNName", button->name);
        file.WriteString("VNPwd", button->password);
        ForAttributes(AttributeWriter{file}, *button);
        button->triggers.Save(file);
        file.WriteBool("VNPlayInCurPage", button->playInCurPage);
        WriteLinks(file, button->scenes, kSceneLinks);
        WriteLinks(file, button->buttons, kButtonLinks);
        button->timeTrigger.Save(file);
    }
    file.GoTo(pageElement);
}

void ReadTriggerButtons(CTarvikFile &file, CPage &page) {
    if (!file.SelectElement("VNTriggerButtons")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNTriggerButton", i); ++i) {
        CTriggerButtonData &button = page.AddTriggerButton(QString());
        // Takes away the colour the button was made with before ForAttributes reads its look.
        button.button.color = QColor();
        file.ReadString("VNName", button.name);
        file.ReadString("VNPwd", button.password);
        ForAttributes(AttributeReader{file}, button);
        button.triggers.Load(file);
        file.ReadBool("VNPlayInCurPage", button.playInCurPage);
        ReadLinks(file, button.scenes, kSceneLinks);
        ReadLinks(file, button.buttons, kButtonLinks);
        button.timeTrigger.Load(file);
        // Has to follow ForAttributes, which reads the size and look of the button.
        button.button.UpdatePicture();
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void ResolveTriggerButtonRefs(ShowContent &content) {
    for (const auto &page : content.pages) {
        for (const auto &button : page->buttons) {
            Resolve(button->scenes, content, &CPage::scenes);
            Resolve(button->buttons, content, &CPage::buttons);
        }
    }
}
