/*
 * Builds a page of command groups in which each command has a label and a button showing its
 * triggers. Pressing the button runs the editor on the trigger set itself, and the caption is
 * renewed if the editor reports a change. The buttons hold references to the sets, which must
 * therefore outlive the page.
 */
#include "common/windows/options/commands_page.h"

#include "common/triggers/trigger_set.h"

namespace {

constexpr int kCommandsInRow = 2;

QGroupBox *NewCommandGroup(const CommandGroup &group, const TriggerEditor &edit) {
    auto *grid = new QGridLayout;
    int place = 0;
    for (const CommandGroup::Command &command : group.commands) {
        // Each command takes two columns, label and button: the fourth one, at place 3, gets row 1
        // and columns 2 and 3.
        const int row = place / kCommandsInRow, column = place % kCommandsInRow * 2;
        grid->addWidget(Form::Label(command.name), row, column);
        grid->addWidget(NewTriggerButton(*command.triggers, edit), row, column + 1);
        place++;
    }
    for (int column = 0; column < kCommandsInRow * 2; ++column) {
        grid->setColumnStretch(column, 1);
    }
    return Form::Group(group.title, grid);
}

}  // namespace

QPushButton *NewTriggerButton(CTriggerSet &triggers, const TriggerEditor &edit) {
    // Qt takes a single & in a button's text as the mark of a shortcut key, so it is doubled to be
    // seen.
    const auto caption = [&triggers] { return triggers.GetText().replace('&', QStringLiteral("&&")); };
    QPushButton *button = Form::Button(caption);
    // The editor is captured as a copy, since the caller's may be gone by the time of a press, but
    // the triggers by reference, so that the edit reaches the original.
    QObject::connect(button, &QPushButton::pressed, button, [button, &triggers, edit, caption] {
        button->setDown(false);  // the release goes to the editor
        if (edit(triggers, button->window())) {
            button->setText(caption());
        }
    });
    return button;
}

CCommandsPage::CCommandsPage(const std::vector<CommandGroup> &groups, const TriggerEditor &edit) {
    auto *column = new QVBoxLayout(this);
    for (const CommandGroup &group : groups) {
        column->addWidget(NewCommandGroup(group, edit));
    }
    column->addStretch();
}
