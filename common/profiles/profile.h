#pragma once

#include <QColor>
#include <QPointF>
#include <QString>
#include <vector>

#include "common/profiles/profile_channel.h"

struct ProfilePolicy;

namespace FixtureType {
enum : int { Led, Traditional, Scanner, MovingHead, Laser, Other };
}

/// Everything about a profile but its modes.
struct ProfileProperties {
    /// The file, relative to the folder "Profiles/" when it lies below one.
    QString fixtPath;
    /// The picture in the 3D view, relative to the program folder.
    QString object3D = QStringLiteral("System/3D/LED/LED1.png");
    /// 0 to 7, within the pictures of the fixture type.
    int pictureIndex = 0;
    /// Set by Update3DSymbol from pictureIndex and fixtType.
    int symbolIndex = 0;
    /// The cells across and down.
    int beamNumber = 1;
    int beamNumberY = 1;
    int beamOpening = CProfilePreset::kBeamOpening;
    int ampliPan = 540;
    int ampliTilt = 250;
    int timePan = 0;
    int timeTilt = 0;
    int dim = 0;
    int sizeX = 50;
    int sizeY = 50;
    int sizeZ = 50;
    int intensity = 5;
    bool panTiltRot = false;
    /// The profile describes a pixel matrix.
    bool matrixProfile = false;
    /// The largest x and y of the beams; see UpdateBeamExtent.
    float beamExtentX = 0;
    float beamExtentY = 0;
    int fixtType = FixtureType::Led;
    int shapeType = 0;
    QColor beamClr = QColor(0, 255, 0);
    /// Where each beam lies on the fixture's grid of cells.
    std::vector<QPointF> beams;
};

/// The profile of one kind of fixture: its modes with their channels and presets, and what views and effects need to
/// know about it. Copies are deep, and their links point into the copy. There is always at least one mode.
class CProfile : public ProfileProperties {
public:
    /// The mode in use; most functions look at this one only.
    int currentMode = 0;
    std::vector<CProfileChannelList> modes;

    CProfile() : modes(1) {}
    CProfile(const CProfile &other);
    CProfile &operator=(const CProfile &other);
    CProfile(CProfile &&other) = default;
    CProfile &operator=(CProfile &&other) = default;
    ~CProfile() = default;

    /// Makes it a new profile with one empty mode.
    void Reset();

    /// The mode in use, or null when currentMode names none.
    CProfileChannelList *Mode();
    const CProfileChannelList *Mode() const;
    int GetChannelCount() const;
    /// Null when the mode in use has no such channel.
    CProfileChannel *GetChannel(int index) const;
    /// The number of beam positions, at least 1.
    int GetBeamCount() const;

    /// Reads a profile file of either program or, by its suffix ".txt", an old text profile. When that fails, the
    /// profile stays as it was and the error, if asked for, says why.
    bool Load(const QString &path, const ProfilePolicy &policy, QString *error = nullptr);
    /// Writes all modes to FilePath(path). fixtPath follows when the file is written.
    bool Save(const QString &path, const ProfilePolicy &policy, QString *error = nullptr);
    /// Where Save puts a profile: the same path, ending in ".op1".
    static QString FilePath(const QString &path);
    /// The name that a user sees for a profile file.
    static QString GetProfileName(const QString &path);

    /// Brings everything that is derived up to date, after a profile was read or edited.
    void UpdateDerived();
    /// Points the links of all channels and presets to the channels that their indexes name. What names none is
    /// cleared, and a 16-bit half without its other half becomes a plain channel.
    void ResolveLinks();
    void UpdateBeamExtent();
    /// Chooses the first picture of the fixture type unless the present one belongs to it.
    void CheckObject3D();
    void Update3DSymbol();
};

/// The same as CProfile::ResolveLinks, for one mode.
void ResolveLinks(CProfileChannelList &mode);

/// Brings the indexes of a mode up to date after channels were added, moved or taken out: every link follows the
/// channel that it pointed to, and what pointed to a lost one is cleared. Call it before the next edit, and before a
/// channel that was taken out is deleted where others may be created in its place.
void RelinkChannels(CProfileChannelList &mode);
