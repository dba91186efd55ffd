#pragma once

#include "common/windows/standalone/sa_host.h"

class CSaSession;

/// Valid until the session changes: keep the id of a scene, not its entry.
using SaList = std::vector<const SaEntry *>;

/// The scenes of a stand-alone session: which go into the memory, in which order, and what starts each. Within an area
/// a button, a key of the remote control, a contact code or a DMX level starts one scene at most.
class CSaScenes {
public:
    enum class Numbers { None, Buttons, Remotes, Contacts };

    explicit CSaScenes(CSaSession &session) : session(session) {}
    Q_DISABLE_COPY(CSaScenes)

    /// Asks the host again: scenes may have come or been edited.
    void Reload();
    /// Before a scene is deleted.
    void Forget(SaSceneId scene);
    void Clear();

    /// Area by area, each in the order of the positions.
    const std::vector<SaEntry> &All() const { return entries; }
    SaList InMemory() const { return Select(true); }
    SaList Outside() const { return Select(false); }
    const SaEntry *Find(SaSceneId scene) const;
    const SaEntry *OnButton(int area, int button) const;
    /// What the area plays by itself; null for nothing.
    const SaEntry *DefaultScene(int area) const;

    const SaEntry *Current() const { return Find(current); }
    void Choose(SaSceneId scene);
    void ChooseFirst();  ///< of the memory, if it has any

    // The current scene. A trigger that it gets puts it into the memory.

    void PutIntoMemory();
    void TakeOutOfMemory();  ///< it has its triggers still when it returns
    /// Gives it a place among these rows; behind the last one for any that they don't have.
    void MoveTo(const SaList &rows, int row);
    void SetButton(int button);
    void SetRemote(int remote);    ///< 0 none
    void SetContact(int contact);  ///< the code less one, -1 none
    void SetDmxInput(int channel, int level);
    /// Whether another scene of its area in the memory starts in the same minute.
    bool IsStartTaken() const;
    void CopyTimeTrigger() { copied = current; }
    bool CanPasteTimeTrigger() const { return Find(copied) != nullptr; }
    void PasteTimeTrigger();

    // All scenes

    void RemoveButton(SaSceneId scene);
    void FreeContact(int contact);  ///< in all areas
    void ClearMemory();
    /// Numbers the scenes of each area that have no such number yet, as far as the current interface can tell them
    /// apart. With `takesAll` those outside the memory go into it first, else they stay as they are.
    void PatchAll(Numbers numbers, bool takesAll);

private:
    SaList Select(bool isInMemory) const;
    void Sort();
    void MemoryChanged();
    void TriggerGiven(bool isGiven);
    bool WarnOfSteps(const SaEntry &scene) const;
    void WarnOfScenes() const;
    template <class Change>
    void ForOthersOfArea(const SaEntry &scene, Change change);

    CSaSession &session;
    std::vector<SaEntry> entries;
    SaSceneId current = nullptr, copied = nullptr;
};

/// A scene has the same colour in the tables and in the calendar.
QColor SaSceneColor(int index);
QString SaAreaName(int area);
