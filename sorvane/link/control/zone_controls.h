#pragma once

#include <QObject>

#include "sorvane/link/net/session.h"
#include "sorvane/link/store/customs.h"

namespace sorvane {

/// The live colour and the live commands of each zone of a device. A program has one of each for all its zones, and
/// only hears those of the first. What can't be sent isn't taken, either.
class CZoneControls : public QObject {
    Q_OBJECT

public:
    explicit CZoneControls(CSession &session);

    // `zone` is from 0 to kZones - 1.

    const SpColor &Color(int zone) const { return view.shown.colors[Place(zone)]; }
    const SpCommand &Command(int zone) const { return view.shown.commands[Place(zone)]; }

    /// Also switches the colour on.
    void SetColor(int zone, const QColor &rgb, int white);
    void SwitchColorOff(int zone);
    /// White and black-out exclude each other.
    void SetWhite(int zone, bool on);
    void SetBlackOut(int zone, bool on);
    void SetPause(int zone, bool on);
    void SetDimmer(int zone, int percent);
    void SetSpeed(int zone, int percent);
    void Next(int zone);

    // What the peer tells; zones that don't exist are ignored.

    void Clear();
    void Report(const SpColor &color);
    void Report(const SpCommand &command);
    /// After a doubt: what has waited must not take back what others have done meanwhile.
    void WithdrawOutdated(const SpCommand &present);
    /// Dimmer and speed that a scene brings along.
    void Report(const SpScene &scene);
    /// As a device does when a scene starts.
    void ReleaseArea(int zone);
    /// What the user has done, when the peer doesn't answer.
    void TakeBack();

signals:
    void changed();

private:
    struct Zones {
        void Release(int zone);

        std::array<SpColor, kZones> colors;
        std::array<SpCommand, kZones> commands;
    };

    size_t Place(int zone) const { return session.IsDevice() ? size_t(zone) : 0; }
    void Send(const SpColor &color);
    void Send(const SpCommand &command);

    CSession &session;
    SpView<Zones> view;
};

}  // namespace sorvane
