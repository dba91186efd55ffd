/*
 * Edits a curve effect channel by channel and plays it on the fixtures meanwhile. A change in a
 * control goes through ChangeSelected() to the entries of all selected channels, then Changed()
 * marks the effect, redraws the curve and asks for a new computation. Its result arrives in
 * Computed() and is handed to the preview, which Tick() writes out. ShowSelected() goes the other
 * way and fills the controls from the first selected channel. SetTarget() ties all this to other
 * fixtures and has to keep its order of steps.
 */
#include "tarvik/windows/effects/editors/channels/curve_effect_wnd.h"

#include "common/widgets/editors/curve_view.h"
#include "common/widgets/entries/choice_list.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/values/direction_ctrl.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kShortestMs = 40;
constexpr int kLeastPhasingOfDirection = 20;  // with less, nobody would see which way it runs
constexpr int kTilesInRow = 4;
constexpr QSize kLeastTable(120, 100);
constexpr QRgb kViewEdge = 0xFF646464, kViewMiddle = 0xFF323232;

/// In the order of CurveShape.
QStringList ShapeNames() {
    // The index in this list is stored as the entry's shape, so the order can't change on its own.
    return {Translate(Text::SineWave),           Translate(Text::Square),
            Translate(Text::Triangle),           Translate(Text::Pulse),
            "Double " + Translate(Text::Square), Translate(Text::Saw) + " +",
            Translate(Text::Saw) + " -"};
}

}  // namespace

CCurveEffectWnd::CCurveEffectWnd(std::unique_ptr<CEffect> edited)
    : CEffectWnd(std::move(edited)),
      effect(static_cast<CCurveEffect &>(Effect())),
      channels(effect),
      preview(effect),
      table(new CCurveChannelTable(&channels, this)),
      view(new CDrawCurveCtrl(QColor(kViewEdge), QColor(kViewMiddle), this)),
      length(new CSMsTimeEdit(this)),
      direction(new CFullDirectionCtrl(0, this)) {
    table->setMinimumSize(kLeastTable);
    table->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    QWidget *curves =
        NewEffectPane(NewEffectRow({NewEffectBox(Text::Channels, NewEffectRow({table}, 0)), NewCurveBox()}, 0));
    SetPanes(NewEffectPane(NewEffectRow({NewParametersBox(), Cursor()}, 0)), curves);
    connect(table, &CCurveChannelTable::editedChanged, this, &CCurveEffectWnd::ShowSelected);
    connect(table, &CCurveChannelTable::channelsSwitched, this, &CCurveEffectWnd::SwitchChannels);
    connect(direction, &CDirectionPad::valuePicked, this, &CCurveEffectWnd::SetDirection);
    // The player gets its cycle here, and again wherever the length or the precision changes.
    preview.player.SetCycle(effect.length, effect.GetPointCount());
}

QWidget *CCurveEffectWnd::NewCurveBox() {
    shape = NewChoiceList(ShapeNames, 0);
    // A new shape also takes the ratio that the tile shows, so all selected channels end up with
    // the same one.
    Form::OnChosen(shape, this, [this](int index) {
        ChangeSelected([this, index](CurveEntry &entry) {
            entry.shape = index;
            entry.ratio = float(ratio->Value());
        });
    });
    length->SetTime(effect.length);
    connect(length, &CDurationEdit::timeChanged, this, &CCurveEffectWnd::LimitLength);
    return NewEffectBox(Text::Curve, NewEffectColumn({shape, length, view, nullptr}));
}

CEffectSlider *CCurveEffectWnd::NewField(const Form::CCaption &label, Icon32 icon, int most, int CurveEntry::*value) {
    // The pointer to member lets one function serve several numbers of an entry. The pair is kept
    // in fields, from which ShowSelected() refills the tile.
    CEffectSlider *tile = NewSlider(label, icon, {0, most}, 0, [this, value](int number) {
        ChangeSelected([value, number](CurveEntry &entry) { entry.*value = number; });
    });
    fields.push_back({tile, value});
    return tile;
}

