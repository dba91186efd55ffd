#pragma once

#include <QFont>
#include <QPixmap>
#include <QTime>
#include <QWidget>
#include <vector>

#include "common/widgets/times/time_fields.h"

class CFocusSpinBox;
class QBoxLayout;
class QPushButton;

/// How the fields of a clock editor are stepped, and how large everything is.
struct ClockLook {
    enum Buttons {
        Arrows,  ///< small ones inside the field, which step that field alone
        After,   ///< a minus and a plus behind it, which carry into the larger fields
        Around,  ///< a minus before it and a plus behind it, the same way
    };
    Buttons buttons = Arrows;
    int buttonSize = 28;
    int iconSize = 28;
    int height = 0;  ///< 0 fills the room
    int gap = 0;     ///< between the fields
    QFont font = {};
    QPixmap plus = {}, minus = {};  ///< null for those of the theme
};

/// Edits a time of day, or a duration below a day, and tells of every change of every field at once.
class CClockEdit : public QWidget {
    Q_OBJECT

public:
    CClockEdit(const TimeFields &fields, const ClockLook &look, QWidget *parent = nullptr);
    ~CClockEdit() override;

    /// Units without a field are 0.
    QTime GetTime() const;
    /// Tells of each field that changes, one after the other. Between buttons a field also takes the larger units that
    /// have none; with arrows these are dropped.
    void SetTime(const QTime &time);

    int GetMSecs() const;
    void SetMSecs(int ms);

    /// For one that lies over a cell of a table: its seconds have the keyboard, and the keys that end it go no further.
    void EditCell();

signals:
    void timeChanged(const QTime &time);
    /// After a change: a step was made, or what was typed is complete. The user may go from field to field before.
    void timeEntered();
    /// In a cell alone, once: Escape leaves the old time; Return and a click elsewhere keep the new one.
    void cellLeft(bool keep);

protected:
    bool focusNextPrevChild(bool next) override {
        return GoToNextField(boxes, next) || QWidget::focusNextPrevChild(next);
    }
    void keyPressEvent(QKeyEvent *event) override;

private:
    void AddField(size_t index, const ClockLook &look);
    QPushButton *NewButton(size_t index, bool up, const ClockLook &look);
    void OnChanged();
    void OnFinished(size_t index);
    void TellEntered();
    void LeaveCell(bool keep);

    TimeFields fields;
    std::vector<CFocusSpinBox *> boxes;
    ClockLook::Buttons buttons;
    bool isEntering = false;
    int roundedTo = 1;  ///< milliseconds; typed ones are rounded down to it
    bool isInCell = false;
};

// The sets of fields that are in use.

class CHMTimeEdit : public CClockEdit {
    Q_OBJECT

public:
    explicit CHMTimeEdit(QWidget *parent = nullptr) : CClockEdit({kHourField, kMinuteField}, {}, parent) {}
};

class CHMSTimeEdit : public CClockEdit {
    Q_OBJECT

public:
    explicit CHMSTimeEdit(QWidget *parent = nullptr)
        : CClockEdit({kHourField, kMinuteField, kSecondField}, {}, parent) {}
};

/// Single milliseconds.
class CTimeEdit : public CClockEdit {
    Q_OBJECT

public:
    explicit CTimeEdit(QWidget *parent = nullptr)
        : CClockEdit({kSecondField, {TimeUnit::Milliseconds, 999}}, {}, parent) {}
};

class CSpinBoxTimeEdit : public CClockEdit {
    Q_OBJECT

public:
    /// The short range ends at 43 minutes, the longest time that a step can have.
    explicit CSpinBoxTimeEdit(QWidget *parent = nullptr, bool shortRange = false)
        : CClockEdit({{TimeUnit::Minutes, shortRange ? 43 : 59}, kSecondField, kFrameField}, {}, parent) {}
};
