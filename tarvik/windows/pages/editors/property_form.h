#pragma once

#include <QWidget>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_pictures.h"

class CDurationEdit;

/// The settings of a scene or an effect scene, row by row: an icon, a label and the controls.
class CPropertyForm : public QWidget {
protected:
    /// A choice of a list, and what it means.
    struct Explained {
        Text name, hint;
    };
    static constexpr int kIconSize = 16, kButtonSize = 20;

    CPropertyForm();

    /// A null stands for free room.
    void AddRow(Icon16 icon, const Form::CCaption &caption, std::initializer_list<QWidget *> controls);
    /// The last row, over the whole width.
    void AddLastRow(QWidget *control);
    QWidget *NewHelpButton(const std::vector<Explained> &lines);

    CDurationEdit *AddTime(Icon16 icon, Text label, int ms);
    /// Its index is the number of loops.
    QComboBox *AddLoops(int loops);
    /// The button for priority 0.
    QRadioButton *AddPriority(int priority);

private:
    QGridLayout *grid;
};
