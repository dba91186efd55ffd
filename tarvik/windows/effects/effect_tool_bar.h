#pragma once

#include <array>

#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/windows/effects/effect_tools.h"

class CDmxOutputButton;
class CDurationEdit;
class CTimeWidget;

/// The bar above an effect's editor. Its window reads and connects the controls that all kinds have. Where the width
/// doesn't do for one row, the list and the times get a second.
class CEffectToolBar : public CSkinToolBar {
    Q_OBJECT

public:
    explicit CEffectToolBar(QWidget *parent = nullptr);

    /// The others are hidden.
    void ShowTools(const EffectTools &shown);

    CSkinButton *const copyLive, *const assignIds;
    QComboBox *const channels;
    CTimeWidget *const time;
    CDurationEdit *const loopLength;
    CDmxOutputButton *const dmxOutput;

signals:
    void chosen(EffectTool tool);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void Arrange();

    std::array<CSkinButton *, size_t(EffectTool::Count)> tools{};
    QGridLayout *grid;
    QWidget *left, *middle, *right;
};
