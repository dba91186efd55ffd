#include "tarvik/shell/triggers/trigger_editing.h"

#include <QApplication>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"

namespace {

/// What two commands can't have in common, since both would answer.
struct Part {
    bool (*isShared)(const CTriggerSet &one, const CTriggerSet &other);
    void (*reset)(CTriggerSet &set, const CTriggerSet &unset);
};

bool IsSame(const CMidiTrigger &one, const CMidiTrigger &other) {
    return one.kind > 0 && one.kind == other.kind && one.channel == other.channel && one.number == other.number;
}

bool IsSame(const QString &one, const QString &other) {
    return !one.isEmpty() && one == other;
}

const Part kParts[] = {
    {[](auto &one, auto &other) { return IsSame(one.shortCut, other.shortCut); },
     [](auto &set, auto &unset) {
         set.shortCut = unset.shortCut;
         set.keyCode = unset.keyCode;
     }},
    {[](auto &one, auto &other) { return IsSame(one.midiIn, other.midiIn); },
     [](auto &set, auto &unset) { set.midiIn = unset.midiIn; }},
    {[](auto &one, auto &other) { return IsSame(one.midiOut, other.midiOut); },
     [](auto &set, auto &unset) { set.midiOut = unset.midiOut; }},
    {[](auto &one, auto &other) { return IsSame(one.rs232In, other.rs232In); },
     [](auto &set, auto &unset) { set.rs232In = unset.rs232In; }},
    {[](auto &one, auto &other) { return IsSame(one.rs232Out, other.rs232Out); },
     [](auto &set, auto &unset) { set.rs232Out = unset.rs232Out; }},
    {[](auto &one, auto &other) {
         return one.dmxIn.kind > 0 && other.dmxIn.kind > 0 && one.dmxIn.universe == other.dmxIn.universe &&
                one.dmxIn.channel == other.dmxIn.channel;
     },
     [](auto &set, auto &unset) { set.dmxIn = unset.dmxIn; }},
    {[](auto &one, auto &other) {
         for (size_t i = 0; i < one.saTrigger.size(); i++) {
             if (one.saTrigger[i] != 0 && one.saTrigger[i] == other.saTrigger[i]) {
                 return true;
             }
         }
         return false;
     },
     [](auto &set, auto &unset) { set.saTrigger = unset.saTrigger; }},
};

/// The other commands that may not share a trigger with this set; none for a set that isn't a command's.
QVector<CTriggerSet *> RivalsOf(const CTriggerSet &set) {
    COptionsStore &options = *GetOptions();
    for (int i = 0; i < COptionsStore::kCommands; i++) {
        if (&options.commandTriggers[size_t(i)] == &set) {
            QVector<CTriggerSet *> rivals = options.TriggerGroup(COptionsStore::Command(i));
            rivals.removeAll(&options.commandTriggers[size_t(i)]);
            return rivals;
        }
    }
    return {};
}

/// Takes back the first trigger that another command has already. False when there is none.
bool ResetSharedTrigger(CTriggerSet &set) {
    const QVector<CTriggerSet *> rivals = RivalsOf(set);
    for (const Part &part : kParts) {
        const auto isTaken = [&](const CTriggerSet *rival) { return part.isShared(set, *rival); };
        if (std::any_of(rivals.begin(), rivals.end(), isTaken)) {
            part.reset(set, CTriggerSet(static_cast<const TriggerOptions &>(set)));
            return true;
        }
    }
    return false;
}

}  // namespace

bool CTriggerEditing::EditTrigger(CTriggerSet &set, QWidget *parent) {
    if (!Run(set, parent)) {
        return false;
    }
    if (ResetSharedTrigger(set)) {
        ShowInformation(parent, Translate(Text::Warning), QStringLiteral("Trigger not available"));
    }
    TellTriggersChanged();
    return true;
}

bool CTriggerEditing::EditTriggerOnAlt(CTriggerSet &set) {
    if (dialog) {
        return true;
    }
    if (!makeDialog || !QApplication::keyboardModifiers().testFlag(Qt::AltModifier)) {
        return false;
    }
    bool &isAccepted = GetDesk().state.triggerAccepted;
    isAccepted = Run(set, &window);
    if (isAccepted) {
        TellTriggersChanged();
    }
    return true;
}

bool CTriggerEditing::TriggerEditAccepted() const {
    return GetDesk().state.triggerAccepted;
}

bool CTriggerEditing::Run(CTriggerSet &set, QWidget *parent) {
    if (dialog || !makeDialog) {
        return false;
    }
    const CModalGuard guard;
    dialog = makeDialog(set, parent);
    const bool isAccepted = dialog->Run();
    followers = dialog->Followers();
    dialog.reset();
    return isAccepted;
}

void CTriggerEditing::TellTriggersChanged() {
    CControlTriggers &triggers = GetShow()->triggers;
    triggers.UpdateTriggerFlags();
    triggers.UpdateChannelTriggerFlags();
    GetDesk().state.showModified = true;
}
