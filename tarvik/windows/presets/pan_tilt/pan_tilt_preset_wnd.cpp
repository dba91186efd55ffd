/*
 * Converts between the DMX level of one channel and a position from 0 to 255, within the range
 * that moves the head if there is one. Levels set by the owner and picks from the preset list both
 * end in Choose, which keeps the chosen preset, the list and the bounds of the fader in step. Only
 * a pick from the list emits levelMoved here; SetValue and SetPosition do not.
 */
#include "tarvik/windows/presets/pan_tilt/pan_tilt_preset_wnd.h"

#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/channel/channel_groups.h"
#include "tarvik/windows/presets/channel/scroll_preset_list.h"

namespace {

QString GetFineCaption(const PanTiltChannel &channel, const QString &axisName) {
    return channel.preset ? QStringLiteral("LSB") : 'u' + axisName;
}

}  // namespace

CPanTiltPresetWnd::CPanTiltPresetWnd(const PanTiltChannel &slot, const QString &axisName, bool has16Bit,
                                     const TriggerPlace &place, QWidget *parent)
    : CPresetFader(slot.preset ? slot.channel->name : axisName, has16Bit ? GetFineCaption(slot, axisName) : QString(),
                   place, parent),
      channel(*slot.channel),
      range(slot.preset) {
    if (range) {
        picker = new CScrollPresetList(GetPresets(channel), CSkinManager::Color(SkinColor::ChannelControl), this);
        AddBeside(picker);
        connect(&picker->List(), &CChannelPresetList::presetChanged, this, &CPanTiltPresetWnd::OnPresetChanged);
    }
}

void CPanTiltPresetWnd::SetValue(int level) {
    // Level 0 or a locked fader chooses no preset, so the fader then runs from 0 to 255.
    Choose(range && level > 0 && !IsLocked() ? channel.FindPresetByValue(level) : nullptr, level);
}

void CPanTiltPresetWnd::SetPosition(quint8 position) {
    SetValue(ScaleToPreset(position, range));
}

quint8 CPanTiltPresetWnd::Position() const {
    if (!range) {
        return Level();
    }
    if (Level() < range->dmxStart || Level() > range->dmxEnd) {
        return 0;
    }
    const int steps = range->dmxEnd - range->dmxStart;
    // Rounds down: in a range from 128 to 255, level 191 gives 63 * 255 / 127 = 126. A range of a
    // single level counts as 255, which avoids dividing by zero.
    return quint8(steps == 0 ? 255 : (Level() - range->dmxStart) * 255 / steps);
}

bool CPanTiltPresetWnd::IsPositioning() const {
    return !range || (Level() >= range->dmxStart && Level() <= range->dmxEnd);
}

void CPanTiltPresetWnd::Choose(const CProfilePreset *preset, int level) {
    chosen = preset;
    if (picker) {
        picker->List().SetSelection(GetPresets(channel).indexOf(preset));
    }
    ShowLevel(level, preset ? preset->dmxStart : 0, preset ? preset->dmxEnd : 255);
}

void CPanTiltPresetWnd::OnPresetChanged(int index) {
    const CProfilePreset *preset = channel.presets.At(index);
    // Picking the chosen preset again releases it and takes the level to 0.
    if (IsLocked() || preset == chosen) {
        Choose(nullptr, 0);
    } else {
        // A level already within the new preset is kept. Level 0 gives way to the default even
        // where the preset starts at 0.
        const bool isInside = Level() != 0 && Level() >= preset->dmxStart && Level() <= preset->dmxEnd;
        Choose(preset, isInside ? Level() : preset->dmxDefault);
    }
    if (!IsLocked()) {
        emit levelMoved();
    }
}
