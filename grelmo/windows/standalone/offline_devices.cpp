/*
 * Turns the models and universes stored in the project into device records and back, and makes
 * card folders for such records. The list exists only between Load and Forget, which tells "not
 * loaded" from "no devices". Add and Remove reach into it without a check, so Load has to come
 * before them.
 */
#include "grelmo/windows/standalone/offline_devices.h"

#include <QDir>

#include "common/windows/standalone/sa_devices.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"

namespace {

const QString kNewModel = QStringLiteral("OLSA E 1024");

QVector<int> UniversesOf(const CDeviceRecord &record) {
    QVector<int> universes;
    for (int port = 0; port < record.portCount; ++port) {
        universes += record.ports[size_t(port)].saUniverse;
    }
    return universes;
}

}  // namespace

void COfflineDevices::Load() {
    if (records) {
        return;
    }
    records.emplace();
    for (const OfflineDevice &stored : GetProject()->content.devices) {
        const DeviceRef record = manager.AddVirtualDevice(0, kUniverses, stored.model);
        // A model that yields no record is left out, and the others still load.
        if (!record) {
            continue;
        }
        // The stored universes count only if there is one for each port. Otherwise the ports keep
        // those that the new record came with.
        for (int port = 0; stored.universes.size() == record->portCount && port < record->portCount; ++port) {
            record->ports[size_t(port)].saUniverse = std::clamp(stored.universes[port], 0, kUniverses - 1);
        }
        FitArtNetRange(*record);
        records->append(record);
    }
}

void COfflineDevices::Store() const {
    // Without a list the entries of the project stay as they are, rather than being cleared.
    if (!records) {
        return;
    }
    std::vector<OfflineDevice> &stored = GetProject()->content.devices;
    stored.clear();
    for (const DeviceRef &record : *records) {
        stored.push_back({record->modelName, UniversesOf(*record)});
    }
}

void COfflineDevices::Add() {
    // Ends up one past the highest universe in use, so gaps stay: with 0, 1 and 4 taken, the new
    // device starts at 5.
    int first = 0;
    for (const DeviceRef &record : qAsConst(*records)) {
        for (const int universe : UniversesOf(*record)) {
            first = std::max(first, universe + 1);
        }
    }
    if (const DeviceRef record = manager.AddVirtualDevice(first, kUniverses, kNewModel)) {
        FitArtNetRange(*record);
        records->append(record);
    }
}

// The record needs at least one port, as the name takes its first and last universe. A slave on
// universes 2 and 3, counted from 0, gets "SdCardShow_S_U3_U4", or "SdCardShow_S_U3_U4 (1)" if
// that exists.
QString MakeCardFolder(const QString &parent, const CDeviceRecord &record) {
    const QVector<int> universes = UniversesOf(record);
    const QString plain = QDir(parent).filePath(QString::asprintf(
        "SdCardShow_%c_U%d_U%d", record.saConfig.slave ? 'S' : 'M', universes.first() + 1, universes.last() + 1));
    QString folder = plain;
    for (int number = 1; QFileInfo::exists(folder); ++number) {
        folder = plain + QStringLiteral(" (%1)").arg(number);
    }
    QDir().mkpath(folder);  // a failure is told when the image can't be written there
    return folder;
}
