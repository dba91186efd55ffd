/*
 * Lets the user fill a channel with presets taken from libraries. The tabs on the left supply the
 * current entry, the list on the right holds the channel's presets, and the tool bar's commands
 * carry entries from one to the other. UpdateActions enables the commands from three things: a
 * current entry, a selection in the list and the size of the clipboard. It runs after each command
 * and whenever a tab or a selection changes. Commands and closing first give the list the focus,
 * so that a level being typed is taken in before anything else happens.
 */
#include "tarvik/windows/profiles/presets/edit_channel_dlg.h"

#include <QGridLayout>
#include <QPainter>
#include <QTabWidget>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "tarvik/widgets/panels/tool_bar_spacer.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/profiles/presets/preset_tabs.h"
#include "tarvik/windows/profiles/presets/profile_presets_wnd.h"

namespace {

constexpr QSize kSmallestSize(740, 576);
constexpr int kWidthWithParams = 930, kLibrariesWidth = 400, kArrowWidth = 40;

// Used as indexes of the tabs, so the order must match that in AddLibraries.
enum Tab { kColorsTab, kGobosTab, kLaserTab, kOtherTab };

/// Where the presets for a kind of channel are found.
std::pair<Tab, OtherPage> FirstPage(int channelType) {
    using namespace ChannelType;
    // The page matters only to the last tab, which is built with it even when another tab opens
    // first. That is why the two wheels name a page too.
    switch (channelType) {
        case ColorWheel:
            return {kColorsTab, kBeamPage};
        case GoboWheel:
            return {kGobosTab, kBeamPage};
        case Dimmer:
        case Iris:
        case Zoom:
        case Shutter:
        case Focus:
        case Frost:
            return {kOtherTab, kBeamPage};
        case Prism:
            return {kOtherTab, kPrismPage};
        default:
            // Channels with parameters start at the rotation page, except Speed, which joins the
            // rest.
            return {kOtherTab, HasParameters(channelType) && channelType != Speed ? kRotationPage : kRestPage};
    }
}

/// Runs beside the presets, from the highest level to the lowest.
class CArrowWnd : public QWidget {
public:
    explicit CArrowWnd(QWidget *parent) : QWidget(parent) { setFixedWidth(kArrowWidth); }

protected:
    void paintEvent(QPaintEvent *) override {
        const QPixmap top = CSkinManager::Picture(CommonPicture::ArrowTail);
        const QPixmap bottom = CSkinManager::Picture(CommonPicture::ArrowTip);
        const QRect area((width() - top.width()) / 2, 0, top.width(), height());
        QPainter painter(this);
        painter.drawPixmap(area.topLeft(), top);
        // The shaft is stretched over what the two ends leave: at a height of 400, with ends of 20
        // and 30, it is drawn 350 high from y = 20.
        painter.drawPixmap(area.adjusted(0, top.height(), 0, -bottom.height()),
                           CSkinManager::Picture(CommonPicture::ArrowShaft));
        painter.drawPixmap(area.adjusted(0, height() - bottom.height(), 0, 0), bottom);
    }
};

}  // namespace

CEditChannelDlg::CEditChannelDlg(const CProfile &profile, const CProfileChannel &channel, QWidget *parent)
    : CEntryDlg(channel.name, parent),
      libraries(new QTabWidget(this)),
      list(new CProfilePresetsWnd(profile, channel, this)) {
    // Before currentChanged is connected below, as adding tabs and choosing the first one would
    // already emit it.
    AddLibraries(channel.type);
    auto *grid = new QGridLayout;
    grid->setSpacing(0);
    grid->addWidget(libraries, 0, 0, 2, 1);
    grid->setColumnMinimumWidth(1, 6);
    // Fills the actions, which UpdateActions dereferences, so it has to come before the
    // connections and the call at the end.
    grid->addWidget(NewToolBar(), 0, 2, 1, 2);
    grid->addWidget(list, 1, 2);
    grid->addWidget(new CArrowWnd(this), 1, 3);
    Content().addLayout(grid);
    setMinimumSize(kSmallestSize.expandedTo(layout()->totalMinimumSize()));

    connect(libraries, &QTabWidget::currentChanged, this, &CEditChannelDlg::UpdateActions);
    connect(list, &CProfilePresetsWnd::selChanged, this, &CEditChannelDlg::UpdateActions);
    UpdateActions();
}

