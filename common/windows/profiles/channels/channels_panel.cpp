/*
 * Puts the palette, the count box, the tool bar and the strip together and turns commands into
 * calls of the strip. The selection in the palette and the current channel in the strip decide
 * which commands are enabled; signals from both lead to UpdateActions. The panel owns the look, to
 * which the strip holds a reference, so a new look is assigned into the same object.
 */
#include "common/windows/profiles/channels/channels_panel.h"

#include <QGridLayout>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/form.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/popup_menu.h"
#include "common/windows/profiles/channels/channels_list.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"

namespace {

// Texts, icons, functions and actions are matched by index, so this order has to be that of the
// commands in ChannelsLook.
constexpr Text kCommandTexts[ChannelsLook::kCommands] = {Text::Add, Text::Remove, Text::Update, Text::Copy,
                                                         Text::Paste};
constexpr QSize kCountSize(43, 39);
constexpr int kMostAtOnce = 99;

}  // namespace

CChannelsPanel::CChannelsPanel(CProfileHost &host, QWidget *parent)
    : QWidget(parent),
      look(host.GetChannelsLook()),
      types(new CChannelsList(look, this)),
      countBox(new CNumberBox(this)),
      toolBar(new QToolBar(this)),
      strip(new CProfileChannelsWnd(host, look, this)) {
    auto *title = new CTitleWnd({}, this);
    countBox->setFixedSize(kCountSize);
    countBox->setRange(1, kMostAtOnce);
    countBox->setWrapping(true);
    toolBar->setOrientation(Qt::Vertical);
    toolBar->setIconSize({look.toolSize, look.toolSize});
    toolBar->setStyleSheet(look.toolBarSheet);
    AddActions();
    UseToolButtonStyle(toolBar);
    // The size hint counts the buttons in their final style, so this has to come after AddActions
    // and UseToolButtonStyle.
    toolBar->setMinimumHeight(toolBar->sizeHint().height());

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    grid->addWidget(title, 0, 0, 1, 2);
    grid->addWidget(countBox, 1, 0);
    grid->addWidget(types, 1, 1);
    grid->addWidget(toolBar, 2, 0);
    grid->addWidget(strip, 2, 1);
    grid->setRowStretch(2, 1);
    grid->setColumnStretch(1, 1);

    // A count chosen for one type must not carry over to the next one pressed.
    connect(types, &QListWidget::itemPressed, this, [this] { countBox->setValue(1); });
    connect(types, &QListWidget::currentRowChanged, this, &CChannelsPanel::UpdateActions);
    connect(strip, &CProfileChannelsWnd::currentChanged, this, &CChannelsPanel::UpdateActions);
    connect(strip, &CProfileChannelsWnd::menuWanted, this, &CChannelsPanel::ShowMenu);
    Form::Follow(this, [this, &host, title] {
        // The strip sees the new look through its reference, but its cards take it over only in
        // the Refresh below.
        look = host.GetChannelsLook();
        title->SetTitle(Translate(Text::DragChannelsHint));
        types->ShowIcons(look);
        for (size_t i = 0; i < commands.size(); ++i) {
            commands[i]->setText(Translate(kCommandTexts[i]));
            commands[i]->setIcon(look.commandIcons[i]);
        }
        strip->Refresh();
    });
    UpdateActions();
}

void CChannelsPanel::AddActions() {
    // Add and Update read the current type without a check. They rely on UpdateActions, which
    // disables them while there is none.
    const std::function<void()> runs[ChannelsLook::kCommands] = {
        [this] { strip->Add(*types->CurrentType(), countBox->value()); },
        [this] { strip->RemoveCurrent(); },
        [this] { strip->SetCurrentType(*types->CurrentType()); },
        [this] {
            strip->Copy();
            // Copying emits no signal, so Paste would stay disabled after the first copy without
            // this.
            UpdateActions();
        },
        [this] { strip->Paste(); },
    };
    for (size_t i = 0; i < commands.size(); ++i) {
        commands[i] = toolBar->addAction({}, this, runs[i]);
    }
}

void CChannelsPanel::UpdateActions() {
    const bool hasType = types->CurrentType().has_value();
    const bool hasChannel = strip->Current();
    commands[ChannelsLook::Add]->setEnabled(hasType);
    commands[ChannelsLook::Remove]->setEnabled(hasChannel);
    commands[ChannelsLook::Update]->setEnabled(hasType && hasChannel);
    commands[ChannelsLook::Copy]->setEnabled(hasChannel);
    commands[ChannelsLook::Paste]->setEnabled(strip->CanPaste());
}

void CChannelsPanel::ShowMenu(const QPoint &onScreen) {
    QMenu *menu = NewPopupMenu(this);
    menu->addActions(toolBar->actions());
    // The strip asks for a menu only after making the pressed channel current, so there is one
    // here. Its type can be switched from the menu only if it is itself among the plain types.
    if (std::count(look.plainTypes.begin(), look.plainTypes.end(), strip->Current()->type) > 0) {
        menu->addSeparator();
        for (const int type : look.plainTypes) {
            menu->addAction(look.Icon(type), GetChannelTypeName(type, *look.policy), this,
                            [this, type] { strip->SetCurrentType(type); });
        }
    }
    PopUpBeside(*menu, onScreen);
}
