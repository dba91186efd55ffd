/*
 * Asks for a channel's target and range and keeps the three numbers in an array until Apply()
 * writes them. The array starts as a copy of the channel's values, so HasChanges() is a plain
 * comparison and a cancelled dialog leaves the channel as it was.
 */
#include "tarvik/windows/profiles/target_dlg.h"

#include <QGridLayout>

#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "tarvik/windows/profiles/parameter_fields.h"

namespace {

constexpr int kFieldWidth = 130;

}  // namespace

CTargetDlg::CTargetDlg(const CProfile &profile, const CProfileChannel &channel, QWidget *parent)
    : CEntryDlg(channel.name, parent),
      original{channel.targetIndex, channel.paramMin, channel.paramMax},
      chosen(original) {
    // Makes the callback for one slot of the array; the slot number is copied, as the callback is
    // used after the constructor has ended.
    const auto store = [this](size_t which) { return [this, which](int value) { chosen[which] = value; }; };
    auto *targets = new CTargetList(profile, {ChannelType::Speed, ChannelType::Saturation, ChannelType::Value},
                                    store(kTarget), this);
    targets->ShowTarget(channel.targetIndex);

    auto *grid = new QGridLayout;
    grid->setColumnMinimumWidth(1, kFieldWidth);
    Form::AddRow(grid, Text::Target, targets);
    const ParameterScale scale = ParameterScale::OfChannel(channel.type);
    // On a time scale the two fields are labelled as speed, otherwise with the name of the scale.
    const QString name = scale.kind == ParameterScale::Time ? Translate(Text::Speed) : scale.Name();
    for (const size_t end : {kMinimum, kMaximum}) {
        auto *field = new CParameterField(store(end), this);
        field->ShowValue(scale, chosen[end]);
        Form::AddRow(grid, QString(name + ' ' + Translate(end == kMinimum ? Text::Min : Text::Max)), field);
    }
    Content().addLayout(grid);
    // The dialog takes the size that its fields need and can't be resized.
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

void CTargetDlg::Apply(CProfileChannel &channel) const {
    const auto apply = [this](auto &holder) {
        holder.targetIndex = chosen[kTarget];
        holder.paramMin = chosen[kMinimum];
        holder.paramMax = chosen[kMaximum];
    };
    apply(channel);
    for (const auto &preset : channel.presets) {
        // Other presets of the channel keep their own target and range.
        if (channel.IsParameterPreset(*preset)) {
            apply(*preset);
        }
    }
}
