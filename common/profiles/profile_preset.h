#pragma once

#include <QColor>
#include <QString>
#include <array>

#include "common/profiles/preset_types.h"

class CProfileChannel;
struct ProfilePolicy;

/// A named part of a channel's DMX range: a gobo, a colour, an open shutter. Which of the fields after isDefault mean
/// something depends on the type.
class CProfilePreset {
public:
    /// The beam opening, in degrees, that new presets assume where no profile gives one.
    static constexpr int kBeamOpening = 16;

    int type = PresetType::Undefined;
    QString name;
    /// A file relative to the program folder.
    QString picture;
    /// The position in the channel's list.
    int index = 0;
    quint8 dmxStart = 0;
    quint8 dmxEnd = 0;
    /// The level that is sent when the preset is chosen.
    quint8 dmxDefault = 0;
    bool isDefault = false;

    std::array<QColor, 4> colors{Qt::white, Qt::white, Qt::white, Qt::white};
    /// The number of colours, a direction or the kind of a prism or laser, by type.
    int effectType = 0;
    int effectRotation = 0;
    /// The index of the channel that the parameters act on, -1 for none.
    int targetIndex = -1;
    int paramMin = 0;
    int paramMax = 0;
    /// How a gobo or prism moves.
    enum Function : int { Still, Rotary, Indexed, Shaking };
    int function = Still;

    // Set from the indexes by the profile, and never owned: the fine half of the preset's channel, and the target.
    CProfileChannel *partner = nullptr;
    CProfileChannel *target = nullptr;

    /// True when both presets do the same, whatever DMX range they have.
    bool Equals(const CProfilePreset &other) const;
    /// Sets the parameters that a new preset of this type has.
    void SetDefaultParams(int beamOpening, const ProfilePolicy &policy);
    /// Chooses the level that is sent, from the DMX range and the type.
    void SetDefaultValue();
};
