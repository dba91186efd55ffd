/*
 * Joins the grid, the position buttons and one fader for each pan and tilt channel into a single
 * control, and passes what the user does to the show. A pick or drag on the grid sets all faders
 * and applies the whole position; a fader applies its own channel and moves the grid if it is the
 * first of its axis. Each edit reaches either all heads or one, depending on `heads.setsAll`, and
 * carries the current fan. In the other direction, the Show methods bring levels, states and
 * effects of the fixtures into the same faders and grid.
 */
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_ctrl.h"

#include <QBoxLayout>
#include <QToolButton>

#include "common/base/texts.h"
#include "tarvik/document/position_preset.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/edited_levels.h"
#include "tarvik/windows/presets/fader_row.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_grid_ctrl.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_offset_wnd.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_wnd.h"
#include "tarvik/windows/presets/pan_tilt/pos_preset.h"

namespace {

constexpr int kMargin = 5;
constexpr QPoint kOffsetWindowPlace(80, -180);  // from the control's corner

// By Axis.
constexpr int kChannelTypes[] = {ChannelType::Pan, ChannelType::Tilt};
constexpr Qt::Orientation kOrientations[] = {Qt::Horizontal, Qt::Vertical};
constexpr const char *kAxisNames[] = {"X", "Y"};

// A free function because its result goes to the base constructor, before this object's own
// members exist. It needs a first profile with at least one head of the chosen kind, and a pan
// channel in that head.
CPresetCtrl::Setup GetSetup(const SelectionInfo &selection, const HeadChoice &choice) {
    CPresetCtrl::Setup setup;
    setup.profile = selection.profiles.first();
    setup.channelType = ChannelType::Pan;
    setup.index = choice.RecordIndex();
    setup.startsSmall = true;  // the dimmer stands beside it
    setup.channel = setup.profile->Pairs(choice.heads).front().pans.front().channel;
    setup.has16Bit = selection.anyFinePanTilt;
    setup.isMaster = choice.heads == Heads::Shared;
    setup.title = QString::fromLatin1(setup.isMaster ? "Master PT" : "Pan Tilt");
    setup.icon = GetFilePicture(CSkinManager::ChannelsFolder() + QStringLiteral("XY.png"));
    return setup;
}

// Divides both 16-bit values into a coarse and a fine part; ShowInGrid puts them together again.
PanTilt Split(const QPoint &values) {
    return CPositionPreset::Position{values.x(), values.y()}.Split();
}

}  // namespace

CPanTiltPresetCtrl::CPanTiltPresetCtrl(const SelectionInfo &selection, const HeadChoice &heads, QWidget *parent)
    : CPresetCtrl(GetSetup(selection, heads), QString::fromLatin1(heads.heads == Heads::Shared ? "Master" : "X/Y"),
                  parent),
      heads(heads),
      faders(new CFaderRow(this)),
      grid(new CPanTiltGridCtrl(this)),
      field(new QWidget(this)) {
    // The common bar must come first: OnFixturesPos takes the last bar as that of the fixtures. A
    // master has no second bar, and OnFixturesPos is then not connected.
    auto *common = new CPosPreset(CPosPreset::Common, this);
    common->setObjectName("common positions");
    positionBars.append(common);
    connect(common, &CPosPreset::picked, this, [this, common](int slot) {
        grid->SetValues(*common->Position(slot));
        OnPositionPicked();
    });
    if (!setup.isMaster) {
        positionBars.append(new CPosPreset(CPosPreset::OfFixtures, this));
        positionBars.last()->setObjectName("positions of the fixtures");
        connect(positionBars.last(), &CPosPreset::picked, this, &CPanTiltPresetCtrl::OnFixturesPos);
    }
    for (CPosPreset *bar : qAsConst(positionBars)) {
        // Both bars save what the grid shows, wherever that position came from.
        connect(bar, &CPosPreset::saveRequested, this, [this, bar](int slot) { bar->Save(slot, grid->Values()); });
    }

    CreateHeader();
    CreateColumns();
    CreateLayout();
    connect(grid, &CPanTiltGridCtrl::moved, this, &CPanTiltPresetCtrl::OnPositionPicked);
    // Shift turns the icon on for the time of a drag; letting go returns it to what the button has
    // set.
    connect(grid, &CPanTiltGridCtrl::shiftPressed, this, [this](bool pressed) { ShowPrecision(pressed || isPrecise); });
    connect(faders, &CFaderRow::moved, this, &CPanTiltPresetCtrl::OnFaderMoved);
    connect(faders, &CFaderRow::modeChanged, this, &CPanTiltPresetCtrl::OnModeChanged);
    UpdateDisplay();
}

