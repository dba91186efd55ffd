/*
 * Makes controls that are bound to a variable by reference and write each change straight into it,
 * so the variable has to outlive the control.
 */
#include "common/windows/options/artnet/protocol_controls.h"

#include <QCheckBox>
#include <QComboBox>

namespace {

constexpr int kPeriodsMs[] = {25, 40, 50, 100, 1000};

}  // namespace

QComboBox *NewPeriodList(int &periodMs) {
    auto *list = new QComboBox;
    for (const int ms : kPeriodsMs) {
        list->addItem(QStringLiteral("%1 ms / %2 Hz").arg(ms).arg(1000 / ms), ms);
    }
    // A period that isn't in the list shows as the first entry, 25 ms / 40 Hz, but the setting
    // keeps its value until the user picks one.
    list->setCurrentIndex(std::max(list->findData(periodMs), 0));
    Form::OnChosen(list, list, [&periodMs](int index) { periodMs = kPeriodsMs[index]; });
    return list;
}

QCheckBox *NewOption(const Form::CCaption &name, bool &isOn) {
    QCheckBox *box = Form::CheckBox(name, isOn);
    QObject::connect(box, &QCheckBox::toggled, box, [&isOn](bool checked) { isOn = checked; });
    return box;
}
