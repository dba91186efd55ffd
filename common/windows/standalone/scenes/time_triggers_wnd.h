#pragma once

#include <QWidget>
#include <functional>
#include <optional>

#include "common/triggers/sa_time_trigger.h"
#include "common/windows/triggers/calendar/calendar_editor.h"

class CClockEdit;
class CCalendarDays;
class CSaSession;
class QCheckBox;
class QGridLayout;
class QPushButton;
class QSpinBox;

/// Edits when the calendar of an interface starts and ends the current scene: once, or on chosen days, by the time of
/// day or by the light sensor. Every change goes into the scene at once.
class CTimeTriggersWnd : public QWidget {
public:
    /// Takes the picker over.
    CTimeTriggersWnd(CSaSession &session, CCalendarDays *days);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    /// The controls of the start, or of the end.
    struct Side {
        bool isStart;
        quint16 CSaTimeTrigger::*threshold;
        bool CSaTimeTrigger::*isRising;
        QCheckBox *schedule, *daily, *light;
        CClockEdit *time, *dailyTime;
        QPushButton *date, *direction, *read;
        QSpinBox *level;
    };
    using Change = std::function<void(CSaTimeTrigger &, CCalendarEditor &)>;

    Side NewSide(bool isStart) const;
    QGridLayout *LayOutDates();
    QGridLayout *LayOutDaily();
    void ConnectTimes(const Side &side);
    void ConnectLight(const Side &side);
    void ConnectDays();

    void Edit(const Change &change);
    void SwitchStart(bool on);
    void ChooseDate(bool isStart);
    void WarnOfSameStart();
    void ReadLight(const Side &side);

    void ShowTrigger();
    void ShowDaily(const CSaTimeTrigger &trigger, bool repeats);

    CSaSession &session;
    std::optional<CCalendarEditor> editor;  // of the scene that was edited last
    CCalendarDays *const days;
    const Side start, end;
    QCheckBox *const repeat;
    QPushButton *const nextDayWarning;
};
