#pragma once

#include "common/windows/profiles/card_list.h"

class C3DParamsWnd;
class CGoboParamsWnd;
class CPresetsEditor;
class CProfilePreset;
class CProfilePresetsWnd;
class QCheckBox;
class QLineEdit;

/// The row of one preset: its picture, name and DMX range, and on request its parameters.
class CProfilePresetCtrl : public CCard {
public:
    static constexpr int kPictureSize = 48;

    explicit CProfilePresetCtrl(CProfilePresetsWnd &list);

protected:
    void Load() override;
    void paintEvent(QPaintEvent *event) override;

private:
    CProfilePreset &Preset() const;
    QLineEdit *NewLevelEdit(void (CPresetsEditor::*set)(int index, int level));
    void LoadParams();

    CProfilePresetsWnd &list;
    QLineEdit *nameEdit;
    QCheckBox *defaultBox;
    QLineEdit *endEdit, *defaultEdit, *startEdit;
    // Made when they are first needed.
    C3DParamsWnd *params = nullptr;
    CGoboParamsWnd *goboParams = nullptr;
};
