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
    SpColor &color = colors[size_t(zone)];
    rgb.getRgb(&color.r, &color.g, &color.b);
    color.w = white;
    color.on = true;
    SendColor(zone);
}

void CZoneControls::SwitchColorOff(int zone) {
    colors[size_t(zone)].on = false;
    SendColor(zone);
}

void CZoneControls::SetWhite(int zone, bool on) {
    SpCommand &command = commands[size_t(zone)];
    command.white = on;
    command.blackOut = command.blackOut && !on;
    SendCommand(zone);
}

void CZoneControls::SetBlackOut(int zone, bool on) {
    SpCommand &command = commands[size_t(zone)];
    command.blackOut = on;
    command.white = command.white && !on;
    SendCommand(zone);
}

void CZoneControls::SetPause(int zone, bool on) {
    commands[size_t(zone)].hold = on;
    SendCommand(zone);
}

void CZoneControls::SetDimmer(int zone, int percent) {
    commands[size_t(zone)].dim = percent;
    SendCommand(zone);
}

void CZoneControls::SetSpeed(int zone, int percent) {
    commands[size_t(zone)].speed = percent;
    SendCommand(zone);
}

void CZoneControls::Next(int zone) {
    SpCommand command = Command(zone);
    command.next = true;
    session.Queue(SpKind::Command, SpCommandContent(command));
    if (session.IsDevice()) {
        ReleaseArea(zone);
    }
}

void CZoneControls::SendColor(int zone) {
    session.Queue(SpKind::Color, SpColorContent(Color(zone)), QByteArray::number(zone));
    emit changed(zone);
}

void CZoneControls::SendCommand(int zone) {
    session.Queue(SpKind::Command, SpCommandContent(Command(zone)), QByteArray::number(zone));
    emit changed(zone);
}

void CZoneControls::Clear() {
    for (int zone = 0; zone < kZones; zone++) {
        colors[size_t(zone)] = {0, 0, 0, 0, false, false, zone};
        ReleaseArea(zone);
    }
}

void CZoneControls::Report(const SpColor &color) {
    if (IsZone(color.area)) {
        colors[size_t(color.area)] = color;
        emit changed(color.area);
    }
}

void CZoneControls::Report(const SpCommand &command) {
    if (IsZone(command.area)) {
        SpCommand &own = commands[size_t(command.area)];
        own = command;
        own.next = own.prev = false;  // another client's press, which must not be repeated
        emit changed(command.area);
    }
}

void CZoneControls::Report(const SpScene &scene) {
    if (IsZone(scene.area) && (scene.dim || scene.speed)) {
        SpCommand &command = commands[size_t(scene.area)];
        command.dim = scene.dim.value_or(command.dim);
        command.speed = scene.speed.value_or(command.speed);
        emit changed(scene.area);
    }
}

void CZoneControls::ReleaseArea(int zone) {
    if (IsZone(zone)) {
        colors[size_t(zone)].on = false;
        commands[size_t(zone)] = {};
        commands[size_t(zone)].area = zone;
        emit changed(zone);
    }
}

}  // namespace sorvane
