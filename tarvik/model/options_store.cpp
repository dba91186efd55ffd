/*
 * Sets up the options: the ini file named after the product, the default path of the effect
 * library beside the program, and one trigger set for each command. A constant table, read by the
 * command's number, says how each trigger set starts and which group it belongs to. The
 * constructor and the group lookup both rely on that order, so a new command needs its entry at
 * the matching position.
 */
#include "tarvik/model/options_store.h"

#include <QtCore/QCoreApplication>

#include "tarvik/effects/effect.h"
#include "tarvik/model/branding.h"

namespace {

/// How a command's trigger set starts: that of a value from 0 to 100, or that of a button.
struct CommandForm {
    int group;
    bool isValue, fullRange, canAutoRelease;
};
constexpr CommandForm Press(int group) {
    return {group, false, true, false};
}
constexpr CommandForm Switch(int group) {
    return {group, false, false, true};
}
constexpr CommandForm Play(int group) {
    return {group, false, false, false};
}
constexpr CommandForm Value(int group) {
    return {group, true, false, false};
}

// More entries than kCommands don't compile, but missing ones silently become zeros: a button of
// group 0.
constexpr std::array<CommandForm, COptionsStore::kCommands> kCommandForms{{
    Press(0),  Press(0),  Press(0),  Press(0),  Press(0), Switch(0),  // release
    Switch(1), Switch(1), Switch(1), Value(1),  Value(1), Value(1),   // live
    Switch(2), Switch(2), Press(2),  Switch(2), Value(2), Value(2),   // common
    Play(3),   Press(3),  Value(3),                                   // fading
    Play(4),   Press(4),  Press(4),  Press(4),  Press(4),             // time line
}};

}  // namespace

COptionsStore::COptionsStore()
    : CAppSettings(ProductName() + ".ini"),
      effectLibraryPath(QCoreApplication::applicationDirPath() + '/' + ProductName() + ".eff") {
    for (size_t i = 0; i < commandTriggers.size(); ++i) {
        const CommandForm &form = kCommandForms[i];
        if (form.isValue)
            commandTriggers[i].Init(0, 100);
        else
            commandTriggers[i].Init(form.fullRange, form.canAutoRelease, true, false);
    }
    for (Command command : {PlayFading, PlayTimeLine})
        commandTriggers[command].SetShortCut(QStringLiteral("Space"));
}

COptionsStore::~COptionsStore() = default;

// The pointers lead into commandTriggers itself, and the command asked for is among them.
QVector<CTriggerSet *> COptionsStore::TriggerGroup(Command command) {
    QVector<CTriggerSet *> group;
    for (size_t i = 0; i < commandTriggers.size(); ++i)
        if (kCommandForms[i].group == kCommandForms[command].group)
            group.append(&commandTriggers[i]);
    return group;
}
