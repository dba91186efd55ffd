#include "common/platform/wakefulness.h"

#include <xcb/screensaver.h>

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusServiceWatcher>
#include <memory>

namespace {

/// Asks one that may be there. All of them forget the wish when this program has gone from the bus.
void Ask(const QString &service, const QString &path, const QString &interface, const QVariantList &arguments) {
    QDBusMessage wish = QDBusMessage::createMethodCall(service, path, interface, QStringLiteral("Inhibit"));
    wish.setAutoStartService(false);
    wish.setArguments(arguments);
    const auto send = [wish] { QDBusConnection::sessionBus().send(wish); };
    // A program that starts with the desktop may be there first.
    const auto *watcher = new QDBusServiceWatcher(service, QDBusConnection::sessionBus(),
                                                  QDBusServiceWatcher::WatchForRegistration, qApp);
    QObject::connect(watcher, &QDBusServiceWatcher::serviceRegistered, qApp, send);
    send();
}

void AskDesktop() {
    const QString program = QCoreApplication::applicationName(), reason = QStringLiteral("Light is on");
    const QString screen = QStringLiteral("org.freedesktop.ScreenSaver");
    Ask(screen, QStringLiteral("/org/freedesktop/ScreenSaver"), screen, {program, reason});
    const QString power = QStringLiteral("org.freedesktop.PowerManagement");
    Ask(power, QStringLiteral("/org/freedesktop/PowerManagement/Inhibit"), power + QStringLiteral(".Inhibit"),
        {program, reason});
    const QString session = QStringLiteral("org.gnome.SessionManager");
    constexpr uint kNoWindow = 0, kSleep = 4, kIdle = 8;
    Ask(session, QStringLiteral("/org/gnome/SessionManager"), session, {program, kNoWindow, reason, kSleep | kIdle});
}

/// Where no desktop runs, the display itself goes to sleep.
void AskDisplay() {
    static const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                                     &xcb_disconnect);
    xcb_screensaver_suspend(server.get(), true);
    xcb_flush(server.get());
}

}  // namespace

void KeepAwake() {
    AskDisplay();
    if (qEnvironmentVariableIsSet("DBUS_SESSION_BUS_ADDRESS")) {  // else looking for the bus would start one
        AskDesktop();
    }
}