QWidget *CCurveEffectWnd::NewParametersBox() {
    ratio = NewSlider(Text::Ratio, Icon32::Ratio, {1, 100}, 1, [this](int number) {
        ChangeSelected([number](CurveEntry &entry) { entry.ratio = float(number); });
    });
    lag = NewField(Text::Lag, Icon32::Lag, 255, &CurveEntry::spread);
    // Anything outside 1 to 3 is shown as 4; the effect itself is left as it is.
    const int precision = effect.precision >= 1 && effect.precision <= 3 ? effect.precision : 4;
    // The order here is the order in the grid, which PlaceTiles() fills row by row.
    tiles = {NewField(Text::Amplitude, Icon32::Amplitude, 510, &CurveEntry::amplitude),
             NewField(Text::Phase, Icon32::Phase, 100, &CurveEntry::phase),
             ratio,
             NewField(Text::Offset, Icon32::Offset, 255, &CurveEntry::offset),
             NewField(Text::Phasing, Icon32::Phasing, 100, &CurveEntry::phi),
             lag,
             NewSlider(Text::Precision, Icon32::Precision, {1, 4}, precision,
                       [this](int number) {
                           effect.precision = number;
                           preview.player.SetCycle(effect.length, effect.GetPointCount());
                           Changed();
                       }),
             NewSlider(Text::Intensity, Icon32::Intensity, {1, 100}, effect.intensity, [this](int percent) {
                 effect.intensity = percent;
                 Changed();
             })};
    tileGrid = new QGridLayout;
    tileGrid->setAlignment(Qt::AlignCenter);
    PlaceTiles();
    QBoxLayout *row = NewEffectRow({});
    row->addLayout(tileGrid);
    return NewEffectBox(Text::Parameters, row);
}

void CCurveEffectWnd::PlaceTiles() {
    const int columns = IsNarrow() ? kTilesInNarrowRow : kTilesInRow;
    for (int i = 0; i < tiles.size(); ++i) {
        // Taken out first, as this can run again for another width and a widget must not be in the
        // grid twice. With four columns tile 5 goes to row 1, column 1.
        tileGrid->removeWidget(tiles[i]);
        tileGrid->addWidget(tiles[i], i / columns, i % columns);
    }
    tileGrid->removeWidget(direction);
    // In a narrow window the direction takes the next free cell. In a wide one it gets a column of
    // its own, and 8 tiles in 4 columns make it two rows high.
    if (IsNarrow()) {
        tileGrid->addWidget(direction, tiles.size() / columns, tiles.size() % columns);
    } else {
        tileGrid->addWidget(direction, 0, columns, tiles.size() / columns, 1);
    }
}

// --- The fixtures

void CCurveEffectWnd::SetTarget(CMatrix *matrix) {
    // Null when no profile is selected; the channel list is then empty.
    const CFixtureProfileData *profile = GetShow()->Content().selectionInfo.profiles.value(0);
    // An effect with an active channel keeps its curves; otherwise its channels are built from the
    // profile.
    if (!effect.HasActiveChannel()) {
        effect.BuildFromProfile(profile);
    }
    effect.collectedProfile = nullptr;
    // On just while Bind() runs, with the formerly collected profile cleared beforehand.
    effect.collectsProfile = true;
    Bind(matrix);
    effect.collectsProfile = false;
    // Drops the addresses and levels worked out for the former fixtures, so that the next Tick()
    // can't write them.
    preview.Rebind();

    // The list comes before the table that is filled from it, and the selection after both. The
    // first active channel is selected, or channel 0 if none is active.
    channels.SetProfile(profile);
    table->Fill();
    const auto active = std::find_if(effect.channels.begin(), effect.channels.end(),
                                     [](const CurveEntry &entry) { return entry.active; });
    table->SelectChannel(active == effect.channels.end() ? 0 : int(active - effect.channels.begin()));
    ShowSelected();
    lag->setEnabled(!matrix);
    direction->setVisible(matrix);
    Recompute();
}

