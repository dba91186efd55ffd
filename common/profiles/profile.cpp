/*
 * Loads, saves and copies a fixture profile and keeps its derived values in step with the stored
 * ones. Channels refer to each other twice, by position for files and copies and by pointer for
 * use. ResolveLinks makes the pointers from the positions, and RelinkChannels renews the positions
 * from the pointers after channels have moved. Load fills a separate profile and brings it up to
 * date with UpdateDerived before it replaces this one.
 */
#include "common/profiles/profile.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <algorithm>

#include "common/files/vn_file.h"
#include "common/profiles/profile_policy.h"
#include "common/profiles/profile_xml.h"
#include "common/profiles/text_profile.h"

namespace {

/// Far above any text profile, and far below what would fill the memory.
constexpr qint64 kLongestTextProfile = 4 * 1024 * 1024;

/// The folders with the 3D pictures of each fixture type, whose first picture has the same name with a 1.
constexpr const char *kPictureFolders[] = {"LED", "TRAD", "SCAN", "MH", "LASER", "OTHER"};
// Each fixture type owns a block of this many symbol numbers, see Update3DSymbol.
constexpr int kPicturesPerType = 8;

// The result is an index into kPictureFolders, so it has to stay within the list. The fixture type
// in the profile is not changed.
int KnownFixtureType(int type) {
    return type >= FixtureType::Led && type <= FixtureType::Other ? type : FixtureType::Other;
}

bool HasSuffix(const QString &path, const char *suffix) {
    return QFileInfo(path).suffix().compare(QLatin1String(suffix), Qt::CaseInsensitive) == 0;
}

// "D:/Show/Profiles/Maker/Spot.op1" gives "Maker/Spot.op1". A path without the folder is returned
// whole.
QString PathInProfiles(const QString &path) {
    const QString folder = QStringLiteral("Profiles/");
    const QString file = QDir::fromNativeSeparators(path);
    const int position = file.lastIndexOf(folder);
    return position < 0 ? file : file.mid(position + folder.size());
}

// Anything beyond kLongestTextProfile is cut off without an error. On failure `text` is unchanged.
bool ReadTextFile(const QString &path, QString &text, QString *error) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        if (error) {
            *error = file.errorString();
        }
        return false;
    }
    text = QString::fromUtf8(file.read(kLongestTextProfile));
    return true;
}

}  // namespace

// The pointers of the copied channels have to lead to channels of this profile, not of `other`, so
// they are made anew from the positions. A member added to CProfile itself must be added here too,
// or copies lose it.
CProfile::CProfile(const CProfile &other)
    : ProfileProperties(other), currentMode(other.currentMode), modes(other.modes) {
    ResolveLinks();
}

// The copy is complete before it is moved in, so a copy that throws leaves this profile as it was.
CProfile &CProfile::operator=(const CProfile &other) {
    if (this != &other) {
        *this = CProfile(other);
    }
    return *this;
}

void CProfile::Reset() {
    *this = CProfile();
}

CProfileChannelList *CProfile::Mode() {
    return const_cast<CProfileChannelList *>(static_cast<const CProfile *>(this)->Mode());
}

// Null when currentMode lies outside the modes, as in a profile without any; callers have to test
// for it.
const CProfileChannelList *CProfile::Mode() const {
    const bool valid = currentMode >= 0 && currentMode < static_cast<int>(modes.size());
    return valid ? &modes[static_cast<size_t>(currentMode)] : nullptr;
}

int CProfile::GetChannelCount() const {
    const CProfileChannelList *mode = Mode();
    return mode ? mode->Count() : 0;
}

CProfileChannel *CProfile::GetChannel(int index) const {
    const CProfileChannelList *mode = Mode();
    return mode ? mode->At(index) : nullptr;
}

// A profile that lists no beams counts as having one.
int CProfile::GetBeamCount() const {
    return std::max(1, static_cast<int>(beams.size()));
}

// Every file is first tried as an element tree, whatever its suffix. On failure this profile stays
// as it was.
bool CProfile::Load(const QString &path, const ProfilePolicy &policy, QString *error) {
    CProfile loaded;
    bool isProfile = false;
    CVNFile file(QString::fromLatin1(policy.fileVersion));
    if (file.Load(path, error)) {
        isProfile = ReadProfile(file, loaded);
    } else {
        // A text profile. One that an older program saved as an element tree was read above.
        QString text;
        if (!HasSuffix(path, "txt") || !ReadTextFile(path, text, error)) {
            return false;
        }
        ReadTextProfile(text, loaded, policy);
        // The text reader reports no failure here, so a profile without channels in its current
        // mode is what marks a bad file.
        isProfile = loaded.GetChannelCount() > 0;
    }
    // Also clears the message that the first attempt left when the file then turned out to be a
    // text profile.
    if (error) {
        *error = isProfile ? QString() : QStringLiteral("Bad file format.");
    }
    if (!isProfile) {
        return false;
    }
    loaded.UpdateDerived();
    loaded.fixtPath = PathInProfiles(path);
    *this = std::move(loaded);
    return true;
}

