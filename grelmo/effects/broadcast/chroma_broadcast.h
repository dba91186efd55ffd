#pragma once

#include <QtCore/QLibrary>
#include <QtCore/QStringList>
#include <QtCore/QUuid>

/// The library of the colour broadcast, which another maker installs, bound at run time. The main window has one and
/// starts it when an effect needs it. GUI thread only.
class CChromaBroadcast {
public:
    using Callback = int (*)(int event, void *data);
    enum Result { kDone = 0, kNotFound = 2, kAlreadyLoaded = 1247, kRefused = 1627, kNotLoaded = 5023 };

    /// The system's folder and the program's; never the current one.
    static QStringList UsualFolders();

    explicit CChromaBroadcast(const QStringList &folders = UsualFolders()) : folders(folders) {}
    ~CChromaBroadcast() { UnloadChromaBroadcast(); }

    /// Lets the effects have its colours, unless that is done already. False when the user has to be told.
    bool Start();

    /// After a failure nothing stays loaded, so a later try can succeed.
    Result LoadChromaBroadcast(const QUuid &application, Callback callback);
    Result UnloadChromaBroadcast();

private:
    bool LoadLibraryFile();

    const QStringList folders;
    QLibrary library;
    bool started = false;
};
