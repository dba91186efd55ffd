#pragma once

#include <QWidget>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_pictures.h"

class CDurationEdit;

/// The settings of a scene, an effect scene or a trigger button, row by row: an icon, a label and the controls.
class CPropertyForm : public QWidget {
protected:
    /// A choice of a list, and what it means.
    struct Explained {
        Text name, hint;
    };
    static constexpr int kIconSize = 16, kButtonSize = 20;
    static constexpr int kTouchSkin = 2;

    CPropertyForm();

    /// A null stands for free room. Gives the label.
    QLabel *AddRow(Icon16 icon, const Form::CCaption &caption, std::initializer_list<QWidget *> controls);
    /// The check box stands in place of the label.
    void AddCheckRow(Icon16 icon, QCheckBox *check, QWidget *control = nullptr);
    /// The last row, over the whole width.
    void AddLastRow(QWidget *control);
    QWidget *NewHelpButton(const std::vector<Explained> &lines);

    CDurationEdit *AddTime(Icon16 icon, Text label, int ms);
    /// Its index is the number of loops.
    QComboBox *AddLoops(int loops);
    /// The button for priority 0.
    QRadioButton *AddPriority(int priority);

private:
    int BeginRow(Icon16 icon);

    QGridLayout *grid;
};
