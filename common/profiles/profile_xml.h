#pragma once

#include <QString>

class CProfile;
class CVNFile;

/// Reads the first profile below the current element into a new profile. False, with the profile unchanged, when there
/// is none. Unknown content is skipped, and the links are not resolved: CProfile::UpdateDerived does that. The current
/// element is the same afterwards.
bool ReadProfile(CVNFile &file, CProfile &profile);

/// Adds a profile below the current element, with all its modes or, as shows embed it, with the one in use. The current
/// element is the same afterwards.
void WriteProfile(CVNFile &file, const CProfile &profile, bool allModes);

/// What a list of profiles can show of a file without reading its channels.
struct ProfileHeader {
    int fixtType = 0;
    int shapeType = 0;
    bool matrixProfile = false;
    /// As the file counts them, empty ones included.
    int modeCount = 0;
};

/// Reads only the header of a profile file or an old text profile, which is many times faster than loading it.
bool ReadProfileHeader(const QString &path, ProfileHeader &header, QString *error = nullptr);
