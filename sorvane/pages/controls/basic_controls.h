#pragma once

#include <QLabel>
#include <QLineEdit>

#include "common/widgets/numbers/step_number.h"
#include "common/widgets/numbers/switch_ctrl.h"
#include "common/widgets/times/clock_edit.h"
#include "sorvane/pages/controls/pictures.h"

class QBoxLayout;
class QComboBox;

// Labels, fields and the suite's small editors in the sizes and pictures of Sorvane.

namespace sorvane {

/// Centred and bold. It takes the width that it is given, and never reads a text as mark-up.
QLabel *NewLabel(const QString &text, int points, QWidget *parent);
/// Small and grey: says what an icon or a field is for.
QLabel *NewCaption(const QString &text, QWidget *parent);
void SetTextColor(QWidget &widget, const QColor &color);
QComboBox *NewComboBox(const QString &name, int points, QWidget *parent);

/// A field behind the icon that says what it is for.
QBoxLayout *IconRow(Icon icon, QWidget *field);

class CIconLabel : public QLabel {
public:
    CIconLabel(Icon icon, int size, QWidget *parent);
};

/// The name of the zone or page that is shown. Hides while there is none.
class CPageTitle : public QLabel {
public:
    explicit CPageTitle(QWidget *parent);
    void SetText(const QString &text);
};

/// A text that acts like the button beside it.
class CPressLabel : public QLabel {
    Q_OBJECT

public:
    CPressLabel(const QString &text, QWidget *parent);

signals:
    void pressed();

protected:
    void mousePressEvent(QMouseEvent *) override { emit pressed(); }
};

/// Shows its name while it is empty. Return puts the keyboard on the screen away.
class CZuLineEdit : public QLineEdit {
    Q_OBJECT

public:
    CZuLineEdit(const QString &name, int points, QWidget *parent);
    void AcceptAddressesOnly();
    /// Keeps the cursor where it is when the text is the same.
    void ShowText(const QString &newText);
    void Commit();
};

/// An on/off switch, behind an icon if it gets one.
class CSwitchIconCtrl : public CSwitchCtrl {
public:
    CSwitchIconCtrl(int height, const QString &name, QWidget *parent);
    CSwitchIconCtrl(int height, Icon icon, const QString &name, QWidget *parent);
    void ShowIcon(Icon icon);
    /// With its name below it.
    QWidget *Captioned();
    /// With its name beside it.
    QLayout *NamedRow();
};

/// A number that begins again at the other end of its range.
class CValueEdit : public CStepNumberEdit {
public:
    CValueEdit(int minimum, int maximum, const QString &name, QWidget *parent);
};

/// Hours, minutes and seconds.
class CTimeEdit : public CClockEdit {
public:
    explicit CTimeEdit(QWidget *parent);
};

}  // namespace sorvane
