/*
 * Keeps a sorted list of the scenes and edits the memory flag, the position and the trigger inside
 * the program's own scenes, through the pointers in the entries. The current scene is remembered
 * by its id and looked up again for each edit. Giving a trigger first takes it from the other
 * scenes of the area, then sets it and puts the scene into the memory. Changes of the memory end
 * in MemoryChanged, which frees contacts, sorts and marks the session as modified. Sorting moves
 * the entries, so a pointer to one must not be used after it. PatchAll hands out numbers in bulk
 * through CFreeNumbers.
 */
#include "common/windows/standalone/sa_scenes.h"

#include <QApplication>
#include <algorithm>
#include <climits>
#include <map>
#include <set>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_codec.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr QRgb kSceneColors[] = {0x8AA8E4, 0xBAA6E1, 0xF09E9F, 0xD8ABC0, 0x9ABFB4, 0xBDCD9F, 0xF7B683};

/// How many of each the current interface has.
struct PatchLimits {
    // These hold while no interface is chosen; the contacts are filled in by LimitsOf in either
    // case.
    int scenes = 511, buttons = 80, remotes = 10, contacts = 0;
    bool combinesContacts = false;  // else each scene gets a single one
};

PatchLimits LimitsOf(const CSaDevices &devices) {
    PatchLimits limits;
    limits.contacts = devices.ContactCodes();
    if (const DeviceRef &record = devices.Current()) {
        limits.scenes = SceneLimit(record->typeCode);
        limits.buttons = SaButtonCount(record->typeCode);
        limits.remotes = HasSplitDates(record->featureLevel) ? 15 : 10;
        limits.combinesContacts = record->modelName == QLatin1String("KELDA 1024");
    }
    return limits;
}

using Numbers = CSaScenes::Numbers;

/// Counted from 0; -1 for none.
int NumberOf(const CSaTimeTrigger &trigger, Numbers numbers) {
    // A trigger counts remote keys from 1 with 0 for none, so subtracting one brings them in line
    // with buttons and contacts, where -1 is none.
    return numbers == Numbers::Buttons   ? trigger.button
           : numbers == Numbers::Remotes ? trigger.remote - 1
                                         : trigger.contact;
}

void SetNumber(CSaTimeTrigger &trigger, Numbers numbers, int number) {
    if (numbers == Numbers::Buttons) {
        trigger.button = number;
    } else if (numbers == Numbers::Remotes) {
        // The reverse of NumberOf: -1 becomes 0, which is no key.
        trigger.remote = quint8(number + 1);
    } else {
        trigger.contact = number;
    }
}

/// Those that an interface knows, in the order in which scenes get them; -1 after the last one.
int NthNumber(Numbers numbers, int nth, const PatchLimits &limits) {
    if (numbers != Numbers::Contacts) {
        return nth < (numbers == Numbers::Buttons ? limits.buttons : limits.remotes) ? nth : -1;
    }
    // Contacts are stored as the code less one. With 8 codes and single contacts, nth 0 to 3 give
    // the codes 1, 2, 4 and 8, stored as 0, 1, 3 and 7; nth 4 gives 16 and ends the row. Capping
    // the shift keeps it defined however far nth runs on.
    const int code = limits.combinesContacts ? nth + 1 : 1 << std::min(nth, CHAR_BIT);
    return code <= limits.contacts ? code - 1 : -1;
}

/// Gives out the numbers that no scene of the area has yet. Copies of a scene have its number too: the first keeps it.
class CFreeNumbers {
public:
    // Collects the numbers of all scenes before one is given out, so a new number can't collide
    // with a scene that comes later or stays outside the memory. The limits are held by reference
    // and must outlive this object.
    CFreeNumbers(const std::vector<SaEntry> &scenes, Numbers numbers, const PatchLimits &limits)
        : numbers(numbers), limits(limits) {
        for (const SaEntry &scene : scenes) {
            taken.insert({scene.area, NumberOf(*scene.trigger, numbers)});
        }
    }

