/*
 * Lets a trigger button be edited without touching it: the fields and the copies of its trigger
 * set and calendar take the changes, and Store writes them to the button together. Shown gathers
 * the plain fields into one tuple, which IsChanged compares with the one kept in opening, so a
 * value that is changed and changed back counts as unchanged. Triggers and password stay outside
 * that tuple and are followed by areTriggersEdited and by the password field itself. Both forms
 * have to be built before the first call of Shown, which reads their fields.
 */
#include "tarvik/windows/triggers/button_properties.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "common/base/password.h"
#include "common/widgets/entries/choice_list.h"
#include "common/widgets/entries/password_field.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/windows/options/commands_page.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/editors/button_size_box.h"
#include "tarvik/windows/pages/editors/property_form.h"

namespace {

constexpr int kLeastPathWidth = 120;
/// Of the list of modes: room for the arrow, and the most that a narrow pane has.
constexpr int kBesideMode = 30, kMostLeastModeWidth = 116;

QString pictureFolder;  // where the last one was chosen

/// A form that is filled from outside.
class COpenForm : public CPropertyForm {
public:
    using CPropertyForm::AddCheckRow;
    using CPropertyForm::AddRow;
    using CPropertyForm::kButtonSize;
    using CPropertyForm::kIconSize;
    using CPropertyForm::kTouchSkin;
};

// The order carries meaning: the index in the list is the mode that is read from the button and
// stored in it, so a name must not move.
QStringList ModeNames() {
    return {Translate(Text::StartStop), Translate(Text::OnOff), Translate(Text::AutoRelease)};
}

// A longest name of 70 pixels gives 100, while one of 100 would give 130 and is held at 116.
int LeastModeWidth(const QFontMetrics &font) {
    int longest = 0;
    for (const QString &name : ModeNames()) {
        longest = std::max(longest, font.horizontalAdvance(name));
    }
    return std::min(longest + kBesideMode, kMostLeastModeWidth);
}

}  // namespace

CButtonProperties::CButtonProperties(CPage &page, CTriggerButtonData &button)
    : page(page),
      button(button),
      triggers(button.triggers),
      calendar(button.timeTrigger),
      forms(new QBoxLayout(QBoxLayout::TopToBottom, this)) {
    // Ties the copied set to the copied calendar, so that editing it leaves the button's own time
    // trigger alone until Store.
    triggers.timeTrigger = &calendar;
    forms->setContentsMargins({});
    forms->setSpacing(0);
    forms->addWidget(NewNameForm(), 1);
    forms->addWidget(NewModeForm(), 2);
    opening = Shown();
}

QWidget *CButtonProperties::NewNameForm() {
    auto *form = new COpenForm;
    name = new QLineEdit(button.name);
    color = NewColorField(button.button.color);
    auto *defaultColor = new CSkinButton(Icon16::Refresh, Text::Default, COpenForm::kButtonSize, COpenForm::kIconSize);
    connect(defaultColor, &QToolButton::clicked, this, [this] { color->SetColor(GetDesk().state.newColors.button); });
    form->AddRow(Icon16::Rename, Text::Name, {name, color, defaultColor});

    // The set that is handed over isn't used, because EditTriggers works on the member.
    const auto edit = [this](CTriggerSet &, QWidget *parent) { return EditTriggers(parent); };
    form->AddRow(Icon16::Triggers, Text::Triggers, {NewTriggerButton(triggers, edit)});
    displayInfo = Form::CheckBox(Text::DisplayInfo, button.button.displayInfos);
    form->AddCheckRow(Icon16::DisplayInfo, displayInfo);
    // The box says the opposite of the stored flag: ticked means that playInCurPage is false.
    // Store turns it round again.
    onlyInTab = Form::CheckBox(Text::TriggerOnlyInCurrentTab, !button.playInCurPage);
    form->AddCheckRow(Icon16::OnlyInTab, onlyInTab);
    return form;
}

