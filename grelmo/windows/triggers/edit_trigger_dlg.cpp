/*
 * Edits a trigger button in two ways: entries and triggers change directly in the project, while
 * name and look wait in the widgets until Store copies them. SetTriggerButton and Store both take
 * a `backup` for reject to put back, and `textBefore`, the written form of the buttons, for
 * IsChanged to compare with. The tab widget holds a bare pointer into the entries of the edited
 * button, so whatever adds, removes or replaces entries must call ShowTabs afterwards.
 */
#include "grelmo/windows/triggers/edit_trigger_dlg.h"

#include <QBoxLayout>
#include <QLineEdit>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/panels/editor_parts.h"
#include "grelmo/windows/triggers/edit_trigger_tab.h"

namespace {

constexpr int kMargin = 10, kSpacing = 20;
constexpr QSize kImportSize(16, 16);

/// Of all: an entry names scenes and transitions by their places.
QByteArray TextOfButtons() {
    return StoredText([](CProjectXml &file) { WriteTriggerButtons(file, GetProject()->content); });
}

}  // namespace

CEditTriggerDlg::CEditTriggerDlg(CTriggerButtonData &button, QWidget *parent)
    : CEntryDlg({}, parent),
      edited(&button),
      name(new QLineEdit),
      color(new CColorButton(button.look.color)),
      buttonSize(new CSizeButton(0)),
      picture(new CPictureButton(true, {})),
      triggers(new CTriggerButton(button.triggers)),
      entryTab(new CEditTriggerTab),
      tabs(new CTabsWnd({}, false)) {
    connect(color, &QPushButton::clicked, this,
            [this] { color->ChooseColor(CSkinManager::Color(SkinColor::NewTriggerButton)); });
    connect(buttonSize, &QPushButton::clicked, buttonSize, &CSizeButton::ShowSizeMenu);
    connect(picture, &QPushButton::clicked, picture, &CPictureButton::ShowPictureMenu);

    Content().setContentsMargins(kMargin, kMargin, kMargin, 0);
    Content().setSpacing(0);
    Content().addLayout(NewNameRow(name, {color, buttonSize, picture, triggers}));
    Content().addSpacing(kSpacing);
    Content().addWidget(entryTab);
    Content().addLayout(NewTabRow());
    Content().addStretch();
    // Comes last, as it fills the widgets and tabs made above. The dock uses the same call to
    // switch an open editor to another button.
    SetTriggerButton(button);
}

QLayout *CEditTriggerDlg::NewTabRow() {
    connect(tabs, &CTabStrip::tabChanged, this, &CEditTriggerDlg::ShowEntry);
    connect(tabs, &CTabStrip::tabAdded, this, [this] {
        edited->AddEntry(GetProject()->choices.WholeSelection());
        ShowTabs(int(edited->entries.size()) - 1);
    });
    connect(tabs, &CTabStrip::tabClosed, this, [this](int index) {
        // The cast turns a negative index into a huge one, so a single comparison covers both
        // ends. Closing the last remaining tab leaves no entries, and ShowEntry then passes null.
        if (size_t(index) < edited->entries.size()) {
            edited->entries.erase(edited->entries.begin() + index);
            ShowTabs(0);
        }
    });

    auto *import = new CIconButton(Icon32::Import);
    import->setIconSize(kImportSize);
    import->setFixedSize(kImportSize);
    import->setToolTip(Translate(Text::Import));
    connect(import, &QPushButton::clicked, this, &CEditTriggerDlg::Import);

    auto *row = new QHBoxLayout;
    row->setSpacing(kMargin);
    row->addWidget(tabs, 1);
    row->addWidget(import);
    return row;
}

