/*
 * Finds, loads and compares the profiles for pixels. Loading falls back on a generic RGB or RGBW
 * profile made in memory, so callers get a usable profile even without files.
 */
#include "grelmo/patch/pixel_profiles.h"

#include <QtCore/QDir>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "grelmo/effects/matrix.h"
#include "grelmo/project/output/universe_store.h"

namespace {

// Indexes into kGenericProfiles, so the order must be the same.
enum Generic { kRgb, kRgbw };

PixelProfile MakeGeneric(Generic which) {
    const std::shared_ptr<CProfile> profile = CreateRgbProfile();
    if (which == kRgbw) {
        auto white = std::make_unique<CProfileChannel>();
        white->type = ChannelType::White;
        white->name = "W";
        // Read before appending, so white comes behind the existing channels.
        white->index = profile->GetChannelCount();
        profile->Mode()->Append(std::move(white));
        profile->UpdateDerived();
    }
    profile->fixtPath = GenericProfilePath(which);
    // Writes a missing file but leaves an existing one alone, even if it couldn't be loaded.
    if (!QFileInfo::exists(GenericProfilePath(which)) && QDir().mkpath(kPixelProfilesFolder)) {
        profile->Save(GenericProfilePath(which), kMapperProfiles);
    }
    return profile;
}

}  // namespace

QString GenericProfilePath(int which) {
    return CProfile::FilePath(kPixelProfilesFolder + '/' + kGenericProfiles[which]);
}

QStringList ListPixelProfiles() {
    QStringList paths;
    for (const QString &file :
         QDir(kPixelProfilesFolder)
             .entryList({"*.op1", "*.txt"}, QDir::Files | QDir::CaseSensitive, QDir::Name | QDir::IgnoreCase)) {
        paths << kPixelProfilesFolder + '/' + file;
    }
    return paths;
}

PixelProfile LoadPixelProfile(const QString &path) {
    auto profile = std::make_shared<CProfile>();
    // The path as given goes first, then the one below "Profiles/". A profile without channels, or
    // with more than a universe, counts as unusable.
    if (profile->Load(QFileInfo::exists(path) ? path : "Profiles/" + path, kMapperProfiles) &&
        profile->GetChannelCount() > 0 && profile->GetChannelCount() <= kUniverseChannels) {
        return profile;
    }
    return MakeGeneric(path == GenericProfilePath(kRgbw) ? kRgbw : kRgb);
}

bool IsSameProfile(const CProfile &a, const CProfile &b) {
    return a.fixtPath == b.fixtPath && ChannelsOf(a) == ChannelsOf(b) && a.GetBeamCount() == b.GetBeamCount();
}

int ChannelsOf(const CProfile &profile) {
    // The lower bound lets callers divide by it.
    return std::clamp(profile.GetChannelCount(), 1, kUniverseChannels);
}
