/*
 * Edits the password and the flags it protects, where each check box is paired with a pointer to
 * the caller's flag. Apply first settles whether the user may change anything; a refusal puts the
 * stored state back on show and stores nothing.
 */
#include "common/windows/options/lock_page.h"

#include <algorithm>

#include "common/widgets/entries/password_field.h"
#include "common/widgets/modal_boxes.h"

namespace {

constexpr int kFlagsInRow = 2;

}  // namespace

CLockPage::CLockPage(LockSetup lockSetup)
    : setup(std::move(lockSetup)), password(new CPasswordField(setup.hasPassword)) {
    auto *column = new QVBoxLayout(this);
    column->addWidget(Form::Group(Text::Password, Form::Row({Form::Label(Text::Password), password})));
    for (const LockSetup::Group &group : setup.groups) {
        column->addWidget(NewFlagGroup(group));
    }
    column->addStretch();
}

QGroupBox *CLockPage::NewFlagGroup(const LockSetup::Group &group) {
    auto *grid = new QGridLayout;
    int place = 0;
    for (const LockSetup::Flag &flag : group.flags) {
        boxes.emplace_back(Form::CheckBox(flag.name, *flag.isSet), flag.isSet);
        grid->addWidget(boxes.back().first, place / kFlagsInRow, place % kFlagsInRow);
        place++;
    }
    return Form::Group(group.title, grid);
}

bool CLockPage::IsChanged() const {
    // A chosen password counts even if it is empty, since that is how it is removed.
    return password->Chosen() || std::any_of(boxes.begin(), boxes.end(),
                                             [](const auto &row) { return row.first->isChecked() != *row.second; });
}

/// Else everybody could take the lock off here.
bool CLockPage::IsUnlocked() {
    // The order matters: the question comes last, only if a check exists and an empty password
    // doesn't pass it. Success is kept, so later changes on this page don't ask again.
    isUnlocked = isUnlocked || !setup.isPassword || setup.isPassword({}) ||
                 AskPassword(this, Translate(Text::Lock), {}, setup.isPassword);
    return isUnlocked;
}

void CLockPage::ShowStored() {
    password->Reset(setup.hasPassword);
    for (const auto &[box, isSet] : boxes) {
        box->setChecked(*isSet);
    }
}

void CLockPage::Apply() {
    if (IsChanged() && !IsUnlocked()) {
        ShowStored();
        return;
    }
    if (const std::optional<QString> chosen = password->Chosen()) {
        setup.setPassword(*chosen);
        setup.hasPassword = !chosen->isEmpty();
        password->Reset(setup.hasPassword);
    }
    for (const auto &[box, isSet] : boxes) {
        *isSet = box->isChecked();
    }
    // This runs even if nothing was changed, but not after a refused password.
    setup.applied();
}
