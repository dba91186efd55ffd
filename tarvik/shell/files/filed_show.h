#pragma once

#include <QObject>
#include <functional>

#include "common/windows/files/filed_document.h"

class CDeskWindows;
class CDeviceManager;
class CTicker;
class CTriggerFiles;
class QWidget;
class UserLock;

/// The show, as the life of its file needs it: its trigger file goes with it, and the desk around it follows.
class CFiledShow : public QObject, public FiledDocument {
    Q_OBJECT

public:
    CFiledShow(QWidget &window, CDeskWindows &windows, CDeviceManager &devices, CTicker &ticker, UserLock &lock,
               CTriggerFiles &triggers)
        : window(window), windows(windows), devices(devices), ticker(ticker), lock(lock), triggers(triggers) {}

    /// Runs a change of the whole show, which may take a while: no tick looks at it, and the user reads the message.
    /// Afterwards all windows show it anew.
    void ChangeShow(const QString &message, const std::function<void()> &change);

    void KeepEdits() override;
    void Write(const QString &path, Wish wish, const CFileSaver::Done &done) override;
    FileReport SaveAside(const QString &path) override;
    FileReport Read(const QString &path) override;
    bool Clear(bool asks) override;
    void SetFile(const QString &path, const QString &name) override;
    CFileSaver &Saver() override;
    CChangeCount &Changes() override;
    bool HasUnsavedParts() const override;
    QString Companion() const override;
    bool IsReady() const override;
    bool IsHeld() const override;
    bool IsPlaying() const override;
    bool IsUnlocked() override;
    bool NeedsRestart() const override;  // for more universes
    bool AskToRestart() override;

signals:
    void showOpened();   // from a file
    void showChanged();  // another one is open, or the patch changed

private:
    void WriteWith(const QString &triggerPath, const QString &path, bool isSure, const CFileSaver::Done &done);

    QWidget &window;
    CDeskWindows &windows;
    CDeviceManager &devices;
    CTicker &ticker;
    UserLock &lock;
    CTriggerFiles &triggers;
};