// Returns a reference into the pair, which must outlive its use.
const std::vector<PanTiltChannel> &CPanTiltPresetCtrl::ChannelsOf(const PanTiltPair &pair, Axis axis) {
    return axis == Pan ? pair.pans : pair.tilts;
}

// --- Parts

void CPanTiltPresetCtrl::CreateHeader() {
    precisionButton = AddHeaderButton({}, Translate(Text::Precision));
    ShowPrecision(false);
    connect(precisionButton, &QToolButton::clicked, this, [this] {
        // The flag, the grid's speed and the icon change together, as the icon is the button's
        // sign of the state.
        isPrecise = !isPrecise;
        grid->SetPrecise(isPrecise);
        ShowPrecision(isPrecise);
    });
    connect(AddHeaderButton(CSkinManager::Picture(Icon16::Offset), Translate(Text::Offset)), &QToolButton::clicked,
            this, &CPanTiltPresetCtrl::OnOffset);
    AddFineButton();
}

void CPanTiltPresetCtrl::ShowPrecision(bool on) {
    precisionButton->setIcon(CSkinManager::Picture(on ? Icon16::PrecisionOn : Icon16::PrecisionOff));
}

// The first head of the first profile decides which columns exist; other fixtures are fitted to
// them later. A column's index in `columns` is also its fader's number in the row, so both are
// added in the same step. Two pans and one tilt give column 0 as pan 0, column 1 as pan 1 and
// column 2 as tilt 0.
void CPanTiltPresetCtrl::CreateColumns() {
    const PanTiltPair &firstHead = setup.profile->Pairs(heads.heads).front();
    for (const Axis axis : {Pan, Tilt}) {
        int number = 0;
        for (const PanTiltChannel &channel : ChannelsOf(firstHead, axis)) {
            // Only the first channel of an axis has triggers.
            const TriggerPlace place = number == 0 ? TriggerPlace{kChannelTypes[axis], heads.index, !setup.isMaster}
                                                   : TriggerPlace{ChannelType::Undefined, 0, false};
            auto *fader =
                new CPanTiltPresetWnd(channel, QString::fromLatin1(kAxisNames[axis]), setup.has16Bit, place, this);
            faders->AddFader(fader);
            columns.append({fader, axis, number++});
        }
    }
}

void CPanTiltPresetCtrl::CreateLayout() {
    auto *column = new QVBoxLayout(field);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(2);
    for (CPosPreset *bar : qAsConst(positionBars)) {
        column->addWidget(bar);
    }
    column->addStretch();
    column->addWidget(grid);
    column->addStretch();

    auto *row = new QHBoxLayout;
    row->setContentsMargins(kMargin, 2, kMargin, kMargin);
    row->setSpacing(kMargin);
    row->addWidget(field, 0, Qt::AlignHCenter);
    row->addWidget(faders);
    Body().addLayout(row, 1);
}

void CPanTiltPresetCtrl::ShowParts() {
    // Each of the two special displays hides one half; any other display shows both.
    field->setVisible(Display() != CursorDisplay);
    faders->setVisible(Display() != PresetDisplay);
    faders->SetFineShown(IsFineShown());
    grid->SetSmall(IsSmall());
    for (CPosPreset *bar : qAsConst(positionBars)) {
        // The small grid is about half as wide, so the bars offer half their slots.
        bar->SetCount(IsSmall() ? CPosPreset::kSlots / 2 : CPosPreset::kSlots);
    }
}

