#pragma once

#include <optional>
#include <vector>

#include "common/widgets/form.h"
#include "common/windows/options/option_page.h"

struct LockSetup {
    struct Flag {
        Form::CCaption name;
        bool *isSet;
    };
    struct Group {
        Form::CCaption title;
        std::vector<Flag> flags;  ///< two in each row
    };
    std::vector<Group> groups;
    bool hasPassword;
    std::function<void(const QString &)> setPassword;  ///< empty for none
    std::function<void()> applied;                     ///< password and flags are stored
};

/// The owner's password, and what it protects. The password itself isn't kept anywhere, so its field starts empty, and
/// left empty it changes nothing.
class CLockPage : public COptionPage {
public:
    explicit CLockPage(LockSetup setup);

    void Apply() override;

private:
    QGroupBox *NewFlagGroup(const LockSetup::Group &group);
    void RemovePassword();
    void ShowPasswordState();

    LockSetup setup;
    QLineEdit *password;
    QPushButton *removeButton;
    bool isRemoved = false;  // waits for Apply, as all else here
    std::vector<std::pair<QCheckBox *, bool *>> boxes;
};
