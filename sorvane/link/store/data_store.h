#pragma once

#include <functional>

#include "sorvane/link/store/customs.h"

namespace sorvane {

/// What lies behind the relay is only reached with these.
struct Account {
    QString login, password, mail;
};

/// All that Sorvane keeps between runs: options, the account, and the looks that the user gave to each peer.
/// The functions on looks mean the peer that is played, and ignore zones and pages that don't exist.
class CDataStore {
public:
    static constexpr int kHideableMenus = 4;

    bool CanEditScenes() const { return !isLocked && customScenes; }
    bool CanEditZones() const { return !mergeAreas && CanEditScenes(); }
    /// Whether the pages show this look.
    bool Applies(const ZoneCustom &look) const { return look.custom && customScenes; }

    ZoneCustom GetZone(int zone) const;
    void SetZone(int zone, const ZoneCustom &look);
    /// The file to show behind the tiles of a zone; empty for none.
    QString ZonePicture(int zone) const;
    ZoneCustom GetChannelPage(int page) const;
    void SetChannelPage(int page, const ZoneCustom &look);

    /// The peer has these buttons, with plain looks. Peers don't tell which show they play, so one that shares its
    /// names with a stored one is taken for that, edited by now.
    void EnterShow(const QVector<ButtonCustom> &buttons);
    const QVector<ButtonCustom> &Buttons() const { return shownButtons; }
    /// What has become of earlier ones, by their former keys. Those that have gone are missing; in another show all.
    QHash<ButtonKey, ButtonCustom> ButtonsSince(const QVector<ButtonCustom> &earlier) const;
    /// Lets `write` change the looks of an earlier show of any peer, as if that were the one that is played.
    void Revisit(const QString &peer, const QVector<ButtonCustom> &buttons, const std::function<void()> &write);
    /// What was stored, whether it applies or not, else the plain look with the name that the peer gave.
    ButtonCustom StoredButton(const ButtonKey &key, const QString &reportedName) const;
    /// What the scenes page shows.
    ButtonCustom ShownButton(const ButtonKey &key, const QString &reportedName) const;
    void SetButton(const ButtonCustom &look);

    QString pictureFolder;
    bool lan = true, internet = false;  ///< the ways on which peers are looked for
    bool customScenes = true;           ///< looks apply and may be edited
    bool buttonSize = false;            ///< one tile in a row instead of three
    bool mergeAreas = false;
    bool isLocked = false;
    QString lockPassword;  ///< while locked only its digest, which any computer can compare
    Account account;
    QString relayAddress;         ///< a name or an address; while it is empty, nothing goes to a relay
    QString serial, peerAddress;  ///< of the peer that was chosen last
    QString playedAddress;        ///< of the last one; it may be the chosen one's after a move
    QString standIn;              ///< serial of the one that is played until that one is there; not kept
    const QString &PlayedSerial() const { return standIn.isEmpty() ? serial : standIn; }
    QString interfaceAddress;
    std::array<bool, kHideableMenus> menuVisible{true, true, true, true};
    std::array<std::array<CustomChannel, kChannelsPerPage>, kChannelPages> customChannels;
    QVector<DeviceCustom> devices;  ///< the first with a serial counts

private:
    const DeviceCustom *FindDevice() const;
    DeviceCustom &Device();

    QVector<ButtonCustom> shownButtons;
    int currentShow = -1;  ///< of the device; -1 while all its looks are plain
};

}  // namespace sorvane