    void GiveTo(const SaEntry &scene) {
        int number = NumberOf(*scene.trigger, numbers);
        // The insertion succeeds for the first scene with a number, which keeps it. A later copy
        // in the same area fails here and goes on to get a new one.
        if (numbers == Numbers::None || (number >= 0 && kept.insert({scene.area, number}).second)) {
            return;
        }
        // The counter of an area just moves forward, so a number given out needn't be added to the
        // taken ones. With buttons 0, 0 and none, the first scene keeps 0, the second skips 0 and
        // gets 1, the third gets 2. When the numbers run out, the scene is left with none, even if
        // it had a copied one.
        do {
            number = NthNumber(numbers, next[scene.area]++, limits);
        } while (number >= 0 && taken.count({scene.area, number}) > 0);
        SetNumber(*scene.trigger, numbers, number);
    }

private:
    const Numbers numbers;
    const PatchLimits &limits;
    std::set<std::pair<int, int>> taken, kept;  // by area
    std::map<int, int> next;
};

void TellLimit(Text text, int limit) {
    PostInformation(Translate(Text::Warning), Translate(text).replace(QLatin1String("XXX"), QString::number(limit)));
}

}  // namespace

QColor SaSceneColor(int index) {
    // The colours repeat: with seven of them, index 7 has the colour of index 0.
    return kSceneColors[size_t(index) % std::size(kSceneColors)];
}

QString SaAreaName(int area) {
    return QString(QChar('A' + area));
}

// The lists

void CSaScenes::Reload() {
    // Replaces the entries, so pointers to old ones end here. The current and the copied scene
    // survive as ids, and are found again if the host still lists them.
    entries = session.host.ListScenes();
    Sort();
    emit session.changed();
}

void CSaScenes::Sort() {
    // INT_MAX puts scenes without a position behind the others of their area, and the index
    // decides between equal positions. It is evaluated during the sort, after the loop below has
    // reset positions.
    const auto place = [](const SaEntry &scene) {
        return std::tuple(scene.area, *scene.position < 0 ? INT_MAX : *scene.position, scene.index);
    };
    // This writes into the program's scenes: one that has left the memory loses its place, unless
    // the host orders those outside too.
    for (const SaEntry &scene : entries) {
        if (!*scene.isInMemory && !session.host.traits.keepsPositionsOutside) {
            *scene.position = -1;
        }
    }
    std::sort(entries.begin(), entries.end(), [&](const SaEntry &a, const SaEntry &b) { return place(a) < place(b); });
}

void CSaScenes::Forget(SaSceneId scene) {
    EraseIf(entries, [scene](const SaEntry &entry) { return entry.id == scene; });
    // An id left behind could match a later scene that gets the same address.
    for (SaSceneId *kept : {&current, &copied}) {
        *kept = *kept == scene ? nullptr : *kept;
    }
    emit session.changed();
}

void CSaScenes::Clear() {
    entries.clear();
    current = copied = nullptr;
    emit session.changed();
}

SaList CSaScenes::Select(bool isInMemory) const {
    SaList list;
    for (const SaEntry &scene : entries) {
        if (*scene.isInMemory == isInMemory) {
            list.push_back(&scene);
        }
    }
    return list;
}

const SaEntry *CSaScenes::Find(SaSceneId scene) const {
    const auto found = std::find_if(entries.begin(), entries.end(), [=](const SaEntry &it) { return it.id == scene; });
    return found == entries.end() ? nullptr : &*found;
}

const SaEntry *CSaScenes::OnButton(int area, int button) const {
    // Searches from the end, so of several scenes with this button the last one in the order is
    // found.
    const auto found = std::find_if(entries.rbegin(), entries.rend(), [=](const SaEntry &scene) {
        return scene.area == area && scene.trigger->button == button && *scene.isInMemory;
    });
    return found == entries.rend() ? nullptr : &*found;
}

// Older interfaces have no other way to begin.
const SaEntry *CSaScenes::DefaultScene(int area) const {
    const SaEntry *chosen = Find(session.host.DefaultScene(area));
    // The host's choice counts only while that scene is in the memory and still belongs to this
    // area.
    if (chosen && *chosen->isInMemory && chosen->area == area) {
        return chosen;
    }
    const auto first = std::find_if(entries.begin(), entries.end(),
                                    [area](const SaEntry &scene) { return scene.area == area && *scene.isInMemory; });
    return first != entries.end() && session.devices.AreAllOld() ? &*first : nullptr;
}

void CSaScenes::Choose(SaSceneId scene) {
    current = scene;
    emit session.changed();
}

void CSaScenes::ChooseFirst() {
    const SaList memory = InMemory();
    // Takes the first scene outside if the memory is empty, and none at all if there are no
    // scenes.
    Choose(!memory.empty() ? memory.front()->id : entries.empty() ? nullptr : entries.front().id);
}

