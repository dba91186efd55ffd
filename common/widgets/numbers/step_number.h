#pragma once

#include <QFont>
#include <QPixmap>
#include <QWidget>

#include "common/widgets/theme.h"

class QSpinBox;

/// Sizes in pixels. As it stands, the small number of dialogs.
struct StepNumberLook {
    int height = 18;
    int buttonSize = 16;
    int iconSize = 16;
    int spacing = 0;
    bool plusAtLeft = true;
    bool wraps = true;                 ///< from one end of the range to the other
    bool buttonsAlwaysReport = false;  ///< each press, also at the end of the range
    QFont font = {};
    QPixmap plus = {}, minus = {};  ///< null for those of the theme
};

/// A number between a plus and a minus button, which act at the press.
class CStepNumberEdit : public QWidget {
    Q_OBJECT

public:
    /// With reportOnLeave a typed number counts once the field is left, otherwise with each key.
    CStepNumberEdit(int minimum, int maximum, const StepNumberLook &look, bool reportOnLeave,
                    QWidget *parent = nullptr);

    void SetRange(int minimum, int maximum);
    /// With notify, another value than the last one is reported.
    void SetValue(int value, bool notify);
    /// The last one that was set or reported, not what is being typed.
    int GetValue() const { return value; }
    /// For its step, suffix and style sheet.
    QSpinBox *Box() const { return box; }

signals:
    void valueChanged(int value);

private:
    QWidget *MakeButton(const StepNumberLook &look, const QPixmap &picture, Pic role, int step);
    void Report();

    QSpinBox *box;
    int value;
};
