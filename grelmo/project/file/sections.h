#pragma once

#include "common/files/attributes.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/project_content.h"

class CPlaySlots;

// The sections of a project file. Readers start at the root and come back to it; a section that is missing, and an
// attribute that is missing or out of range, leave what the content has. Writers add their section to the root.

void ReadParams(CProjectXml &file, ProjectContent &content);
void WriteParams(CProjectXml &file, const ProjectContent &content);
void ReadViewOptions(CProjectXml &file, ProjectContent &content);
void WriteViewOptions(CProjectXml &file, const ProjectContent &content);
void ReadDevices(CProjectXml &file, ProjectContent &content);
void WriteDevices(CProjectXml &file, const ProjectContent &content);

/// After the two first. False when the matrices have too many pixels.
bool ReadMatrices(CProjectXml &file, ProjectContent &content);
void WriteMatrices(CProjectXml &file, const ProjectContent &content);

/// An import leaves out what belongs to the other project: places of buttons, static levels, and of time lines their
/// options and selections.
enum class Reading { Open, Import };

void ReadScenes(CProjectXml &file, OwnedList<CMatrixScene> &scenes, Reading reading);
void WriteScenes(CProjectXml &file, const ProjectContent &content);
/// On the current element.
void WriteScene(CProjectXml &file, const CMatrixScene &scene);
void ReadTransitions(CProjectXml &file, OwnedList<CTransition> &transitions, Reading reading);
void WriteTransitions(CProjectXml &file, const ProjectContent &content);
void ReadSelections(CProjectXml &file, ProjectContent &content);
void WriteSelections(CProjectXml &file, const ProjectContent &content);

// These name scenes and transitions by their index, so they are read after them.

void ReadTriggerButtons(CProjectXml &file, ProjectContent &content);
void WriteTriggerButtons(CProjectXml &file, const ProjectContent &content);
/// Appends the time lines. An import finds scenes and transitions by their names in the file, and adds the names of
/// those that the project doesn't have to `missing`; what has their number plays in their place.
void ReadTimeShow(CProjectXml &file, ProjectContent &content, Reading reading, QStringList *missing = nullptr);
void WriteTimeShow(CProjectXml &file, const ProjectContent &content);
/// On the current element.
void WriteStandAlone(CProjectXml &file, const SaSettings &settings);

/// What played on one selection when the file was written.
struct StoredSlot {
    CMatrixSelection selection;
    std::vector<int> scenes;  // unchecked
};
std::vector<StoredSlot> ReadPlaySelections(CProjectXml &file);
void WritePlaySelections(CProjectXml &file, const ProjectContent &content, const CPlaySlots &playSlots);

// --- What the sections share

/// The child "VNSelection" of the current element, with shape and areas. Without one the selection stays.
void ReadSelectionChild(CProjectXml &file, CMatrixSelection &selection);
void WriteSelectionChild(CProjectXml &file, const CMatrixSelection &selection);

/// The item that an attribute names by its index, or null.
template <class Item>
Item *ReadReference(const CVNFile &file, const char *name, const OwnedList<Item> &list) {
    int index = -1;
    file.ReadInt(name, index);
    return list.At(index);
}

/// A section with an element for each item; nothing for an empty one. write(item) starts on
/// the item's element.
template <class Item, class Write>
void WriteList(CProjectXml &file, const char *listName, const char *itemName, const OwnedList<Item> &items,
               Write write) {
    if (items.IsEmpty()) {
        return;
    }
    const ElementRef list = file.AddList(file.RootElement(), listName, items.Count());
    for (const auto &item : items) {
        file.AddElement(list, itemName);
        write(*item);
        file.Breathe();
    }
}
