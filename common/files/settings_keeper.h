#pragma once

#include <QHash>
#include <QThreadPool>
#include <QTimer>
#include <functional>

/// Brings what a program remembers to the disk soon after it was set, so that it may end at any moment and starts again
/// as it was. A worker writes: no window and no tick waits for the disk. GUI thread only.
class CSettingsKeeper {
public:
    CSettingsKeeper();
    ~CSettingsKeeper();  // waits for the disk
    Q_DISABLE_COPY(CSettingsKeeper)

    /// From now on `collect` is called every second and hands all settings to Keep.
    void Start(std::function<void()> collect);
    /// No more from now on, and all is written: for whoever writes the last state himself and tells the user of errors.
    void Stop();

    /// Writes the file unless that is what it was given last.
    void Keep(const QString &path, const QByteArray &content);
    /// The same for files of another kind, whose changes the caller knows. `write` runs on the worker.
    void Write(std::function<void()> write);

private:
    QTimer timer;
    QThreadPool worker;
    QHash<QString, QByteArray> kept;
};