void CEditTriggerDlg::SetTriggerButton(CTriggerButtonData &button) {
    edited = &button;
    // The backup is taken before an empty button gets its first entry, so Cancel removes that
    // entry again. `textBefore` is taken after it, so the added entry alone does not count as a
    // change.
    backup = button;
    setWindowTitle(button.name);
    name->setText(button.name);
    color->SetColor(button.look.color);
    buttonSize->sizeCode = button.look.size;
    picture->defaultPicture = button.look.defaultPicture;
    picture->file = button.look.picture;
    triggers->SetTriggerSet(button.triggers, &button.timeTrigger);
    if (button.entries.empty()) {
        button.AddEntry(GetProject()->choices.WholeSelection());
    }
    ShowTabs(0);
    textBefore = TextOfButtons();
}

void CEditTriggerDlg::ShowTabs(int current) {
    QStringList names;
    for (size_t i = 1; i <= edited->entries.size(); ++i) {
        // Names count from one while indexes count from zero: entry 0 is "T1", and two entries
        // give "T1" and "T2".
        names += QStringLiteral("T%1").arg(i);
    }
    tabs->SetTabs(names);
    tabs->SetCurrent(current);
    ShowEntry();
}

void CEditTriggerDlg::ShowEntry() {
    // An index outside the entries, also a negative one after the cast, shows no entry.
    const auto current = size_t(tabs->Current());
    entryTab->SetEntry(current < edited->entries.size() ? &edited->entries[current] : nullptr);
}

void CEditTriggerDlg::Import() {
    const OwnedList<CTriggerButtonData> &buttons = GetProject()->content.triggerButtons;
    if (buttons.Count() < 2) {
        return;
    }
    QMenu &menu = *NewPopupMenu(this);
    for (const auto &other : buttons) {
        if (other.get() != edited) {
            // A single ampersand in a menu text marks a shortcut letter; doubled, it is shown as
            // it is.
            const QString shown = QString(other->name).replace('&', QLatin1String("&&"));
            menu.addAction(shown, this, [this, &source = *other] {  // none is removed under the editor
                const auto &entries = edited->entries;
                // Only entries with a scene are worth a question. If none has one, they are
                // replaced without asking.
                const bool isUsed =
                    std::any_of(entries.begin(), entries.end(), [](const CTriggerEntry &entry) { return entry.scene; });
                if (!isUsed || AskToReplace(this, NameThings({}, {name->text()}))) {
                    // Replaces the entries alone; name, look and triggers stay. ShowTabs must
                    // follow at once, because the tab still points at an entry of the old list.
                    edited->entries = source.entries;
                    ShowTabs(0);
                }
            });
        }
    }
    PopUpBeside(menu, QCursor::pos());
}

bool CEditTriggerDlg::IsChanged() const {
    // Name and look are compared between widgets and button, since they are not stored yet.
    // Changes made in place show up only in the written text.
    const ButtonLook &look = edited->look;
    return std::tuple(name->text(), color->Color(), buttonSize->sizeCode, picture->defaultPicture, picture->file) !=
               std::tie(edited->name, look.color, look.size, look.defaultPicture, look.picture) ||
           TextOfButtons() != textBefore;
}

void CEditTriggerDlg::Store() {
    edited->name = name->text();
    ButtonLook &look = edited->look;
    look.color = color->Color();
    look.size = buttonSize->sizeCode;
    look.defaultPicture = picture->defaultPicture;
    look.picture = picture->file;
    look.UpdatePicture();
    ForgetPicture(look.picture);
    // Backup and text move together: right after Store nothing counts as changed, and Cancel
    // returns to this state.
    backup = *edited;
    textBefore = TextOfButtons();
}

void CEditTriggerDlg::accept() {
    // The button must have its new values before the dialog finishes, because the dock then marks
    // the project as modified and calls AutoSave.
    Store();
    CEntryDlg::accept();
}

void CEditTriggerDlg::reject() {
    // The tab lets go first, since assigning the backup replaces the entries it points into.
    entryTab->SetEntry(nullptr);
    backup.look = edited->look;  // the panel may have moved it; nothing here has touched it
    *edited = backup;
    CEntryDlg::reject();
}
