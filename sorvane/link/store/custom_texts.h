#pragma once

#include "sorvane/link/store/data_store.h"

// The two long values of the settings file. Entries with a wrong number of fields are left out, and icons that the
// library doesn't have become the default ones.

namespace sorvane {

QString CustomChannelsText(const CDataStore &store);
void ParseCustomChannels(CDataStore &store, const QString &value);

QString DevicesText(const QVector<DeviceCustom> &devices);
/// Also reads the shorter records of earlier versions.
QVector<DeviceCustom> ParseDevices(const QString &value);

}  // namespace sorvane