CEditChannelDlg::~CEditChannelDlg() {
    // The children are deleted by the base class, after the members of this class are gone. A
    // signal from one of them would then run UpdateActions on a half-destroyed dialog. The search
    // covers children at every depth.
    for (QObject *child : findChildren<QObject *>()) {
        child->disconnect(this);  // tabs and lists tell of their own end
    }
}

void CEditChannelDlg::AddLibraries(int channelType) {
    const auto [firstTab, otherPage] = FirstPage(channelType);
    const std::pair<CPresetTab *, Text> tabs[] = {
        {new CColorTab(this), Text::Colors},
        {new CLibraryTab(PresetLibrary::Gobos, 0, this), Text::Gobos},
        {new CLibraryTab(PresetLibrary::Laser, 0, this), Text::Laser},
        {new CLibraryTab(PresetLibrary::Other, otherPage, this), Text::Other}};
    for (const auto &[tab, title] : tabs) {
        libraries->addTab(tab, Translate(title));
        connect(tab, &CPresetTab::selChanged, this, &CEditChannelDlg::UpdateActions);
    }
    libraries->setFixedWidth(kLibrariesWidth);
    libraries->setCurrentIndex(firstTab);
}

QWidget *CEditChannelDlg::NewToolBar() {
    // Goes by the numbers of the actions, as commands[i] becomes actions[i] and UpdateActions
    // looks them up by name. Add and Update dereference the current entry without a test; they
    // rely on being disabled when there is none.
    const std::tuple<Icon32, Text, std::function<void()>> commands[kActionCount] = {
        {Icon32::Add, Text::Add, [this] { list->AddPreset(*CurrentEntry()); }},
        {Icon32::Remove, Text::Remove, [this] { list->RemoveSelected(); }},
        {Icon32::Update, Text::Update, [this] { list->UpdateSelected(*CurrentEntry()); }},
        {Icon32::Copy, Text::Copy, [this] { list->Copy(); }},
        {Icon32::Paste, Text::Paste, [this] { list->Paste(false); }},
        {Icon32::ReversePaste, Text::ReversePaste, [this] { list->Paste(true); }},
    };
    auto *bar = new QToolBar(this);
    bar->setIconSize({24, 24});
    for (size_t i = 0; i < actions.size(); ++i) {
        const auto &[icon, text, run] = commands[i];
        // The function is copied into the lambda because the commands array ends with this method.
        // The form run = run is needed since C++17 can't capture a structured binding by its name
        // alone.
        actions[i] = bar->addAction(CSkinManager::Picture(icon), Translate(text), this, [this, run = run] {
            list->setFocus();  // ends the entry of a level
            run();
            // Commands can change the clipboard or the selection; copying, for one, may make
            // pasting possible.
            UpdateActions();
        });
    }
    bar->addWidget(new CToolBarSpacer({}, bar));
    QAction *params = bar->addAction(CSkinManager::Picture(Icon32::VisualiserOn), QStringLiteral("3D"));
    params->setCheckable(true);
    connect(params, &QAction::toggled, this, [this](bool on) {
        list->setFocus();
        // Widens the dialog to at least 930 and never narrows it: from 740 it grows, at 1000 it
        // stays, and switching the parameters off keeps the width.
        resize(std::max(width(), kWidthWithParams), height());
        list->SetShowParams(on);
    });
    UseToolButtonStyle(bar);
    return bar;
}

const CProfileChannel &CEditChannelDlg::Channel() const {
    return list->presets.Channel();
}

std::optional<PresetEntry> CEditChannelDlg::CurrentEntry() const {
    // The cast holds because AddLibraries puts nothing but CPresetTab objects in the tab widget.
    // The result is empty when the tab has no current entry.
    return static_cast<CPresetTab *>(libraries->currentWidget())->CurrentEntry();
}

void CEditChannelDlg::UpdateActions() {
    const bool hasSource = CurrentEntry().has_value();
    const bool hasSelection = !list->Selection().isEmpty();
    actions[kAdd]->setEnabled(hasSource);
    actions[kRemove]->setEnabled(hasSource && hasSelection);
    actions[kUpdate]->setEnabled(hasSource && hasSelection);
    actions[kCopy]->setEnabled(hasSelection);
    actions[kPaste]->setEnabled(list->ClipboardCount() > 0);
    // Needs two presets, since a single one has no order to reverse.
    actions[kReversePaste]->setEnabled(list->ClipboardCount() > 1);
}

void CEditChannelDlg::done(int result) {
    list->setFocus();  // the buttons take no focus, so a level may still be being typed
    CEntryDlg::done(result);
}