// --- What the user does

/// The grid has it.
void CPanTiltPresetCtrl::OnPositionPicked() {
    const PanTilt position = Split(grid->Values());
    // Further channels of an axis get the same position as the first.
    for (const Column &column : qAsConst(columns)) {
        column.fader->SetPosition(column.axis == Pan ? position.pan : position.tilt);
        column.fader->ShowFine(column.axis == Pan ? position.panFine : position.tiltFine);
    }
    faders->ShowEdited(CFaderRow::kAll);
    // Applies the grid's values, not the faders', so the whole 16-bit position is used.
    ApplyPosition();
    faders->SendFeedback();
}

// Each fixture can have its own position in a slot, so the show gets the slot's number and not the
// values. The grid and the faders show just the one position that the bar returns. ApplyPosition
// would not do here, as it sends the grid's single position. An empty slot changes nothing.
void CPanTiltPresetCtrl::OnFixturesPos(int slot) {
    const std::optional<QPoint> values = positionBars.last()->Position(slot);
    if (!values) {
        return;
    }
    grid->SetValues(*values);
    const PanTilt position = Split(*values);
    for (const Column &column : qAsConst(columns)) {
        column.fader->SetPosition(column.axis == Pan ? position.pan : position.tilt);
        column.fader->ShowFine(column.axis == Pan ? position.panFine : position.tiltFine);
    }
    faders->ShowEdited(CFaderRow::kAll);
    if (heads.setsAll) {
        GetShow()->positions.ApplyPosPreset(slot, heads.heads);
    } else {
        GetShow()->positions.ApplyHeadPosPreset(heads.index, slot, heads.heads);
    }
}

// Writes one channel and leaves the others of its axis as they are. The grid follows while the
// fader is positioning.
void CPanTiltPresetCtrl::OnFaderMoved(int number, bool fine) {
    const Column &column = columns[number];
    if (column.fader->IsPositioning()) {
        ShowInGrid(column);
    }
    faders->ShowEdited(number);
    ApplyColumn(column);
    // Sends back just the part that was moved, the fine value or the level.
    if (fine) {
        column.fader->SendFine();
    } else {
        column.fader->SendLevel(column.fader->Level());
    }
}

// Several columns can respond to the same turn. Each one shows it first, and its resulting level
// and fine value then go to the grid and the show, as for a fader moved by hand.
void CPanTiltPresetCtrl::Turn(const PresetTurn &turn) {
    for (const Column &column : qAsConst(columns)) {
        if (column.fader->Hears(turn)) {
            column.fader->ShowTurn(turn);
            column.fader->SetValue(column.fader->Level());
            ShowInGrid(column);
            ApplyColumn(column);
        }
    }
}

void CPanTiltPresetCtrl::OnModeChanged(int number, bool on) {
    // Switching everything on records the whole position with its fan. Returning here also ensures
    // that the recording branches below get a real column number, since kAll is no index into
    // `columns`.
    if (on && number == CFaderRow::kAll) {
        ApplyPosition();
        return;
    }
    CPanTiltEdit &edit = GetShow()->panTilt;
    // The show knows axes and the channels within them, not columns of the row: with two pans,
    // column 2 becomes channel 0 of tilt. For a release kAll is passed on for both.
    const int axis = number == CFaderRow::kAll ? CFaderRow::kAll : columns[number].axis;
    const int subChannel = number == CFaderRow::kAll ? CFaderRow::kAll : columns[number].number;
    if (!on && heads.setsAll) {
        edit.ReleasePanTiltChannel(axis, subChannel, heads.heads);
    } else if (!on) {
        edit.ReleaseHeadPanTiltChannel(heads.index, axis, subChannel, heads.heads);
    } else if (const CPresetFader &fader = *columns[number].fader; heads.setsAll) {
        // Records the fader as it stands, without the fan that ApplyColumn would add.
        edit.RecordPanTiltChannel(axis, subChannel, fader.Level(), fader.Fine(), heads.heads);
    } else {
        edit.RecordHeadPanTiltChannel(heads.index, axis, subChannel, fader.Level(), fader.Fine(), heads.heads);
    }
}

