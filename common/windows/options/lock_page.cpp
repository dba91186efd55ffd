#include "common/windows/options/lock_page.h"

#include "common/widgets/entries/password_field.h"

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

void CLockPage::Apply() {
    if (const std::optional<QString> chosen = password->Chosen()) {
        setup.setPassword(*chosen);
        password->Reset(!chosen->isEmpty());
    }
    for (const auto &[box, isSet] : boxes) {
        *isSet = box->isChecked();
    }
    setup.applied();
}