// The new path is set before writing, so that WriteProfile sees it, and is put back if the file
// can't be saved.
bool CProfile::Save(const QString &path, const ProfilePolicy &policy, QString *error) {
    const QString target = FilePath(path);
    const QString oldPath = fixtPath;
    fixtPath = PathInProfiles(target);
    CVNFile file(QString::fromLatin1(policy.fileVersion));
    file.NewDocument();
    WriteProfile(file, *this, true);
    if (file.Save(target, true, error)) {
        return true;
    }
    fixtPath = oldPath;
    return false;
}

// "Spot.txt" loses its suffix before the extension is added. Any other ending counts as part of
// the name, so "Spot.v2" keeps it.
QString CProfile::FilePath(const QString &path) {
    if (HasSuffix(path, "op1")) {
        return path;
    }
    return (HasSuffix(path, "txt") ? path.chopped(4) : path) + GetProfileExtension();
}

QString CProfile::GetProfileName(const QString &path) {
    return QFileInfo(path).completeBaseName();
}

void CProfile::UpdateDerived() {
    CheckObject3D();
    ResolveLinks();
    UpdateBeamExtent();
    Update3DSymbol();
}

// The "::" inside is needed, because the plain name would find this method and not the function
// for one mode.
void CProfile::ResolveLinks() {
    for (CProfileChannelList &mode : modes) {
        ::ResolveLinks(mode);
    }
}

// With fewer than two beams the extent keeps its present value. The search starts at the first
// beam and not at 0, so beams at -3 and -1 give -1.
void CProfile::UpdateBeamExtent() {
    if (beams.size() < 2) {
        return;
    }
    beamExtentX = static_cast<float>(beams.front().x());
    beamExtentY = static_cast<float>(beams.front().y());
    for (const QPointF &beam : beams) {
        beamExtentX = std::max(beamExtentX, static_cast<float>(beam.x()));
        beamExtentY = std::max(beamExtentY, static_cast<float>(beam.y()));
    }
}

// A picture from the folder of the present fixture type is kept. Otherwise, as after a change of
// type, the first one of the new folder is taken, such as System/3D/SCAN/SCAN1.png.
void CProfile::CheckObject3D() {
    const QLatin1String type(kPictureFolders[KnownFixtureType(fixtType)]);
    const QString folder = QLatin1String("System/3D/") + type;
    if (!object3D.contains(folder)) {
        object3D = folder + QLatin1Char('/') + type + QLatin1String("1.png");
    }
}

void CProfile::Update3DSymbol() {
    if (pictureIndex < 0 || pictureIndex >= kPicturesPerType) {
        pictureIndex = 0;
    }
    // Type number 2 with picture 3 gives 3 + 8 * 2 = 19.
    symbolIndex = pictureIndex + kPicturesPerType * KnownFixtureType(fixtType);
    if (object3D.isEmpty()) {
        CheckObject3D();
    }
}

// Relies on the positions being right, so after channels were added, removed or moved,
// RelinkChannels has to be called instead.
void ResolveLinks(CProfileChannelList &mode) {
    for (const auto &channel : mode) {
        CProfileChannel *pair = channel->msb || channel->lsb ? mode.At(channel->pairIndex) : nullptr;
        // A pair needs another channel of the same type. Otherwise the channel loses its msb and
        // lsb marks below and becomes an ordinary one.
        const bool fits = pair && pair != channel.get() && pair->type == channel->type;
        channel->pair = fits ? pair : nullptr;
        channel->msb = channel->msb && fits;
        channel->lsb = channel->lsb && fits;
        channel->target = channel->HasParameters() ? mode.At(channel->targetIndex) : nullptr;
        for (const auto &preset : channel->presets) {
            // Uses the mark as corrected above, so only the presets of a coarse half that really
            // has a pair get a partner.
            preset->partner = channel->msb ? channel->pair : nullptr;
            preset->target = mode.At(preset->targetIndex);
        }
    }
}

// Here the pointers are what counts. If a channel is inserted at the front, a target at position 4
// is found at 5; one that has left the mode is not found and gives -1.
void RelinkChannels(CProfileChannelList &mode) {
    const QHash<const CProfileChannel *, int> positions = GetChannelPositions(mode);
    for (const auto &channel : mode) {
        channel->index = positions.value(channel.get());
        channel->pairIndex = positions.value(channel->pair, -1);
        channel->targetIndex = positions.value(channel->target, -1);
        for (const auto &preset : channel->presets) {
            preset->targetIndex = positions.value(preset->target, -1);
        }
    }
    // Has to come last, when all positions are new. It also takes the marks from a half whose
    // partner is gone.
    ResolveLinks(mode);
}
