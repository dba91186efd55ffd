#pragma once

#include "common/widgets/form.h"

// Controls of the network protocols' tabs. They change the program's setting at once.

QComboBox *NewPeriodList(int &periodMs);
QCheckBox *NewOption(const Form::CCaption &name, bool &isOn);
