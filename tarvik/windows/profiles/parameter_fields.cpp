/*
 * Maps types of channels, presets and gobo functions to scales, and edits values on such a scale.
 * The three tables are searched by Find; the scale that comes out tells CParameterField whether to
 * show a list of steps or a time, and Entries writes the texts of the steps. The list relies on
 * one rule: the entry at position i stands for the value i * step. CTargetList is separate and
 * turns a profile's channels into entries that carry their position.
 */
#include "tarvik/windows/profiles/parameter_fields.h"

#include <QBoxLayout>

#include "common/profiles/editing/mode_editor.h"
#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "common/widgets/times/clock_edit.h"

namespace {

using Scale = ParameterScale;
// Maximum and step are in stored units. A maximum of 10 for a frequency is 1 Hz, in 11 entries;
// 720 in steps of 10 makes 73 entries, and 100 in steps of 5 makes 21.
constexpr Scale kWheelSpeed{Scale::Frequency, 10}, kTurnSpeed{Scale::Frequency, 50}, kPulseSpeed{Scale::Frequency, 100};
constexpr Scale kTurnAngle{Scale::Angle, 720, 10}, kPercent{Scale::Percent, 100, 5}, kTime{Scale::Time};

using ScaleTable = std::vector<std::pair<Scale, std::vector<int>>>;

// The using directive stays inside the lambda because ChannelType and PresetType share names such
// as GoboShake, which would be ambiguous if both were open at once.
const ScaleTable kChannelScales = [] {
    using namespace ChannelType;
    return ScaleTable{{kWheelSpeed, {ColorWheelRotation, GoboWheelRotation}},
                      {kTurnSpeed, {GoboRotation, PrismRotation}},
                      {kPulseSpeed, {GoboShake}},
                      {kTurnAngle, {GoboIndex, PrismIndex}},
                      {kTime, {Speed}}};
}();

const ScaleTable kPresetScales = [] {
    using namespace PresetType;
    return ScaleTable{
        {kWheelSpeed, {ColorWheelRotation, GoboWheelRotation}},
        {kPulseSpeed, {DimmerPulse, GoboShake, IrisPulse, FrostPulse, ZoomPulse}},
        {kTurnSpeed,
         {GoboRotation, PrismRotation, Roller, RollingX, RollingY, RollingZ, ColorRolling, PanRotation, TiltRotation}},
        {kTurnAngle, {GoboIndex, PrismIndex, RollingIndexX, RollingIndexY, RollingIndexZ}},
        {{Scale::Angle, 75}, {Zoom}},
        {{Scale::Frequency, 250, 10}, {Strobe, Flash}},
        {kPercent, {Dimmer, Iris, Focus, Frost, Smoke}},
        {kTime, {Speed, SpeedTracking}}};
}();

const ScaleTable kGoboScales{{kTurnSpeed, {CProfilePreset::Rotary}},
                             {kTurnAngle, {CProfilePreset::Indexed}},
                             {kPulseSpeed, {CProfilePreset::Shaking}}};

/// Those that the first channel of their group stands for.
const std::vector<int> kFollowingTypes{ChannelType::Tilt, ChannelType::Green, ChannelType::Blue, ChannelType::Magenta,
                                       ChannelType::Yellow};

bool Contains(const std::vector<int> &types, int type) {
    return std::count(types.begin(), types.end(), type) > 0;
}

// The first row that has the type wins, so a type should stand in one row only. One that is in no
// row gets the default scale: None, with maximum 0 and step 1.
Scale Find(const ScaleTable &table, int type) {
    for (const auto &[scale, types] : table) {
        if (Contains(types, type)) {
            return scale;
        }
    }
    return {};
}

QStringList Entries(const Scale &scale) {
    QStringList entries;
    // The test of the maximum gives scales without steps an empty list; 0 <= 0 alone would let one
    // entry through. The step must be above zero, or the loop wouldn't end.
    for (int value = 0; value <= scale.maximum && scale.maximum > 0; value += scale.step) {
        // Frequencies are stored in tenths, so 25 reads "2.5 Hz".
        entries.append(scale.kind == Scale::Frequency ? QString::number(value / 10.0) + QLatin1String(" Hz")
                       : scale.kind == Scale::Angle   ? QString::number(value) + QLatin1String(" d")
                                                      : QString::number(value) + QLatin1String(" %"));
    }
    return entries;
}

}  // namespace

