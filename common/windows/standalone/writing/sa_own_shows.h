#pragma once

#include <map>

#include "common/windows/standalone/writing/sa_plan.h"

/// What the interfaces hold of the open show. The user may have changed the show since it was written.
class CSaOwnShows {
public:
    explicit CSaOwnShows(CSaSession &session) : session(session) {}

    /// Before another show opens.
    void Forget() { shows.clear(); }
    void Remember(const CDeviceRecord &record, const SaShow &written) { shows[record.serialNumber] = written; }
    /// Whether what the interface tells of was written from the open show. If it looks like what would be written now,
    /// that is remembered.
    bool Recognise(const DeviceRef &record, const SaOptions &inside);
    /// Fits settings that go without scenes to those that stay inside.
    void KeepScenes(const CDeviceRecord &record, SaShow &settings) const;

private:
    CSaSession &session;
    std::map<int, SaShow> shows;  // by serial number
};
