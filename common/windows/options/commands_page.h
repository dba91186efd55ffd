#pragma once

#include <vector>

#include "common/widgets/form.h"
#include "common/windows/options/option_page.h"

class CTriggerSet;

/// Lets the user edit the triggers; false when he cancelled.
using TriggerEditor = std::function<bool(CTriggerSet &triggers, QWidget *parent)>;

/// A button that says what fires a command, and opens the editor as soon as it is pressed.
QPushButton *NewTriggerButton(CTriggerSet &triggers, const TriggerEditor &edit);

struct CommandGroup {
    struct Command {
        Form::CCaption name;
        CTriggerSet *triggers;
    };
    Form::CCaption title;
    std::vector<Command> commands;  ///< two in each row
};

/// The triggers of the commands that act on the whole show. An edit holds at once.
class CCommandsPage : public COptionPage {
public:
    CCommandsPage(const std::vector<CommandGroup> &groups, const TriggerEditor &edit);
};
