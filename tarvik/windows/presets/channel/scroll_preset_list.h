#pragma once

#include "tarvik/windows/presets/channel/channel_preset_list.h"

class QPushButton;

/// A list of presets, with arrows above and below it while it has only one column.
class CScrollPresetList : public QWidget {
public:
    CScrollPresetList(const QVector<const CProfilePreset *> &presets, const QColor &ground, QWidget *parent);

    CChannelPresetList &List() const { return *list; }
    void SetOneColumn(bool on);

private:
    CChannelPresetList *list;
    QVector<QPushButton *> arrows;
};
