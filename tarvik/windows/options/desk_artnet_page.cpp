/*
 * Ties the shared Art-Net page to the desk's options, links and show. The mode choice is built
 * first because the page takes it in its constructor; Join then connects the two in both
 * directions. A node count from the page decides which modes can be chosen, and a click on a mode
 * stores it and refreshes the page. The callbacks hold references to options and links, which must
 * outlive the page.
 */
#include "tarvik/windows/options/desk_artnet_page.h"

#include <QButtonGroup>

#include "common/widgets/form.h"
#include "common/windows/options/artnet/artnet_page.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

void MarkModified() {
    GetDesk().state.showChanges.Add();
}

/// Where the desk sends its levels. Art-Net can only be chosen while there is a node; without one the interfaces play,
/// whatever was chosen.
class COutputChoice : public QGroupBox {
public:
    COutputChoice();

    void Join(CArtNetPage &page);

private:
    void ShowMode(bool hasNodes);

    QButtonGroup *modes;
};

COutputChoice::COutputChoice() : modes(new QButtonGroup(this)) {
    const auto both = [] { return QString(Translate(Text::ArtNet) + " + " + Translate(Text::Device)); };
    // The button ids are the values of `dmxMode`, so a clicked id can be stored as it is.
    modes->addButton(Form::Radio(Text::Device), CAppSettings::Interfaces);
    modes->addButton(Form::Radio(Text::ArtNet), CAppSettings::ArtNet);
    modes->addButton(Form::Radio(both), CAppSettings::InterfacesAndArtNet);
    auto *column = new QVBoxLayout;
    for (QAbstractButton *button : modes->buttons()) {
        column->addWidget(button);
    }
    auto *sign = new QLabel, *count = new QLabel;
    Form::Follow(this, [sign, count] {
        sign->setPixmap(CSkinManager::Picture(Icon16::Information));
        count->setText(
            QStringLiteral("%1 : %2").arg(Translate(Text::ArtNetUniverseCount)).arg(GetShow()->UniverseCount()));
    });
    column->addLayout(Form::Row({sign, count, nullptr}));
    Form::MakeGroup(this, Text::DmxOutput, column);
}

void COutputChoice::Join(CArtNetPage &page) {
    connect(&page, &CArtNetPage::nodesListed, this, [this](int count) { ShowMode(count > 0); });
    // idClicked comes from the user's clicks only. The setChecked calls in ShowMode don't reach
    // this handler, so a shown fallback never overwrites the stored mode.
    connect(modes, &QButtonGroup::idClicked, &page, [&page](int mode) {
        if (mode == CAppSettings::Interfaces) {
            MarkModified();
        } else {
            GetMainWnd().Links().StartArtNet(false);
        }
        GetOptions()->dmxMode = mode;
        page.Refresh();
    });
}

void COutputChoice::ShowMode(bool hasNodes) {
    for (QAbstractButton *button : modes->buttons()) {
        const int mode = modes->id(button);
        button->setEnabled(hasNodes || mode == CAppSettings::Interfaces);
        // With Art-Net stored and 0 nodes, Interfaces is checked but `dmxMode` stays. Once 2 nodes
        // are listed, Art-Net is checked again.
        if (mode == (hasNodes ? GetOptions()->dmxMode : CAppSettings::Interfaces)) {
            button->setChecked(true);
        }
    }
}

ArtNetSetup DeskSetup() {
    COptionsStore &options = *GetOptions();
    DeviceLinks &links = GetMainWnd().Links();
    // Unlike the callback that only leaves the restart flag, this one also starts Art-Net at once;
    // the flag is already set when the start runs.
    const auto reconnect = [&options, &links] {
        options.restartArtNet = true;
        links.StartArtNet(true);
    };
    return {options.localAddresses.artNet,
            options.artNetOut,
            options.artNetIn,
            GetShow()->UniverseCount(),
            [&links] { return links.ArtNet(); },
            [&options] { options.restartArtNet = true; },
            reconnect,
            [&links] { links.ArtNetInputSwitched(); },
            MarkModified};
}

}  // namespace

COptionPage *NewArtNetPage() {
    auto *choice = new COutputChoice;
    auto *page = new CArtNetPage(DeskSetup(), choice);
    // A node count sent before this line would not reach the choice.
    choice->Join(*page);
    return page;
}
