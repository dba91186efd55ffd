/*
 * Holds what the tabs of an interface share: taking over the chosen one, and writing to it. Write
 * disables the tab, hands the job to AskPaused and returns; the answer later updates the record or
 * reports the failure, then enables the tab and emits written.
 */
#include "common/windows/options/devices/device_tab.h"

#include <algorithm>

#include "common/base/texts.h"
#include "common/dmx/output_pause.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"

namespace {

constexpr int kApplyWidth = 160;

}  // namespace

bool DeviceSetup::HasEthernet(const CDeviceRecord &record) const {
    return std::find(ethernetTypes.begin(), ethernetTypes.end(), record.typeCode) != ethernetTypes.end();
}

void CDeviceTab::SetDevice(const ChosenDevice &chosen) {
    device = chosen;
    // Comes before ShowDevice, which may disable the tab again.
    setEnabled(true);
    ShowDevice();
}

CDeviceTab::Failure CDeviceTab::ConfigFailure(const QString &name) {
    const QString config = Translate(Text::ConfigOf).arg(name);
    return {config, Translate(Text::WritingFailed).arg(config)};
}

void CDeviceTab::Write(const std::function<bool(CDeviceLink &)> &write, const Failure &failure,
                       const std::function<void(CDeviceRecord &)> &keep) {
    setEnabled(false);
    // The answer may find the tab deleted, so it holds a guarded pointer to it, and its own
    // reference to the record.
    const auto onAnswer = [tab = QPointer(this), record = device.record, failure, keep](bool isWritten) {
        if (!isWritten) {
            PostInformation(failure.title, failure.text);
        } else if (keep) {
            keep(*record);
        }
        if (tab) {
            // If another interface was chosen meanwhile, SetDevice has already set the right state
            // for that one, and it is left alone.
            tab->setEnabled(tab->isEnabled() || tab->device.record == record);
            emit tab->written();
        }
    };
    AskPaused(setup.devices, setup.output, device.record, write, onAnswer);
}

QPushButton *NewApplyButton() {
    QPushButton *button = Form::Button(Text::Apply);
    button->setFixedWidth(kApplyWidth);
    button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Minimum);
    return button;
}
