#pragma once

#include <QtCore/QRect>
#include <QtCore/QString>
#include <QtCore/QVector>
#include <QtGui/QColor>

#include "common/base/button_grid.h"
#include "common/base/owned_list.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

/// Fixtures with the cells that are meant of each.
struct CellSelection {
    CFixture *fixture = nullptr;
    QVector<bool> cells;
};

/// A button that selects some fixtures and cells of its group.
class CSubGroup {
public:
    CSubGroup();

    bool Equals(const CSubGroup &other) const;    // the same fixtures and cells, in any order
    bool Contains(const CSubGroup &other) const;  // at least those

    GridButton place;
    QString name;
    QColor color;
    CTriggerSet triggers;
    std::vector<CellSelection> fixtures;
};

/// How the presets window shows one control of a profile; -1 where nothing was chosen.
struct PresetConfig {
    int channel = -1, channelIndexType = -1;
    int posX = -1, posY = -1;
    int displayType = -1, displaySize = -1, presetDisplayType = -1;
};

/// Fixtures and matrices that are shown and selected together. The first group of a show, "General", holds them all.
/// Groups own none of them: the show does.
class CGroup {
public:
    explicit CGroup(const QString &name);
    Q_DISABLE_COPY(CGroup)

    // --- Fixtures and matrices

    void AddFixture(CFixture &fixture);
    /// With `fromMatrix` it also leaves its matrix; one that gets empty joins `emptiedMatrices`.
    void RemoveFixture(CFixture &fixture, bool fromMatrix);
    void AddMatrix(CMatrix &matrix);
    void RemoveMatrix(CMatrix &matrix);
    void SortFixtures();  // by universe and address
    void Clear();

    CFixture *FindFixture(int id) const;
    CMatrix *FindMatrix(int id) const;
    bool UsesProfile(const CFixtureProfileData *profile) const;
    bool HasWhiteHeads() const;
    int NextFreeAddress(int universe) const;
    int UsedUniverseCount() const;

    // --- Selection

    void Select(CFixture &fixture);            // with its matrix
    bool AreSelectedFixturesInMatrix() const;  // true when none is selected
    bool IsMatrixSelection() const;
    /// Whether all these cells, and no others of the fixtures, are selected.
    bool IsSelection(const std::vector<CellSelection> &cells) const;

    /// The view of this group is left: keeps its place and the cells that are selected now. `groupIndex` is the place
    /// of the group in the show; the layouts come in the order of fixtures and matrices.
    void StoreView(int groupIndex, const QPoint &scroll, const QRect &crop,
                   const std::vector<GroupLayout> &fixtureLayouts, const std::vector<GroupLayout> &matrixLayouts);

    // --- Sub-groups. One that exists already isn't made again: null.

    CSubGroup *NewSubGroup(const QVector<CFixture *> &withAllCells);
    CSubGroup *NewSubGroupFromSelection();  // null only when nothing is selected
    bool HasEqualSubGroup(const CSubGroup &subGroup) const;
    bool RemoveSubGroup(int index);
    void PlaceSubGroup(int index, int columns, bool restart);

    // --- Presets window; "General" only

    PresetConfig *GetPresetConfig(const CFixtureProfileData *profile, int channel, int channelIndexType);
    void RemoveProfileConfigs(const CFixtureProfileData *profile);

    QString name;
    CTriggerSet triggers;

    // The view.
    float zoom = 1;
    QPoint scroll;
    bool drawGrid = false, magnetGrid = false, drawImageBack = false;
    bool commonPos = false;  // items lie as in "General"
    int linkedPage = -1;     // shown when the group becomes the current one; -1 for none
    QColor backColor;
    QString imageBack;  // file
    int imageMode = 0;
    QRect sceneRect;  // "General" only
    QRect cropRect;   // all others

    QVector<CFixture *> fixtures;
    QVector<CMatrix *> matrices;
    QVector<QVector<bool>> fixtureCells;   // of each fixture, the cells that the group means
    QVector<CFixture *> selectedFixtures;  // in the order of selection
    QVector<CMatrix *> selectedMatrices;
    QVector<CMatrix *> emptiedMatrices;  // for the show to delete
    OwnedList<CSubGroup> subGroups;

    struct ProfileConfigs {
        const CFixtureProfileData *profile = nullptr;
        OwnedList<PresetConfig> configs;
    };
    std::vector<ProfileConfigs> presetConfigs;

private:
    void LeaveMatrix(const CFixture &fixture);
};