void CCurveEffectWnd::MarkChannels() {
    // A set, so that several channels of one type mark it once.
    QSet<int> types;
    for (const CurveEntry &entry : effect.channels) {
        if (entry.active) {
            types += entry.channelType;
        }
    }
    for (const int type : qAsConst(types)) {
        MarkChannelType(type);
    }
}

void CCurveEffectWnd::Computed(CEffectRuntime &computed) {
    preview.Take(computed.TakeEffect());
}

int CCurveEffectWnd::Tick(int elapsedMs) {
    // Without output during editing the player stands still too, and with it the cursor in the
    // view.
    if (GetOptions()->dmxEditOutput) {
        preview.player.Tick(elapsedMs);
        preview.Write();
        view->SetCursorPos(preview.player.Cursor());
    }
    return -1;
}

// --- The selected channels

void CCurveEffectWnd::ShowSelected() {
    const QVector<int> &selected = table->EditedChannels();
    // A copy, or a default entry when nothing is selected, so filling the controls can't alter the
    // effect.
    const CurveEntry entry = selected.isEmpty() ? CurveEntry() : channels.Entry(selected.first());
    shape->setCurrentIndex(entry.shape);
    ratio->SetValue(int(entry.ratio), false);
    direction->SetValue(entry.direction);
    for (const Field &field : fields) {
        // Silent, because a signal would lead back to ChangeSelected() and give this value to all
        // selected channels.
        field.tile->SetValue(entry.*field.value, false);
    }
    Cursor()->Reset();
    ShowCurve();
}

void CCurveEffectWnd::ShowCurve() {
    const QVector<int> &selected = table->EditedChannels();
    // Again a copy: Generate() puts the samples into it and leaves the effect's entry alone.
    CurveEntry entry = selected.isEmpty() ? CurveEntry() : channels.Entry(selected.first());
    CCurveGenerator generator;
    generator.SetIntensity(effect.intensity);
    generator.Generate(entry);
    // Kept in a member because the view is given a pointer, and the local entry is gone after this
    // call.
    shownSamples = entry.samples;
    view->SetSamples(selected.isEmpty() ? nullptr : &shownSamples);
    view->SetPointCount(effect.GetPointCount());
    entry.active ? view->ShowCursor() : view->HideCursor();
    view->update();
}

void CCurveEffectWnd::ChangeSelected(const std::function<void(CurveEntry &)> &change) {
    for (const int channel : table->EditedChannels()) {
        change(channels.Entry(channel));
    }
    // With nothing selected the effect isn't marked as modified, nor computed again.
    if (!table->EditedChannels().isEmpty()) {
        Changed();
    }
}

void CCurveEffectWnd::Changed() {
    effect.modified = true;
    ShowCurve();
    Recompute();
}

void CCurveEffectWnd::SetDirection(int way) {
    ChangeSelected([way](CurveEntry &entry) {
        entry.direction = way;
        // A direction other than 0 raises a phasing of 5 to 20 and leaves 60 alone; with 0 it
        // stays as it is.
        entry.phi = std::max(entry.phi, way == 0 ? 0 : kLeastPhasingOfDirection);
    });
    // Shows the phasing that may just have been raised.
    ShowSelected();
}

void CCurveEffectWnd::SwitchChannels(const QVector<int> &switched, bool on) {
    if (!on) {
        for (const int channel : switched) {
            // The preview no longer writes a channel that is off, so its last level would stay on
            // the fixtures if it weren't given back here.
            preview.Release(channel);
        }
        GetShow()->edit.LoadEffectSceneLevels();
    }
    Changed();
    emit channelsChanged();
}

void CCurveEffectWnd::LimitLength(int ms) {
    // Ends the round trip through timeChanged. An entry of 10 is stored as 40 and shown by
    // SetTime(); a signal from that brings 40, which equals the length.
    if (ms == effect.length) {
        return;
    }
    effect.length = std::max(ms, kShortestMs);
    effect.modified = true;
    length->SetTime(effect.length);
    preview.player.SetCycle(effect.length, effect.GetPointCount());
    emit effectLenChanged(effect.length);
}
