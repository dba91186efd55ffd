#pragma once

#include <QWidget>
#include <functional>

#include "common/triggers/time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

class CButtonSizeBox;
class CColorLabel;
class CPasswordField;
class CPicturePathEdit;
class QBoxLayout;
class QCheckBox;
class QComboBox;
class QLineEdit;

/// The look, the mode, the password and the triggers of a trigger button, in two forms. All waits here for Store.
class CButtonProperties : public QWidget {
public:
    CButtonProperties(CPage &page, CTriggerButtonData &button);

    /// The width that the two forms need side by side.
    int WideWidth() const;
    void SetWide(bool isWide);

    bool IsChanged() const;
    void Store();

    /// After the user accepted the trigger dialog.
    std::function<void(const CalendarTimes &)> calendarEdited;

private:
    using Values = std::tuple<QString, QColor, bool, bool, int, bool, bool, QString, int>;

    QWidget *NewNameForm();
    QWidget *NewModeForm();
    bool EditTriggers(QWidget *parent);
    Values Shown() const;

    CPage &page;
    CTriggerButtonData &button;
    CTriggerSet triggers;  // knows `calendar`
    CTimeTrigger calendar;
    bool areTriggersEdited = false, isTriggerDialogOpen = false;
    Values opening;

    QBoxLayout *forms;
    QLineEdit *name;
    CColorLabel *color;
    QCheckBox *displayInfo, *onlyInTab, *releaseAll, *defaultPicture;
    CPasswordField *password;
    QComboBox *mode;
    CPicturePathEdit *picture;
    CButtonSizeBox *buttonSize;
};