// The memory

bool CSaScenes::WarnOfSteps(const SaEntry &scene) const {
    // Tells of the first open interface whose limit is exceeded and stops there, so the user gets
    // one message. The result says whether there was one.
    for (const DeviceRef &record : session.devices.List()) {
        const int limit = SaModel(*record).MaxSteps();
        if (record->IsOpen() && scene.stepCount > limit) {
            TellLimit(Text::StepsLimited, limit);
            return true;
        }
    }
    return false;
}

void CSaScenes::WarnOfScenes() const {
    for (const DeviceRef &record : session.devices.List()) {
        const int limit = SceneLimit(record->typeCode);
        // Counts the scenes of all areas together. A limit of 0 gives no warning.
        if (record->IsOpen() && limit > 0 && int(InMemory().size()) > limit) {
            TellLimit(Text::ScenesLimited, limit);
            return;
        }
    }
}

// Callers change the flags or positions first. The sort can then move another scene to the place
// that their entry pointer refers to, so they must be done with it.
void CSaScenes::MemoryChanged() {
    session.devices.FreeContactsOfScenes();
    Sort();
    session.SetModified();
}

void CSaScenes::PutIntoMemory() {
    const SaEntry *scene = Current();
    if (!scene || *scene->isInMemory) {
        return;
    }
    *scene->isInMemory = true;
    // The warnings come after the flag is set, so that the count includes this scene. They refuse
    // nothing: it stays in the memory.
    WarnOfSteps(*scene);
    WarnOfScenes();
    MemoryChanged();
}

void CSaScenes::TakeOutOfMemory() {
    if (const SaEntry *scene = Current()) {
        *scene->isInMemory = false;
        MemoryChanged();
    }
}

void CSaScenes::ClearMemory() {
    QStringList names;
    for (const SaEntry *scene : InMemory()) {
        names += scene->name;
    }
    // An empty memory needs no question. If the user declines, nothing has changed yet.
    if (!names.isEmpty() && !AskToRemove(QApplication::activeWindow(), NameThings(Translate(Text::Memory), names))) {
        return;
    }
    for (const SaEntry *scene : InMemory()) {
        *scene->isInMemory = false;
    }
    MemoryChanged();
}

void CSaScenes::MoveTo(const SaList &rows, int row) {
    const SaEntry *moved = Current();
    if (!moved) {
        return;
    }
    SaList order = rows;
    EraseIf(order, [moved](const SaEntry *scene) { return scene == moved; });
    // The row counts without the moved scene. From A, B, C, moving A to row 1 gives B, A, C; row 2
    // is no longer inside the remaining two, so A goes to the end, as it does for -1.
    order.insert(row >= 0 && row < int(order.size()) ? order.begin() + row : order.end(), moved);
    for (size_t i = 0; i < order.size(); ++i) {
        *order[i]->position = int(i);
    }
    MemoryChanged();
}

void CSaScenes::PatchAll(Numbers numbers, bool takesAll) {
    const CSaDevices &devices = session.devices;
    // Without the matching feature no numbers are given, but the scenes still go into the memory
    // if asked.
    if ((numbers == Numbers::Remotes && !devices.Has(&CDeviceRecord::hasRemote)) ||
        (numbers == Numbers::Contacts && !devices.Has(&CDeviceRecord::hasContacts))) {
        numbers = Numbers::None;
    }
    // Numbers follow the program's own order, not the positions in the memory. MemoryChanged
    // restores the usual order at the end.
    std::sort(entries.begin(), entries.end(),
              [](const SaEntry &a, const SaEntry &b) { return std::tie(a.area, a.index) < std::tie(b.area, b.index); });

    const PatchLimits limits = LimitsOf(devices);
    CFreeNumbers freeNumbers(entries, numbers, limits);
    int handled = 0;
    bool hasWarned = false;
    for (const SaEntry &scene : entries) {
        if (!*scene.isInMemory && !takesAll) {
            continue;
        }
        // Counts across the areas. With a limit of 511, the 512th scene brings the message and
        // ends the loop; those before it keep what they got.
        if (handled++ == limits.scenes) {
            TellLimit(Text::ScenesLimited, limits.scenes);
            break;
        }
        // The exchange returns the old flag, so the steps are checked just for scenes that are new
        // in the memory, and no more after the first warning.
        if (!std::exchange(*scene.isInMemory, true)) {
            hasWarned = hasWarned || WarnOfSteps(scene);
        }
        freeNumbers.GiveTo(scene);
    }
    MemoryChanged();
}

