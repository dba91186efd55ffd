#pragma once

#include <QtCore/QPoint>
#include <QtCore/QString>
#include <array>
#include <vector>

#include "common/base/universe.h"

#include "common/base/color_math.h"  // Rgbw

// The classes of the show and the small values that model, document and effects pass to each other.

class CAppSettings;
class CCustomChannel;
class CDesk;
class CFixture;
class CFixtureLevelWriter;
class CFixtureProfileData;
class CGroup;
class COptionsStore;
class CPage;
class CPageScene;
class CProfileChannel;
class CProfilePreset;
class CScene;
class CStepRenderer;
class CSubGroup;
class CTimeLineSet;
class CTriggerButtonData;
class CTriggerSet;
class CTriggersFile;
class CVNFile;
class ChannelMarks;

class CEffectsFile;
class CFadingButton;
class CPositionPreset;
class CShow;
class CTarvikFile;

class CColorEffect;
class CCurveEffect;
class CEffect;
class CEffectRuntime;
class CEffectScene;
class CMatrix;
class CMatrixVideoEffect;
class CPanTiltEffect;
class CPresetEffect;

constexpr int kMaxUniverses = 128;

/// One byte for each channel of a universe.
using Levels = std::array<quint8, kUniverseChannels>;

/// The levels of all universes of the show, in one piece of memory.
using Layer = std::vector<Levels>;

/// Which colour or pan/tilt heads of a fixture are meant: those of its single cells, or the master heads that drive
/// several.
enum class Heads { Cell, Shared };

/// Where a value set by hand goes.
enum class EditLayer { Live, Scene, Mask };

/// A colour as it is sent to one head: three components in the colour model of the profile, white, and their fine
/// bytes.
struct HeadColor {
    quint8 c1 = 0, c1Fine = 0, c2 = 0, c2Fine = 0, c3 = 0, c3Fine = 0, white = 0, whiteFine = 0;
};

/// A position as it is sent to one head. The coarse bytes are scaled into the channel's range, the fine ones are not.
struct PanTilt {
    quint8 pan = 0, tilt = 0, panFine = 0, tiltFine = 0;
};

/// How a fixture or matrix lies in the view of one group.
struct GroupLayout {
    QPoint position;
    float scale = 1;
    int drawMode = 0;  // 0 cells with their selection, 1 picture, 2 and 3 beams
};

/// Fixed levels that scenes can lay over everything else.
struct Mask {
    struct Channel {
        int universe = 0, address = 0;
        quint8 level = 0;
    };
    QString name;
    std::vector<Channel> channels;
};

/// A block of channels that moved when the patch changed.
struct ChannelMove {
    int fromUniverse = 0, fromAddress = 0, toUniverse = 0, toAddress = 0, count = 0;
};
