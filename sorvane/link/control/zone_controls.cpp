/*
 * Keeps the live colour and command of each zone, both as shown and as told by the peer. A setter
 * copies the shown value, changes its part and passes the whole to Send, which shows it only if
 * the session takes it. Reports change the view without sending anything. Each entry's `area` has
 * to equal its index, because Send stores by it.
 */
#include "sorvane/link/control/zone_controls.h"

namespace sorvane {
namespace {

bool IsZone(int zone) {
    return zone >= 0 && zone < kZones;
}

}  // namespace

CZoneControls::CZoneControls(CSession &session) : session(session) {
    Clear();
}

void CZoneControls::SetColor(int zone, const QColor &rgb, int white) {
    // With a program, Color gives the first entry for any zone, so the copy carries area 0 and is
    // sent and stored as such.
    SpColor color = Color(zone);
    rgb.getRgb(&color.r, &color.g, &color.b);
    color.w = white;
    color.on = true;
    Send(color);
}

void CZoneControls::SwitchColorOff(int zone) {
    SpColor color = Color(zone);
    color.on = false;
    Send(color);
}

void CZoneControls::SetWhite(int zone, bool on) {
    SpCommand command = Command(zone);
    command.white = on;
    // Switching white on ends a black-out, while switching it off leaves the black-out as it was.
    command.blackOut = command.blackOut && !on;
    Send(command);
}

void CZoneControls::SetBlackOut(int zone, bool on) {
    SpCommand command = Command(zone);
    command.blackOut = on;
    command.white = command.white && !on;
    Send(command);
}

void CZoneControls::SetPause(int zone, bool on) {
    SpCommand command = Command(zone);
    command.hold = on;
    Send(command);
}

void CZoneControls::SetDimmer(int zone, int percent) {
    SpCommand command = Command(zone);
    command.dim = percent;
    Send(command);
}

void CZoneControls::SetSpeed(int zone, int percent) {
    SpCommand command = Command(zone);
    command.speed = percent;
    Send(command);
}

void CZoneControls::Next(int zone) {
    SpCommand command = Command(zone);
    // Set only in the copy that is sent. If it were stored as Send does, the next change of dimmer
    // or speed would repeat the press.
    command.next = true;
    if (session.Queue(SpKind::Command, SpCommandContent(command)) && session.IsDevice()) {
        ReleaseArea(zone);
    }
}

void CZoneControls::Send(const SpColor &color) {
    if (session.Queue(SpKind::Color, SpColorContent(color), QByteArray::number(color.area))) {
        view.shown.colors[size_t(color.area)] = color;
    }
    // Emitted after a refusal too, so that a control the user has moved returns to the value that
    // still holds.
    emit changed();
}

void CZoneControls::Send(const SpCommand &command) {
    if (session.Queue(SpKind::Command, SpCommandContent(command), QByteArray::number(command.area))) {
        view.shown.commands[size_t(command.area)] = command;
    }
    emit changed();
}

// The constructor relies on this to give every entry its `area` before a setter copies it.
void CZoneControls::Clear() {
    view.Report([](Zones &zones) {
        for (int zone = 0; zone < kZones; ++zone) {
            zones.colors[size_t(zone)] = {0, 0, 0, 0, false, false, zone};
            zones.Release(zone);
        }
    });
    emit changed();
}

void CZoneControls::Report(const SpColor &color) {
    // The number comes from the peer and is about to index an array.
    if (IsZone(color.area)) {
        view.Report([&color](Zones &zones) { zones.colors[size_t(color.area)] = color; });
        emit changed();
    }
}

void CZoneControls::Report(const SpCommand &command) {
    if (IsZone(command.area)) {
        view.Report([&command](Zones &zones) {
            SpCommand &own = zones.commands[size_t(command.area)];
            own = command;
            own.next = own.prev = false;  // another client's press, which must not be repeated
        });
        emit changed();
    }
}

void CZoneControls::WithdrawOutdated(const SpCommand &present) {
    const size_t zone = size_t(present.area);
    // The index made above is used only once IsZone has passed. Present values are then reported,
    // so the view follows them instead of the withdrawn command.
    if (IsZone(present.area) && IsSpCommandOutdated(view.shown.commands[zone], view.told.commands[zone], present)) {
        session.Withdraw(SpKind::Command);
        Report(present);
    }
}

void CZoneControls::Report(const SpScene &scene) {
    if (IsZone(scene.area) && (scene.dim || scene.speed)) {
        view.Report([&scene](Zones &zones) {
            SpCommand &command = zones.commands[size_t(scene.area)];
            // A part the scene doesn't bring stays: with a dimmer of 40 and no speed, a zone at
            // speed 70 becomes 40 and 70.
            command.dim = scene.dim.value_or(command.dim);
            command.speed = scene.speed.value_or(command.speed);
        });
        emit changed();
    }
}

void CZoneControls::ReleaseArea(int zone) {
    if (IsZone(zone)) {
        view.Report([zone](Zones &zones) { zones.Release(zone); });
        emit changed();
    }
}

void CZoneControls::TakeBack() {
    view.TakeBack();
    emit changed();
}

// The colour keeps its values and is only switched off, whereas the command returns to its
// defaults. That also resets `area`, which is therefore set again.
void CZoneControls::Zones::Release(int zone) {
    colors[size_t(zone)].on = false;
    commands[size_t(zone)] = {};
    commands[size_t(zone)].area = zone;
}

}  // namespace sorvane
