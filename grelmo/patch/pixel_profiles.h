#pragma once

#include <QtCore/QStringList>
#include <memory>

#include "grelmo/project/forward.h"

// The profiles that a matrix can be patched with. Paths are relative to the program folder.

using PixelProfile = std::shared_ptr<const CProfile>;

inline const QString kPixelProfilesFolder = QStringLiteral("Profiles/Tavron");
/// Those that are built in, should their files be missing.
inline const QStringList kGenericProfiles{"RGB", "RGBW"};

QString GenericProfilePath(int which);
/// The files of the folder, by name.
QStringList ListPixelProfiles();
/// Also looks below "Profiles/". Never null: for a file that can't be used it is plain RGB. A generic profile whose
/// file is missing is written anew.
PixelProfile LoadPixelProfile(const QString &path);
/// One file that was only chosen once more.
bool IsSameProfile(const CProfile &a, const CProfile &b);
/// Of one fixture; at least 1.
int ChannelsOf(const CProfile &profile);
