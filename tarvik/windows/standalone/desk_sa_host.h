#pragma once

#include "common/windows/standalone/sa_host.h"

/// The open show and the settings of the desk, as the stand-alone windows see them. Each of the first pages is an area;
/// without an interface that has areas, only the first page counts.
class CDeskSaHost : public SaHost {
public:
    CDeskSaHost(CDeviceManager &devices, DmxEngine &output, bool isCompact);

    std::vector<SaEntry> ListScenes() override;
    QString DurationText(int ms, bool longForm) const override;
    SaSceneId DefaultScene(int area) const override;
    void SetDefaultScene(int area, SaSceneId scene) override;
    bool UsesAreas() const override;
    std::vector<int> AreaEnds() const override;
    int UniverseCount() const override;
    int NeededChannels(int universe) const override;
    void SetModified() override;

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
};
