#include "common/windows/options/lock_page.h"

namespace {

constexpr int kFlagsInRow = 2;
constexpr int kPlaceholderDots = 8;
constexpr QChar kDot(0x25CF);

}  // namespace

CLockPage::CLockPage(LockSetup lockSetup)
    : setup(std::move(lockSetup)), password(new QLineEdit), removeButton(Form::Button(Text::Remove)) {
    password->setEchoMode(QLineEdit::Password);
    connect(removeButton, &QPushButton::clicked, this, &CLockPage::RemovePassword);
    ShowPasswordState();

    auto *column = new QVBoxLayout(this);
    column->addWidget(Form::Group(Text::Password, Form::Row({Form::Label(Text::Password), password, removeButton})));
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

void CLockPage::RemovePassword() {
    isRemoved = true;
    password->clear();
    ShowPasswordState();
}

void CLockPage::ShowPasswordState() {
    const bool isSet = setup.hasPassword && !isRemoved;
    password->setPlaceholderText(QString(isSet ? kPlaceholderDots : 0, kDot));
    removeButton->setEnabled(isSet);
}

void CLockPage::Apply() {
    const QString typed = password->text();
    if (isRemoved || !typed.isEmpty()) {
        setup.setPassword(typed);
        setup.hasPassword = !typed.isEmpty();
        isRemoved = false;
        password->clear();
        ShowPasswordState();
    }
    for (const auto &[box, isSet] : boxes) {
        *isSet = box->isChecked();
    }
    setup.applied();
}