void CPanTiltPresetCtrl::ShowInGrid(const Column &column) {
    // The grid stands for the first channel of each axis, so further channels must not move it.
    if (column.number != 0) {
        return;
    }
    // Starts from the grid's present values to keep the other axis. Position 128 with fine 232
    // gives 128 * 256 + 232 = 33000. SetValues is silent, so this does not lead back to
    // OnPositionPicked.
    QPoint values = grid->Values();
    (column.axis == Pan ? values.rx() : values.ry()) = column.fader->Position() * 256 + column.fader->Fine();
    grid->SetValues(values);
}

void CPanTiltPresetCtrl::ApplyPosition() {
    // With `setsAll` the show picks the heads; otherwise the index names the one that is edited.
    if (heads.setsAll) {
        GetShow()->panTilt.SetPanTilt(Split(grid->Values()), fan, heads.heads);
    } else {
        GetShow()->panTilt.SetHeadPanTilt(heads.index, Split(grid->Values()), fan, heads.heads);
    }
}

void CPanTiltPresetCtrl::ApplyColumn(const Column &column) {
    CPanTiltEdit &edit = GetShow()->panTilt;
    const CPresetFader &fader = *column.fader;
    // One channel needs the step of its own axis; the reference is common to both.
    const int step = column.axis == Pan ? fan.pan : fan.tilt;
    if (heads.setsAll) {
        edit.SetPanTiltChannel(column.axis, column.number, fader.Level(), fader.Fine(), step, fan.reference,
                               heads.heads);
    } else {
        edit.SetHeadPanTiltChannel(heads.index, column.axis, column.number, fader.Level(), fader.Fine(), step,
                                   fan.reference, heads.heads);
    }
}

// --- The fan

void CPanTiltPresetCtrl::OnOffset() {
    // Created at the first use and then kept, so opening it again costs nothing and the connection
    // is made once.
    if (!offsetWindow) {
        offsetWindow = new CPanTiltOffsetWnd(mapToGlobal(kOffsetWindowPlace), this);
        connect(offsetWindow, &CPanTiltOffsetWnd::fanChanged, this, &CPanTiltPresetCtrl::OnFanChanged);
    }
    // Comes before the window is shown, so it opens with the current fan and a reference range
    // that fits the selection.
    offsetWindow->SetFan(fan);
    offsetWindow->setVisible(!offsetWindow->isVisible());
}

void CPanTiltPresetCtrl::OnFanChanged(Qt::Orientations axes) {
    fan = offsetWindow->GetFan();
    // The reference slider and the presets report both axes, and the grid's position is applied as
    // a whole.
    if (axes.testFlag(Qt::Horizontal) && axes.testFlag(Qt::Vertical)) {
        ApplyPosition();
        faders->SendFeedback();
        return;
    }
    for (const Column &column : qAsConst(columns)) {
        // A single axis reaches here from dX or dY: dX reports Horizontal, which matches pan. Just
        // the first channel of the axis is applied, and none that an effect has locked.
        if (column.number == 0 && axes.testFlag(kOrientations[column.axis]) && !column.fader->IsLocked()) {
            ApplyColumn(column);
            column.fader->SendLevel(column.fader->Level());
        }
    }
}

void CPanTiltPresetCtrl::hideEvent(QHideEvent *) {
    // The offset window is a window of its own and would stay on the screen without its owner.
    // Hiding it also stores its place.
    if (offsetWindow) {
        offsetWindow->hide();
    }
}

void CPanTiltPresetCtrl::SelectionChanged() {
    // The reference is an index into the old selection and the steps were meant for it, so nothing
    // of the fan is kept. SetFan also renews the range of an open window, without applying
    // anything.
    fan = {};
    if (offsetWindow) {
        offsetWindow->SetFan(fan);
    }
}

// --- What comes from the show

