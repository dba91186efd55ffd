#pragma once

#include "common/profiles/profile_tables.h"
#include "tarvik/document/editing/pan_tilt_edit.h"
#include "tarvik/windows/presets/preset_ctrl.h"

class CFaderRow;
class CPanTiltGridCtrl;
class CPanTiltOffsetWnd;
class CPanTiltPresetWnd;
class CPosPreset;
struct SelectionInfo;

/// Sets the position of the selected fixtures: in a field, from stored positions, or with a fader for each pan and
/// tilt channel of a head. The field shows the first of each.
class CPanTiltPresetCtrl : public CPresetCtrl {
    Q_OBJECT

public:
    CPanTiltPresetCtrl(const SelectionInfo &selection, const HeadChoice &heads, QWidget *parent);

    bool ShowLevels(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowLight(const CFixture &fixture, const CEditedLevels &edited) override;
    void ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) override;
    void ShowEffect(const QVector<EffectChannels> &driven) override;
    void Turn(const PresetTurn &turn) override;
    void SelectionChanged() override;

protected:
    void ShowParts() override;
    void hideEvent(QHideEvent *event) override;

private:
    enum Axis { Pan, Tilt };

    struct Column {
        CPanTiltPresetWnd *fader;
        Axis axis;
        int number;  // among those of its axis
    };

    static const std::vector<PanTiltChannel> &ChannelsOf(const PanTiltPair &pair, Axis axis);

    void CreateHeader();
    void CreateColumns();
    void CreateLayout();
    const PanTiltPair *HeadOf(const CFixture &fixture) const;

    void OnOffset();
    void OnFanChanged(Qt::Orientations axes);
    void OnPositionPicked();
    void OnFixturesPos(int slot);
    void OnFaderMoved(int column, bool fine);
    void OnModeChanged(int column, bool on);
    void ShowPrecision(bool on);
    void ShowColumns(const CFixture &fixture, const CEditedLevels &edited, bool withHeld);
    void ShowInGrid(const Column &column);
    void ApplyPosition();
    void ApplyColumn(const Column &column);

    const HeadChoice heads;
    Fan fan;
    bool isPrecise = false;

    QVector<Column> columns;  // as in the row of faders
    CFaderRow *faders;
    CPanTiltGridCtrl *grid;
    QWidget *field;  // the grid and the stored positions
    QVector<CPosPreset *> positionBars;
    QToolButton *precisionButton;
    CPanTiltOffsetWnd *offsetWindow = nullptr;  // made when it is first opened
};
