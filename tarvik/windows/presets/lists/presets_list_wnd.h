#pragma once

#include "tarvik/windows/presets/lists/presets_list.h"

/// A list of presets below its title, with buttons that make the pictures larger and smaller.
class CPresetsListWnd : public QWidget {
public:
    /// With `bigSizes` they grow beyond 48 pixels.
    CPresetsListWnd(const QString &title, bool bigSizes, QWidget *parent = nullptr);

    CPresetsList &List() const { return *list; }

private:
    void Zoom(int steps);

    const int largestStep;
    int step;
    CPresetsList *list;
};