const PanTiltPair *CPanTiltPresetCtrl::HeadOf(const CFixture &fixture) const {
    const std::vector<PanTiltPair> &all = fixture.profile->Pairs(heads.heads);
    // With `setsAll` each fixture is represented by its first used head. A negative index becomes
    // a very large size_t, so it fails the check below just like an index past the end, and the
    // result is null.
    const size_t index = size_t(heads.setsAll ? fixture.FirstUsedPanTiltHead(heads.heads) : heads.index);
    return index < all.size() ? &all[index] : nullptr;
}

void CPanTiltPresetCtrl::ShowColumns(const CFixture &fixture, const CEditedLevels &edited, bool withHeld) {
    const PanTiltPair *head = HeadOf(fixture);
    for (const Column &column : qAsConst(columns)) {
        const std::vector<PanTiltChannel> *channels = head ? &ChannelsOf(*head, column.axis) : nullptr;
        // This fixture may have fewer heads or channels than the one the columns were built from;
        // a column without a counterpart keeps what it shows.
        if (!channels || size_t(column.number) >= channels->size()) {
            continue;
        }
        const PanTiltChannel &slot = (*channels)[size_t(column.number)];
        // Without `withHeld`, a channel that the user holds keeps its fader, so light from
        // elsewhere does not overwrite an edit.
        if (withHeld || !edited.Holds(fixture, *slot.channel)) {
            column.fader->SetValue(edited.Level(fixture, slot.channel));
            // The fine channel counts only where the profile pairs 16-bit channels; otherwise null
            // is passed in its place.
            column.fader->ShowFine(edited.Level(fixture, fixture.profile->tables.pairs16Bit ? slot.fine : nullptr));
            // Comes last because it reads both the position and the fine value from the fader.
            ShowInGrid(column);
        }
    }
}

void CPanTiltPresetCtrl::ShowLight(const CFixture &fixture, const CEditedLevels &edited) {
    ShowColumns(fixture, edited, false);
}

bool CPanTiltPresetCtrl::ShowLevels(const CFixture &fixture, const CEditedLevels &edited) {
    // False tells the caller that this fixture has no such head and that nothing was changed.
    if (!HeadOf(fixture)) {
        return false;
    }
    ShowColumns(fixture, edited, true);
    // The faders now show new levels, and old steps would spread the next edit again. The
    // reference stays, unlike in SelectionChanged.
    fan.pan = fan.tilt = 0;
    if (offsetWindow) {
        offsetWindow->SetFan(fan);
    }
    faders->SendFeedback();
    return true;
}

void CPanTiltPresetCtrl::ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) {
    QVector<PresetState> states;
    for (const Column &column : qAsConst(columns)) {
        CCommonState common;
        for (const CFixture *fixture : fixtures) {
            const PanTiltPair *head = HeadOf(*fixture);
            // Fixtures without this channel have no say in the column's state.
            if (head && size_t(column.number) < ChannelsOf(*head, column.axis).size()) {
                common.Add(edited.State(*fixture, *ChannelsOf(*head, column.axis)[size_t(column.number)].channel));
            }
        }
        // Adds exactly one state for each column, locked or not, because the row matches states to
        // faders by their order.
        states.append(column.fader->IsLocked() ? PresetState::Effect : common.Get());
    }
    faders->ShowStates(states);
}

// An effect on positions drives both axes, an effect on a channel type just its own. If pan alone
// is driven, the pan faders lock and the grid holds its horizontal axis at 0, while tilt can still
// be dragged. Columns of the same axis reach the same answer, so setting the flag repeatedly does
// no harm.
void CPanTiltPresetCtrl::ShowEffect(const QVector<EffectChannels> &driven) {
    Qt::Orientations held;
    for (const Column &column : qAsConst(columns)) {
        const bool isDriven = driven.contains({EffectChannels::Positions}) ||
                              driven.contains({EffectChannels::OfType, kChannelTypes[column.axis]});
        column.fader->SetLocked(isDriven);
        held.setFlag(kOrientations[column.axis], isDriven);
    }
    grid->SetHeld(held);
}
