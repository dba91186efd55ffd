#pragma once

#include <QWidget>

#include "tarvik/windows/profiles/parameter_fields.h"

class CProfilePreset;
class QCheckBox;
class QGridLayout;
class QLabel;

/// The panel at the right of a preset's row: the maximum of a parameter above, and its minimum below. What the user
/// changes goes into the preset at once.
class CPresetParamsWnd : public QWidget {
public:
    /// Null while it is hidden.
    void SetPreset(CProfilePreset *shown);

protected:
    explicit CPresetParamsWnd(QWidget *parent);

    virtual void Load() = 0;
    void ShowRange(const ParameterScale &scale);

    CProfilePreset *preset = nullptr;
    QGridLayout *grid;

private:
    QLabel *maxLabel, *minLabel;
    CParameterField *maxField, *minField;
};

/// For presets with a range of their own, and perhaps a channel that they act on.
class C3DParamsWnd : public CPresetParamsWnd {
public:
    static bool AppliesTo(const CProfilePreset &preset);
    C3DParamsWnd(const CProfile &profile, QWidget *parent);

private:
    void Load() override;

    QLabel *targetLabel;
    CTargetList *targets;
};

/// For gobos and prisms: whether they turn, stand at an angle or shake.
class CGoboParamsWnd : public CPresetParamsWnd {
public:
    static bool AppliesTo(const CProfilePreset &preset);
    CGoboParamsWnd(const CProfile &profile, QWidget *parent);

private:
    void Load() override;
    QCheckBox *NewBox(const char *text, const std::function<void(bool on)> &store);

    QCheckBox *indexBox, *rotaryBox, *shakeBox, *clockwiseBox, *counterBox;
};
