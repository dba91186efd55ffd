#pragma once

#include <QComboBox>
#include <functional>

/// A list whose entries follow the language. It takes the free width, and gets its parent from its layout.
QComboBox *NewChoiceList(const std::function<QStringList()> &entries, int current);
