/*
 * Turns edits of curve parameters into samples and plays them on the fixtures. Shape buttons and
 * sliders write through Change into the selected entries, then Regenerate recomputes the samples
 * and updates the preview. In the other direction, OnSelChanged copies the first selected entry
 * into the controls whenever the table's selection changes. Load has to supply fixtures before the
 * table has channels to list, and Tick sends the current samples to the project's universes.
 */
#include "grelmo/windows/effects/steps/curve_effect_wnd.h"

#include "common/base/nth.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/editors/curve_view.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ButtonGridLook kShapeLook{{48, 48}, 8, 8, 8};

// The pointer to member lets a single slider callback serve every parameter. The ratio goes
// through int and float instead: 2.5 shows as 2, and the entry keeps its fraction until the slider
// or a shape button writes a whole number.
struct Parameter {
    int Of(const CurveEntry &entry) const { return field ? entry.*field : int(entry.ratio); }
    void Set(CurveEntry &entry, int value) const {
        if (field) {
            entry.*field = value;
        } else {
            entry.ratio = float(value);
        }
    }

    Form::CCaption caption;
    Icon24 icon;
    Editor::Range range;
    int CurveEntry::*field;  // null for the ratio, which is no whole number
};

// Index of the Ratio row in Parameters(). The sliders are created in that order, so moving the row
// means changing this too.
constexpr size_t kRatioSlider = 2;

const std::vector<Parameter> &Parameters() {
    static const std::vector<Parameter> parameters{
        {Text::Amplitude, Icon24::Amplitude, {0, 510}, &CurveEntry::amplitude},
        {Text::Phase, Icon24::Phase, {0, 100}, &CurveEntry::phase},
        {Text::Ratio, Icon24::Ratio, {1, 100}, nullptr},
        {Text::Offset, Icon24::CurveOffset, {0, 255}, &CurveEntry::offset},
        {Text::Phasing, Icon24::Phasing, {0, 100}, &CurveEntry::phi},
        {Text::Lag, Icon24::Lag, {0, 255}, &CurveEntry::spread}};
    return parameters;
}

/// -1 for a type whose channels are only edited one by one.
int GroupOf(int type) {
    using namespace ChannelType;
    // Types with the same number can be edited together, such as Red, Cyan and Hue under 0. The
    // number also indexes groupTicked and groupFolded of the effect, so a new group needs room
    // there.
    constexpr std::pair<int, int> kGroups[] = {{Red, 0},     {Cyan, 0},       {Hue, 0},  {Green, 1},
                                               {Magenta, 1}, {Saturation, 1}, {Blue, 2}, {Yellow, 2},
                                               {Value, 2},   {White, 3},      {Pan, 4},  {Tilt, 5}};
    const auto found =
        std::find_if(std::begin(kGroups), std::end(kGroups), [=](auto &row) { return row.first == type; });
    return found == std::end(kGroups) ? -1 : found->second;
}

}  // namespace

// The base class has already handed the preset to runtime when effect is bound to it. The output
// levels are copied here, before this editor has played anything into them.
CCurveEffectWnd::CCurveEffectWnd(std::unique_ptr<CPresetEffect> preset, QWidget *parent)
    : CPresetEditor(std::move(preset), parent),
      levelsBefore(GetProject()->universes.output),
      shapes(CreateShapeButtons()),
      table(new CCurveChannelTable(this, this)) {
    using namespace Editor;
    const QColor ground = CSkinManager::Color(SkinColor::Outline);
    preview = new CDrawCurveCtrl(ground, ground, this);
    table->setFixedWidth(shapes->width());
    QWidget *length = NewLengthEdit();
    length->setFixedWidth(shapes->width());
    setLayout(Row({Column({length, shapes, {preview, 0, Qt::AlignHCenter}, {table, 1}}), {CreateSliders(), 1}}, kGap,
                  kAboveButtons));
    connect(table, &CCurveChannelTable::editedChanged, this, &CCurveEffectWnd::OnSelChanged);
    connect(table, &CCurveChannelTable::channelsSwitched, this, [this] {
        GetProject()->universes.output = levelsBefore;  // the next tick writes the curves that are still on
        Regenerate();
    });
}

OLButtonsWnd *CCurveEffectWnd::CreateShapeButtons() {
    // In the order of CurveShape
    const QStringList names{Translate(Text::SineWave),  Translate(Text::Square),       Translate(Text::Triangle),
                            Translate(Text::Pulse),     Translate(Text::DoubleSquare), Translate(Text::Saw) + " +",
                            Translate(Text::Saw) + " -"};
    auto *buttons = new OLButtonsWnd(kShapeLook, this);
    // The index of a button is what gets stored as entry.shape, and it also picks the icon counted
    // from Icon32::Sine. Names, icons and CurveShape must therefore keep the same order.
    for (int shape = 0; shape < names.size(); ++shape) {
        buttons->AddButton(CSkinManager::Picture(Nth(Icon32::Sine, shape)), names[shape]);
    }
    buttons->SetGrid(1, names.size());
    connect(buttons, &OLButtonsWnd::selChanged, this, [this](int shape) {
        Change([&](CurveEntry &entry) {
            entry.shape = shape;
            // Each shape adjusts the ratio in its own way.
            entry.ratio = float(sliders[kRatioSlider]->Value());
        });
    });
    return buttons;
}

