#include "grelmo/effects/broadcast/chroma_broadcast.h"

#include <QtCore/QCoreApplication>
#include <QtCore/QDir>

#include "grelmo/effects/broadcast/chroma_broadcast_effect.h"

namespace {

constexpr QUuid kApplication(0x6d1f8a42, 0x93c7, 0x4b05, 0xa8, 0x2e, 0x51, 0xd4, 0x7c, 0x09, 0xbe, 0x63);

/// As the library takes it, by value.
struct Guid {
    quint32 first;
    quint16 second, third;
    quint8 rest[8];
};

Guid GuidOf(const QUuid &id) {
    Guid guid{id.data1, id.data2, id.data3, {}};
    std::copy(std::begin(id.data4), std::end(id.data4), guid.rest);
    return guid;
}

template <class... Arguments>
auto Resolve(QLibrary &library, const char *name) {
    return reinterpret_cast<int (*)(Arguments...)>(library.resolve(name));
}

}  // namespace

QStringList CChromaBroadcast::UsualFolders() {
    const QString windows = qEnvironmentVariable("SystemRoot");
    return {windows.isEmpty() ? QStringLiteral("/usr/lib") : windows + QStringLiteral("/System32"),
            QCoreApplication::applicationDirPath()};
}

bool CChromaBroadcast::Start() {
    if (!started && LoadChromaBroadcast(kApplication, ChromaBroadcastCallback) == kDone) {
        qDebug("Chroma Broadcast Initialization Success.");
    }
    return started;
}

bool CChromaBroadcast::LoadLibraryFile() {
    return std::any_of(folders.begin(), folders.end(), [this](const QString &folder) {
        library.setFileName(QDir(folder).absoluteFilePath(QStringLiteral("RzChromaBroadcastAPI.dll")));
        return library.load();
    });
}

CChromaBroadcast::Result CChromaBroadcast::LoadChromaBroadcast(const QUuid &application, Callback callback) {
    if (started) {
        return kAlreadyLoaded;
    }
    if (!LoadLibraryFile()) {
        return kNotFound;
    }
    const auto init = Resolve<Guid>(library, "Init");
    const auto subscribe = Resolve<Callback>(library, "RegisterEventNotification");
    if (!init || !subscribe || init(GuidOf(application)) != 0) {
        library.unload();
        return kRefused;
    }
    subscribe(callback);
    started = true;
    return kDone;
}

CChromaBroadcast::Result CChromaBroadcast::UnloadChromaBroadcast() {
    if (!std::exchange(started, false)) {
        return kNotLoaded;
    }
    for (const char *name : {"UnRegisterEventNotification", "UnInit"}) {
        if (const auto call = Resolve<>(library, name)) {
            call();
        }
    }
    library.unload();
    return kDone;
}