// Triggers

template <class Change>
void CSaScenes::ForOthersOfArea(const SaEntry &scene, Change change) {
    for (const SaEntry &other : entries) {
        // Compares addresses, so the scene must be the element of the list itself; a copy would
        // lose its own trigger too.
        if (other.area == scene.area && &other != &scene) {
            change(*other.trigger);
        }
    }
}

void CSaScenes::TriggerGiven(bool isGiven) {
    if (isGiven) {
        PutIntoMemory();
    }
    // Needed even after PutIntoMemory, which returns early for a scene that is in the memory
    // already. Taking a trigger away leaves the scene there.
    session.SetModified();
}

void CSaScenes::SetButton(int button) {
    if (const SaEntry *scene = Current()) {
        ForOthersOfArea(*scene, [=](CSaTimeTrigger &it) { it.button = it.button == button ? -1 : it.button; });
        // Set before TriggerGiven, because that may sort the entries and the pointer would then
        // refer to another scene.
        scene->trigger->button = button;
        TriggerGiven(true);
    }
}

void CSaScenes::RemoveButton(SaSceneId id) {
    if (const SaEntry *scene = Find(id)) {
        // Unlike SetButton, this leaves the scene's place in or outside the memory as it is.
        scene->trigger->button = -1;
        session.SetModified();
    }
}

void CSaScenes::SetRemote(int remote) {
    if (const SaEntry *scene = Current()) {
        ForOthersOfArea(*scene, [=](CSaTimeTrigger &it) { it.remote = it.remote == remote ? 0 : it.remote; });
        scene->trigger->remote = quint8(remote);
        TriggerGiven(remote > 0);
    }
}

void CSaScenes::SetContact(int contact) {
    if (const SaEntry *scene = Current()) {
        ForOthersOfArea(*scene, [=](CSaTimeTrigger &it) { it.contact = it.contact == contact ? -1 : it.contact; });
        scene->trigger->contact = contact;
        // TriggerGiven reaches the same call only when the scene is new in the memory, so it is
        // made here for one that is in it already.
        session.devices.FreeContactsOfScenes();
        TriggerGiven(contact >= 0);
    }
}

void CSaScenes::FreeContact(int contact) {
    for (const SaEntry &scene : entries) {
        // The check for 0 and above keeps -1 from matching the scenes without a contact.
        if (contact >= 0 && scene.trigger->contact == contact) {
            scene.trigger->contact = -1;
            session.SetModified();
        }
    }
}

void CSaScenes::SetDmxInput(int channel, int level) {
    const SaEntry *scene = Current();
    if (!scene) {
        return;
    }
    // Channel and level count as a pair: scenes may share a channel at different levels. The loser
    // gets channel 0, which means no input, and keeps its level.
    ForOthersOfArea(*scene, [=](CSaTimeTrigger &other) {
        if (other.dmxInChannel == channel && other.dmxInLevel == level) {
            other.dmxInChannel = 0;
        }
    });
    scene->trigger->dmxInChannel = quint8(channel);
    scene->trigger->dmxInLevel = quint8(level);
    TriggerGiven(channel > 0);
}

bool CSaScenes::IsStartTaken() const {
    const SaEntry *scene = Current();
    const auto start = [](const SaEntry &entry) {
        const CSaTimeTrigger &trigger = *entry.trigger;
        // Seconds are left out, so 20:15:10 and 20:15:50 on the same date count as the same start.
        return std::tuple(entry.area, trigger.startDate, trigger.startTime.hour(), trigger.startTime.minute());
    };
    return scene && std::any_of(entries.begin(), entries.end(), [&](const SaEntry &other) {
               return &other != scene && *other.isInMemory && other.trigger->hasStart && start(other) == start(*scene);
           });
}

void CSaScenes::PasteTimeTrigger() {
    // The copied scene is looked up now, so the paste takes its times as they are at this moment,
    // and does nothing if it has been removed since.
    const SaEntry *from = Find(copied), *to = Current();
    if (from && to && from != to) {
        to->trigger->CopyTime(*from->trigger);
        session.SetModified();
    }
}
