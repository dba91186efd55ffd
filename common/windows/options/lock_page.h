#pragma once

#include <vector>

#include "common/widgets/form.h"
#include "common/windows/options/option_page.h"

class CPasswordField;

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
    /// With it the page asks for the password before it changes anything. Not where it had to be typed to get here.
    std::function<bool(const QString &)> isPassword = {};
    std::function<void()> applied;  ///< password and flags are stored
};

/// The owner's password, and what it protects.
class CLockPage : public COptionPage {
public:
    explicit CLockPage(LockSetup setup);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override { return {this}; }

private:
    QGroupBox *NewFlagGroup(const LockSetup::Group &group);
    bool IsChanged() const;
    bool IsUnlocked();
    void ShowStored();

    LockSetup setup;
    CPasswordField *password;
    std::vector<std::pair<QCheckBox *, bool *>> boxes;
    bool isUnlocked = false;
};