QString ParameterScale::Name() const {
    // Indexed by Kind, so it has to follow the order of that enum.
    constexpr const char *kNames[] = {"...", "Freq", "Angle", "%", "Time"};
    return QLatin1String(kNames[kind]);
}

ParameterScale ParameterScale::OfChannel(int channelType) {
    return Find(kChannelScales, channelType);
}

ParameterScale ParameterScale::OfPreset(int presetType) {
    return Find(kPresetScales, presetType);
}

ParameterScale ParameterScale::OfGobo(int function) {
    return Find(kGoboScales, function);
}

CParameterField::CParameterField(std::function<void(int)> changed, QWidget *parent)
    : QWidget(parent), list(new QComboBox(this)), time(new CTimeEdit(this)) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    for (QWidget *control : std::initializer_list<QWidget *>{list, time}) {
        // The width comes from the layout alone; long entries don't widen the field.
        control->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        row->addWidget(control);
    }
    // Reads the step when the user chooses, not when this is connected, so one connection serves
    // whatever scale ShowValue has set: entry 9 gives 90 with a step of 10.
    Form::OnChosen(list, this, [this, changed](int index) { changed(index * scale.step); });
    connect(time, &CClockEdit::timeChanged, this, [changed](const QTime &now) { changed(now.msecsSinceStartOfDay()); });
}

void CParameterField::ShowValue(const ParameterScale &newScale, int value) {
    const Scale former = std::exchange(scale, newScale);
    // The entries are made anew only when the scale differs. A new field has the default scale,
    // whose list is empty, so it needs no filling if None comes first.
    if (std::tie(former.kind, former.maximum, former.step) != std::tie(scale.kind, scale.maximum, scale.step)) {
        list->clear();
        list->addItems(Entries(scale));
    }
    // The division rounds down to a step: an angle of 95 shows the entry for 90. A value past the
    // last entry, such as 800 on a scale up to 720, leaves the list without a selection.
    list->setCurrentIndex(value / scale.step);
    list->setEnabled(scale.kind != Scale::None);
    list->setVisible(scale.kind != Scale::Time);
    time->setVisible(scale.kind == Scale::Time);
    // Without it, setting the time would call the callback as if the user had done so.
    const QSignalBlocker blocker(time);
    // A negative value shows as zero; added to midnight it would wrap round to the end of the day
    // before.
    time->SetTime(QTime(0, 0).addMSecs(std::max(value, 0)));
}

CTargetList::CTargetList(const CProfile &profile, const std::vector<int> &lackingTypes,
                         std::function<void(int)> changed, QWidget *parent)
    : QComboBox(parent) {
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    // The blank entry for no target. It must stay first, since ShowTarget falls back on position
    // 0.
    addItem({}, -1);
    for (int index = 0; index < profile.GetChannelCount(); ++index) {
        const CProfileChannel &channel = *profile.GetChannel(index);
        // Leaves out channels marked lsb, those that another channel of their group stands for,
        // and the types that the caller excludes.
        if (channel.lsb || Contains(kFollowingTypes, channel.type) || Contains(lackingTypes, channel.type)) {
            continue;
        }
        const ChannelGroupType *group = FindChannelGroup(channel.type);
        // The first member of a group appears under the group's name, other channels under their
        // own. The position in the profile goes along as data, because rows and positions drift
        // apart: if channel 1 is left out, channel 2 is in row 2 behind the blank entry and
        // channel 0.
        addItem(group && group->members.front() == channel.type ? QLatin1String(group->name) : channel.name, index);
    }
    Form::OnChosen(this, this, [this, changed](int entry) { changed(itemData(entry).toInt()); });
}

void CTargetList::ShowTarget(int index) {
    // findData gives -1 for a channel that has no entry, which then shows as blank.
    setCurrentIndex(std::max(findData(index), 0));
}
