#pragma once

#include <QtCore/QVector>
#include <QtGui/QColor>
#include <vector>

#include "tarvik/model/forward.h"
#include "tarvik/model/group_item.h"

/// What a fixture is patched with.
struct FixtureSetup {
    int universe = 0, address = 0;  // from 0
    int id = -1;
    int matrixId = -1;  // -1 for none
    QString name;
    CFixtureProfileData *profile = nullptr;  // owned by the show
    bool invertPan = false, invertTilt = false;
    int angle = 0;
};

/// One fixture of the patch, or the record of a single DMX channel without a fixture. It knows its place, its profile
/// and which of its cells are selected, and turns values into levels of its channels. A record has id -1 and no
/// profile; the colour, position and channel functions are for fixtures with a profile.
class CFixture : public CGroupItem {
public:
    CFixture(int universe, int address);
    explicit CFixture(const FixtureSetup &setup);

    int Universe() const { return universe; }
    int Address() const { return address; }
    /// The steps follow by themselves. Whoever moves fixtures calls CScene::Repatch for the scenes.
    void MoveTo(int universe, int address);
    /// Counts the changes of places and profiles, for those who remember them.
    static int PatchRevision();
    static void PatchChanged();

    int ChannelCount() const;  // of the current mode; 1 for a record
    bool IsChannelRecord() const { return id < 0; }
    bool Covers(int ofUniverse, int channel) const {
        return ofUniverse == universe && channel >= address && channel < address + ChannelCount();
    }

    // --- Name and picture

    QString GetBaseName() const;  // up to the last "."
    void SetNameFromBase(const QString &base);
    /// Finds out whether the picture file can be read; without it, the profile's symbol is drawn.
    void CheckPicture();

    // --- How it is drawn in the group views

    void SetGroupDrawMode(int group, int mode);
    int DefaultDrawMode() const;  // what a new fixture starts with

    // --- Cell selection

    /// The channel belongs to no cell, or to a selected one.
    bool UsesChannel(const CProfileChannel &channel) const;
    /// The same for a channel of that cell; false for a channel of others.
    bool UsesChannelOnBeam(const CProfileChannel &channel, int beam) const;
    void SelectAllCells(bool selected);
    /// The first head that the selection drives; 0 when there is none.
    int FirstUsedColorHead(Heads heads) const;
    int FirstUsedPanTiltHead(Heads heads) const;

    // --- Levels set by hand, into the live layer or that of the edited scene

    void SetChannelValue(const CProfileChannel &channel, quint8 value, EditLayer layer) const;
    void SetHeadColor(int head, const HeadColor &color, Heads heads, EditLayer layer) const;  // selected or not
    void SetColor(const HeadColor &color, Heads heads, EditLayer layer) const;
    void SetHeadPanTilt(int head, const PanTilt &position, Heads heads, EditLayer layer) const;
    void SetPanTilt(const PanTilt &position, Heads heads, EditLayer layer) const;

    // --- Levels in a step. A scene records which channels its effect drives; null for none.

    void WriteChannelLevel(CEffectScene *scene, CFixtureLevelWriter &writer, const CProfileChannel &channel,
                           quint8 level) const;
    void WriteChannelLevelAt(CFixtureLevelWriter &writer, int channelIndex, quint8 level) const;
    /// `convert`: the colour is red, green and blue, and the profile may mix another way.
    void WriteColor(CFixtureLevelWriter &writer, const HeadColor &color, bool convert, Heads heads) const;
    void WriteHeadPanTilt(CEffectScene *scene, CFixtureLevelWriter &writer, int head, const PanTilt &position,
                          Heads heads) const;
    void WritePanTilt(CFixtureLevelWriter &writer, const PanTilt &position, Heads heads) const;
    /// One cell of an effect's picture. `target` is CColorEffect::channel. Returns whether a channel took it.
    bool WriteColorLevels(int target, CEffectScene *scene, CFixtureLevelWriter &writer, int cell,
                          const HeadColor &color, bool convert) const;

    /// Makes the default levels as many as the mode has channels; when they are not, they start anew.
    void FitDefaultPresets();

private:
    void SetLevel(const CProfileChannel &channel, quint8 level, EditLayer layer) const;

    int universe = 0, address = 0;

public:
    CFixtureProfileData *profile = nullptr;  // shared by all fixtures of the profile, owned by the show
    int id = -1;
    int matrixId = -1;
    int angle = 0;
    bool invertPan = false, invertTilt = false;
    bool updated = false;  // changed by the patch window since the last patch export
    bool displayName = false;
    bool defaultPicture = true;  // draws the profile's symbol
    QString name;
    QString picture;  // file
    QColor nameColor = Qt::black;

    QVector<bool> selectedCells;  // one for each beam of the profile
    // What the views remember of the colours that the heads had last.
    QVector<QColor> sharedHeadColors, headColors;
    QVector<bool> headColorFlags;

    QVector<quint8> defaultPresetValues;  // one for each channel; applies where the state is set
    QVector<bool> defaultPresetStates;
};
