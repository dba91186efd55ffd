#pragma once

#include "common/base/universe.h"
#include "common/windows/standalone/sa_host.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/standalone/offline_devices.h"

class CDockTimeLineWnd;

/// The mapper as the stand-alone windows see it. Its scenes are the stand-alone blocks of the time line that is shown,
/// and that time line as a whole.
class CMapperSaHost : public SaHost {
public:
    CMapperSaHost(CDeviceManager &devices, DmxEngine &output, CDockTimeLineWnd &timeLines);

    /// In between the time lines rest and can't be edited, so their blocks stay those of the scenes.
    void Open();
    void Close();
    /// After a write. From its first frame until then the outputs keep the levels that they had. False when it
    /// rendered nothing.
    bool EndRender();

    COfflineDevices offline;
    std::function<void()> breathe;  ///< lets a tick run while the backup is built

    std::vector<SaEntry> ListScenes() override;
    QString DurationText(int ms, bool longForm) const override;
    SaSceneId DefaultScene(int area) const override;
    void SetDefaultScene(int area, SaSceneId scene) override;
    int UniverseCount() const override;
    int NeededChannels(int) const override { return kUniverseChannels; }
    bool IsUsed(int universe) const override;
    /// Blocks and project take every edit at once, so any save holds it.
    void SetModified() override;
    int MostScenes() const override;

    QList<DeviceRef> ListDevices() const override;
    std::vector<quint8> Modes() const override;
    void SetModes(const std::vector<quint8> &modes) override;
    SaButtonColors &ButtonColors() override;
    CSummerDates &DefaultSummerDates() override;

    void CompleteShow(const DeviceRef &device, const std::array<int, 2> &universes, SaShow &show) override;
    std::unique_ptr<SaLevelSource> Render(const SaEntry &scene, bool asFrames) override;
    QString BackupName(const QString &date) const override;
    void SaveBackup(const QString &path, const std::function<void(const FileReport &)> &done) override;

    QPixmap Picture(SaPic role) const override;
    QColor CalendarRowColor() const override;

private:
    CDockTimeLineWnd &timeLines;
    std::optional<CBusyGuard> rendering;
    QByteArray opening;  // the settings of the blocks
};

/// The controller with the colour wheel and the built-in animations.
bool IsOmbra(const DeviceRef &device);