QLayout *CCurveEffectWnd::CreateSliders() {
    QBoxLayout *row = Editor::Row({});
    for (const Parameter &parameter : Parameters()) {
        // The callback keeps a reference to parameter, which stays valid because the list is
        // static and never changes. OnSelChanged later matches sliders and parameters by index.
        row->addWidget(sliders.emplace_back(Editor::Slider(
            parameter.caption, parameter.icon, parameter.range, 0,
            [this, &parameter](int value) { Change([&](CurveEntry &entry) { parameter.Set(entry, value); }); })));
    }
    return row;
}

// The channels

void CCurveEffectWnd::Load(const PresetFixtures &fixtures, const QVector<int> &matrices) {
    const auto sends = [&](OutputKind kind) {
        return std::any_of(matrices.begin(), matrices.end(),
                           [&](int index) { return GetProject()->Layout().matrices.At(index)->outputKind == kind; });
    };
    // One matrix of a kind is enough to clear its flag: with one Rgb and one Dimmer matrix, both
    // become false. Without matrices both are true. They are set before SetFixtures because that
    // already generates from the effect.
    effect.withColors = !sends(OutputKind::Rgb);
    effect.withDimmers = !sends(OutputKind::Dimmer);
    SetFixtures(fixtures);
    // The table asks for its channels through Ranges, Entry and Name, which read the entries and
    // fixtures that SetFixtures has just updated.
    table->Fill();
    table->setCurrentCell(0, 0);
    // Called directly, so the controls are right even if the table reports no change of its
    // selection.
    OnSelChanged();
}

// Cuts the entries into runs of neighbours with the same group. Red, Red, Green gives {0, 2, 0}
// and {2, 1, -1}, as a run of one channel needs no group. Without fixtures there are no ranges,
// which also spares Name from asking for a first fixture.
QVector<ICurveChannels::Range> CCurveEffectWnd::Ranges() const {
    QVector<Range> ranges;
    const int count = runtime.Fixtures().empty() ? 0 : effect.entries.size();
    for (int first = 0, end = 0; first < count; first = end) {
        const int group = GroupOf(effect.entries.at(first).channelType);
        while (end < count && GroupOf(effect.entries.at(end).channelType) == group) {
            end++;
        }
        ranges.append({first, end - first, end - first > 1 ? group : -1});
    }
    return ranges;
}

// Prefers the name in the profile of the first fixture and falls back to the general name of the
// type. There must be at least one fixture.
QString CCurveEffectWnd::Name(int channel) const {
    const CurveEntry &entry = effect.entries.at(channel);
    const CProfileChannel *source =
        runtime.Fixtures().front().profile->GetChannelOfType(entry.channelType, entry.channelNumber);
    return source && !source->name.isEmpty() ? source->name : GetChannelTypeName(entry.channelType, kMapperProfiles);
}

const CurveEntry *CCurveEffectWnd::ShownEntry() const {
    return effect.selectedEntries.isEmpty() ? nullptr : &effect.entries.at(effect.selectedEntries.first());
}

void CCurveEffectWnd::OnSelChanged() {
    effect.selectedEntries = table->EditedChannels();
    const CurveEntry *entry = ShownEntry();
    shapes->SetSelected(entry ? entry->shape : 0);
    for (size_t i = 0; i < sliders.size(); ++i) {
        sliders[i]->SetValue(entry ? Parameters()[i].Of(*entry) : 0, false);
    }
    Regenerate();
}

// The curves

void CCurveEffectWnd::Change(const std::function<void(CurveEntry &)> &change) {
    // Regenerating waits until every selected entry is changed, so it runs once however many there
    // are. qAsConst keeps the loop from detaching the list.
    for (const int channel : qAsConst(effect.selectedEntries)) {
        change(Entry(channel));
    }
    Regenerate();
}

void CCurveEffectWnd::Regenerate() {
    runtime.Generate();
    const CurveEntry *entry = ShownEntry();
    if (entry) {
        // The preview gets a pointer, so it is given this member, whose address stays put while
        // the entries can move.
        shownSamples = entry->samples;
    }
    preview->SetSamples(entry ? &shownSamples : nullptr);
    if (entry && entry->active) {
        preview->ShowCursor();
    } else {
        preview->HideCursor();
    }
}

void CCurveEffectWnd::Tick(int elapsedMs) {
    // With the preview output off the player stands still too, and goes on from the same place
    // later.
    if (!GetOptions()->previewOutput || effect.length <= 0) {
        return;
    }
    // Set on each tick because the length can be edited while the curves run.
    player.SetCycle(effect.length, kCurveSamples);
    player.Tick(elapsedMs);
    runtime.Show(player.Sample(), player.Fraction(), GetProject()->universes);
    preview->SetCursorPos(player.Cursor());
}
