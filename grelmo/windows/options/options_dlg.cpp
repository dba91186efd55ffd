/*
 * Lists the option pages and supplies what the shared ones need from this program. The constructor
 * hands the frame an icon, a title and a function that makes the page, then opens the row asked
 * for. NewDevicePage and NewArtNetPage fill setup structures with settings and callbacks.
 * CMapperArtNetPage adds the output switch, which writes the option, tells the networks and then
 * reads the option back through Refresh.
 */
#include "grelmo/windows/options/options_dlg.h"

#include <QGroupBox>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/windows/options/artnet/artnet_page.h"
#include "common/windows/options/devices/interfaces_page.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/options/general_page.h"
#include "grelmo/windows/options/midi_page.h"
#include "grelmo/windows/options/network_page.h"
#include "grelmo/windows/options/options_host.h"
#include "grelmo/windows/options/sacn_page.h"
#include "grelmo/windows/options/table_pages.h"
#include "grelmo/windows/wizard/firmware_models.h"

namespace {

// The type codes of the interfaces with an Ethernet socket.
constexpr int kPlainEthernetType = 9, kStandAloneEthernetType = 15, kNewerEthernetType = 19;

/// In the middle of a dark tile, on which it can also be read while its row is highlighted.
QIcon PageIcon(SkinPicture name) {
    // The rounded rectangle is 64 wide and 44 high: adjusted takes two pixels off the top and two
    // off the bottom of 48.
    constexpr QSize kTile(64, 48);
    constexpr int kCorner = 6, kInset = 2;  // the highlight shows three pixels of itself on each side
    QPixmap tile = Centred(CSkinManager::Picture(name), kTile);
    {
        // The block ends the painter before the pixmap is handed to the icon.
        QPainter painter(&tile);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QApplication::palette().base());
        // Paints behind what the pixmap already holds; in the default mode the tile would cover
        // the picture.
        painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
        painter.drawRoundedRect(QRect({}, kTile).adjusted(0, kInset, 0, -kInset), kCorner, kCorner);
    }
    QIcon icon(tile);
    // Without a picture of its own for this state, Qt would derive one from the normal picture and
    // change its colours.
    icon.addPixmap(tile, QIcon::Selected);
    return icon;
}

COptionPage *NewDevicePage(const OptionsHost &host) {
    DeviceSetup setup{host.devices,      host.dmx,
                      kUniverses,        MapperFirmwareProgram(),
                      host.portsChanged, {kPlainEthernetType, kStandAloneEthernetType, kNewerEthernetType}};
    setup.offersMerge = false;
    return new CInterfacesPage(setup);
}

/// Shows the switch as it stands: an error, or another page, may have turned it.
class CMapperArtNetPage : public CArtNetPage {
public:
    CMapperArtNetPage(const ArtNetSetup &setup, COnOffButton *onOff, NetworkOutputs &networks)
        : CArtNetPage(setup, Form::Group(Text::Output, Form::Row({nullptr, onOff}))), onOff(onOff) {
        // clicked comes from the user and not from setChecked, so Refresh can set the button
        // without switching the output again.
        connect(onOff, &QPushButton::clicked, this, [this, &networks](bool on) {
            GetOptions()->dmx.artNet = on;
            networks.Switched(Connection::ArtNet, on);
            Refresh();
        });
    }

    void Refresh() override {
        CArtNetPage::Refresh();
        onOff->setChecked(GetOptions()->dmx.artNet);
    }

private:
    COnOffButton *onOff;
};

COptionPage *NewArtNetPage(NetworkOutputs &networks) {
    COptionsStore &options = *GetOptions();
    // The callbacks keep networks by reference, so it has to outlive the page. The manager is
    // fetched at each call, as it is null until Art-Net was first started.
    ArtNetSetup setup{options.localAddresses.artNet,
                      options.dmx.artNetOut,
                      options.dmx.artNetIn,
                      kUniverses,
                      [&networks] { return networks.ArtNet(); },
                      [] {},
                      [&networks] { networks.RestartArtNet(true); },
                      [&] { networks.Switched(Connection::ArtNet, options.dmx.artNetIn.enabled); },
                      [] { GetMainWnd().SetModified(); }};
    setup.portsInOneLine = setup.addsLikeShownNode = true;
    return new CMapperArtNetPage(setup, new COnOffButton(options.dmx.artNet), networks);
}

}  // namespace

COptionsDlg::COptionsDlg(const OptionsHost &host, Row firstRow, QWidget *parent) : COptionsFrame(parent) {
    // The order has to match COptionsDlg::Row, because firstRow is passed on as the row to show:
    // Sacn is 4, the fifth page added. The functions copy host, whose references have to stay
    // valid as long as the dialog.
    AddPage(PageIcon(Icon32::Options), Text::General, [] { return new CGeneralPage; });
    AddPage(PageIcon(Icon32::UsbDevice), Text::Devices, [host] { return NewDevicePage(host); });
    AddPage(PageIcon(Icon32::Beat), "Audio / Midi", [host] { return new CMidiPage(host); });
    AddPage(PageIcon(Icon32::ArtNet), "Art-Net", [host] { return NewArtNetPage(host.networks); });
    AddPage(PageIcon(Icon32::Sacn), "sACN", [host] { return new CsACNPage(host.networks); });
    AddPage(PageIcon(Icon32::Network), Text::Network, [host] { return new CNetworkPage(host); });
    AddPage(PageIcon(Icon32::Triggers), Text::Commands, NewCommandsPage);
    AddPage(PageIcon(Icon24::Locked), Text::Lock, NewLockPage);
    ShowPage(firstRow);
}
