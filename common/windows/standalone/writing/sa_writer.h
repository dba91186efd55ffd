#pragma once

#include <QObject>
#include <deque>

#include "common/windows/standalone/writing/sa_renderer.h"

class CSaFileStream;
class CSaProgressDlg;
class QTemporaryDir;
struct SaMemoryJob;
enum class SaClockState;

/// Writes the show of a session into interfaces and onto cards. An operation is a row of tasks, each of which starts
/// the next when it is done; none waits, so the program plays on, and an interface goes without levels only while it is
/// talked to. Whatever fails or doesn't fit is told at the end. One operation at a time.
class CSaWriter : public QObject {
    Q_OBJECT

public:
    /// An image, for whom it is and where it goes. The folder must exist.
    struct CardFile {
        DeviceRef device;  ///< null for the default configuration
        QString folder;
    };

    CSaWriter(CSaSession &session, QWidget *window);
    ~CSaWriter() override;

    bool IsBusy() const { return isBusy; }

    // All interfaces
    void WriteDevices(bool withScenes);
    void WriteInternalCards();
    void ResetMemory();
    /// With a backup of the open show, unless its folder is empty.
    void WriteFiles(const std::vector<CardFile> &files, SaTarget target, const QString &backupFolder);

signals:
    void finished(bool isSuccess);

private:
    using Plan = std::shared_ptr<SaPlan>;
    using Task = std::function<void()>;
    /// What an interface, or a file for no interface, holds now.
    using Holding = std::pair<DeviceRef, Plan>;

    void Begin(const QString &title, const QString &text);
    void Next();
    void Cancel();
    QString Named(const DeviceRef &device, const QString &text) const;
    void Tell(const DeviceRef &device, const QString &problem);
    void TellNumbered(const DeviceRef &device, const QString &problem);  ///< for texts with its number inside
    void TellWritten(const DeviceRef &device, SaClockState clock);
    QList<DeviceRef> OpenDevices();
    int NumberOf(const DeviceRef &device) const;
    Plan MakePlan(const DeviceRef &device, SaTarget target);
    void Complete(const DeviceRef &device, SaPlan &plan, int index, int count);
    void Render(const Plan &plan, CSaRenderer::Receiver receiver);
    void MarkLight(const SaLevelSource &source);
    void TellMissingUniverses();

    bool CheckDevices();
    QList<DeviceRef> WritableDevices();
    void CheckRoom(const DeviceRef &device);
    void CheckShowInside(const DeviceRef &device);
    void AskForForeignShows();
    void RenderMemory(const DeviceRef &device, bool withScenes);
    void SendMemory(const DeviceRef &device, const Plan &plan, const std::shared_ptr<SaMemoryJob> &job);

    void SaveBackup(const QString &folder);
    void WriteFile(const Plan &plan, const QString &path);
    void WriteImage(const Plan &plan, const QString &path, bool removesOld,
                    const std::function<void(bool isWritten)> &then);
    void WriteInternalCard(const DeviceRef &device);
    void SendImage(const DeviceRef &device, const Plan &plan, const QString &path);

    CSaSession &session;
    QWidget *const window;
    CSaProgressDlg *const progress;
    CSaRenderer renderer;
    std::unique_ptr<CSaFileStream> stream;
    std::unique_ptr<QTemporaryDir> scratch;  ///< holds an image on its way to the card in an interface

    bool isBusy = false, isCancelled = false;
    std::deque<Task> tasks;
    QStringList problems;
    QString success;           ///< heads the list of
    QStringList written;       ///< where to
    QList<DeviceRef> chosen;   ///< that this operation writes
    QList<DeviceRef> untold;   ///< those of them of which the closing message says nothing yet
    QList<DeviceRef> foreign;  ///< those with a show that the new settings don't fit
    std::vector<Holding> holdings;
    std::vector<int> dark, lit;  ///< universes of the show, without and with light in the scenes that are written
    int slaveCount = 0;
};
