#pragma once

#include "tarvik/model/forward.h"
#include "tarvik/windows/levels_window.h"
#include "tarvik/windows/presets/preset_slot.h"

class CEditedLevels;
class CProfileChannel;
class CToolBarDragDrop;
class QHBoxLayout;
class QMenu;
class QToolButton;
class QVBoxLayout;
struct PresetConfig;
struct PresetTurn;

/// The colour or pan/tilt heads that a control sets.
struct HeadChoice {
    Heads heads = Heads::Cell;
    int index = 0;
    bool setsAll = true;  ///< one control serves all heads; its index is 0

    /// Of the show's record: master heads are arranged apart from the others.
    int RecordIndex() const { return heads == Heads::Shared ? index + 1000 : index; }
};

/// What the controls of colours, positions and single channels share: the header by which the user moves, hides and
/// dresses them, and the show's record of his choices. They point into profiles and must not outlive them.
class CPresetCtrl : public CPresetSlot {
    Q_OBJECT

public:
    // The numbers are stored.
    enum DisplayMode { CursorDisplay, PresetDisplay, DefaultDisplay };
    enum SizeMode { Big, Small };

    struct Setup {
        const CFixtureProfileData *profile = nullptr;  ///< without one nothing is remembered
        int channelType = 0, index = 0;                ///< of the record
        const CProfileChannel *channel = nullptr;      ///< stands for those that can be merged
        bool has16Bit = false;
        bool isMaster = false;
        bool startsSmall = false;  ///< until the user chooses
        QString title;             ///< while it is minimised
        QPixmap icon;
    };

    const QString &Title() const { return setup.title; }
    const QPixmap &Icon() const { return setup.icon; }
    PresetConfig *Config() const;  ///< null without a profile
    bool IsSmall() const { return sizeMode == Small; }
    void SetSizeMode(SizeMode mode);
    void SetDisplayMode(DisplayMode mode);
    /// For a control that stands in no column.
    void FixInPlace();

    /// The levels of the first selected fixture. False when it has none here, or while the control serves an editor.
    virtual bool ShowLevels(const CFixture &fixture, const CEditedLevels &edited) = 0;
    /// The light of the first selected fixture, wherever no level is held: a small change starts from there. Nothing
    /// else follows from it, since it may change with every tick.
    virtual void ShowLight(const CFixture &fixture, const CEditedLevels &edited) = 0;
    /// The states of the selected fixtures, and the marks of triggers.
    virtual void ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) = 0;
    /// All that the edited effect drives. ShowStates follows.
    virtual void ShowEffect(const QVector<EffectChannels> &driven) = 0;
    /// Nothing happens unless the trigger is one of this control's.
    virtual void Turn(const PresetTurn &turn) = 0;
    virtual void SelectionChanged() {}

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

signals:
    void startDrag();
    void minimize();
    void sizeModeChanged();  ///< by the user
    void mergeChannels(int channelType, bool merge);

protected:
    CPresetCtrl(const Setup &setup, const QString &handleText, QWidget *parent);

    // For constructors, which end with UpdateDisplay. What they add to the header stands before the handle.
    void AddToHeader(QWidget *widget);
    QToolButton *AddHeaderButton(const QPixmap &icon, const QString &toolTip);
    void AddFineButton();  ///< if there are 16-bit channels
    QAction *AddMenuSwitch(const QString &text);
    CToolBarDragDrop &Handle() const { return *handle; }
    QVBoxLayout &Body() const { return *body; }

    void UpdateDisplay();
    /// Shows and hides the parts by the display mode, the size and IsFineShown.
    virtual void ShowParts() = 0;
    /// Beyond what its parts need.
    virtual int WantedWidth() const { return 0; }

    DisplayMode Display() const { return displayMode; }
    bool IsFineShown() const { return isFineShown; }

    void paintEvent(QPaintEvent *event) override;

    const Setup setup;

private:
    void CreateMenu();
    void UpdateMenu();
    void OnShow16Bit();
    QSize Needed(int height) const;

    DisplayMode displayMode = DefaultDisplay;
    SizeMode sizeMode = Big;
    bool isFineShown = false;

    QHBoxLayout *header;
    QVBoxLayout *body;
    CToolBarDragDrop *handle;
    QToolButton *menuButton;
    QToolButton *fineButton = nullptr;
    QMenu *menu;
    QAction *fineAction = nullptr, *sizeAction = nullptr, *mergeAction = nullptr;
    std::array<QAction *, 3> displayActions{};  // by DisplayMode
};