QWidget *CButtonProperties::NewModeForm() {
    auto *form = new COpenForm;
    // The field is told only whether there is a password, as the button keeps the result of
    // ProtectPassword and not the typed text.
    password = new CPasswordField(!button.password.isEmpty(), form);
    QWidget *passwordLabel = form->AddRow(Icon16::Padlock, Text::Password, {password});
    Form::Follow(form, [this, passwordLabel] {
        // The touch skin hides the label and the field, but a hidden field still takes part in
        // IsChanged and Store.
        const bool hasKeyboard = CSkinManager::Skin() != COpenForm::kTouchSkin;
        passwordLabel->setVisible(hasKeyboard);
        password->setVisible(hasKeyboard);
    });

    mode = NewChoiceList(ModeNames, button.mode);
    Form::Follow(form, [this] { mode->setMinimumWidth(LeastModeWidth(mode->fontMetrics())); });
    releaseAll = Form::CheckBox(Text::ReleaseAll, button.releaseAll);
    auto *help = new CSkinButton(Icon16::Help, Text::Help, COpenForm::kButtonSize, COpenForm::kIconSize);
    connect(help, &QToolButton::clicked, this,
            [this] { ShowInformation(this, Translate(Text::Help), TranslateHelp(Help::TriggerButtonModes)); });
    form->AddRow(Icon16::ReleaseMode, Text::Mode, {mode, releaseAll, help});

    defaultPicture = Form::CheckBox(Text::DefaultPicture, button.button.defaultPicture);
    picture = new CPicturePathEdit(button.button.picture, Translate(Text::Images), pictureFolder);
    picture->SetLeastPathWidth(kLeastPathWidth);
    // The connection below reacts only to later changes, so the opening state has to be set by
    // hand.
    picture->setDisabled(button.button.defaultPicture);
    connect(defaultPicture, &QCheckBox::toggled, picture, &QWidget::setDisabled);
    form->AddCheckRow(Icon16::Picture, defaultPicture, picture);

    buttonSize = new CButtonSizeBox(button.button.size);
    form->AddRow(Icon16::Size, Text::Size, {buttonSize, nullptr});
    return form;
}

int CButtonProperties::WideWidth() const {
    // The sum is the full width because the layout has neither margins nor spacing. It doesn't
    // depend on how the forms are arranged at the moment.
    return forms->itemAt(0)->sizeHint().width() + forms->itemAt(1)->sizeHint().width();
}

void CButtonProperties::SetWide(bool isWide) {
    forms->setDirection(isWide ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
}

bool CButtonProperties::EditTriggers(QWidget *parent) {
    // The flag is true for as long as the dialog runs and is restored on both ways out, so a Store
    // that comes in between takes the triggers along.
    const QScopedValueRollback<bool> open(isTriggerDialogOpen, true);
    if (!GetMainWnd().Triggers().EditTrigger(triggers, parent)) {
        return false;
    }
    areTriggersEdited = true;
    // The owner has to have set this by now, as calling an empty std::function throws.
    calendarEdited(calendar);
    return true;
}

CButtonProperties::Values CButtonProperties::Shown() const {
    // A new field has to be added here, in Values and in Store, or IsChanged won't notice its
    // changes.
    return {name->text(),         color->Color(),          displayInfo->isChecked(),    onlyInTab->isChecked(),
            mode->currentIndex(), releaseAll->isChecked(), defaultPicture->isChecked(), picture->Path(),
            buttonSize->Size()};
}

bool CButtonProperties::IsChanged() const {
    return areTriggersEdited || password->Chosen() || Shown() != opening;
}

void CButtonProperties::Store() {
    button.name = name->text();
    button.playInCurPage = !onlyInTab->isChecked();
    button.releaseAll = releaseAll->isChecked();
    page.SetButtonMode(button, mode->currentIndex());

    ButtonLook &look = button.button;
    look.color = color->Color();
    look.size = buttonSize->Size();
    look.displayInfos = displayInfo->isChecked();
    look.defaultPicture = defaultPicture->isChecked();
    look.picture = picture->Path();
    // Takes no arguments and works on the look, so it has to follow the assignments above.
    look.UpdatePicture();
    ForgetPicture(look.picture);

    // No value means that the password was left alone, and the button then stays unlocked if it
    // was. A newly chosen one locks it again.
    if (const std::optional<QString> chosen = password->Chosen()) {
        button.password = ProtectPassword(*chosen);
        button.unlocked = false;
    }
    if (areTriggersEdited || isTriggerDialogOpen) {  // a program that ends may never come back from it
        button.triggers = triggers;
        button.timeTrigger = calendar;
        GetShow()->triggers.UpdateTriggerFlags();
    }
    // The three things that IsChanged looks at start afresh from what was just stored, so the pane
    // can stay open and be stored again.
    password->Reset(!button.password.isEmpty());
    areTriggersEdited = false;
    opening = Shown();
}
