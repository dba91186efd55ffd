/*
 * Builds the controls for the start and end of a scene's calendar and turns what the user does
 * there into changes of its CSaTimeTrigger. Start and end are two Side structs with the same
 * controls, told apart by isStart and by member pointers into the trigger. Handlers pass a change
 * to Edit, which applies it to the current scene and calls SetModified; ReadLight, whose answer
 * comes later, writes to its scene by itself. ShowTrigger, registered through Follow, goes the
 * other way and sets the controls from the trigger, with ShowDaily for the part that repeats.
 */
#include "common/windows/standalone/scenes/time_triggers_wnd.h"

#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/triggers/calendar/calendar_days.h"

namespace {

// A threshold of 0 means that this side ignores the light, so switching the light on has to store
// some other number first.
constexpr quint16 kFirstThreshold = 500, kBrightest = 4096;
constexpr int kDateHeight = 32, kSmallButton = 16, kGap = 10, kMargin = 6;

QLabel *Heading(Text text) {
    auto *label = new QLabel;
    label->setAlignment(Qt::AlignCenter);
    Form::Follow(label, [=] { label->setText(QStringLiteral("---  %1  ---").arg(Translate(text))); });
    return label;
}

}  // namespace

// NewSide reads session.host while start and end are being initialised, so session must stay
// declared ahead of them in the class: members are initialised in the order of declaration, not in
// that of this list.
CTimeTriggersWnd::CTimeTriggersWnd(CSaSession &edited, CCalendarDays *picker)
    : session(edited),
      days(picker),
      start(NewSide(true)),
      end(NewSide(false)),
      repeat(Form::CheckBox(Text::RepeatEveryYear)),
      nextDayWarning(SaForm::HelpButton(Help::StopsNextDay, Text::Help, Pic::Warning)) {
    nextDayWarning->setObjectName("ends next day");
    // The warning comes and goes with the times. Keeping its room while hidden stops the row from
    // shifting.
    QSizePolicy keepsRoom = nextDayWarning->sizePolicy();
    keepsRoom.setRetainSizeWhenHidden(true);
    nextDayWarning->setSizePolicy(keepsRoom);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->setSpacing(kMargin / 2);
    column->addStretch(1);
    column->addLayout(LayOutDates());
    column->addStretch(1);
    column->addWidget(repeat);
    column->addWidget(days);
    column->addStretch(1);
    column->addLayout(LayOutDaily());
    column->addStretch(1);

    // The members themselves are handed on, not copies, because the handlers made in ConnectLight
    // keep a reference to their side for as long as the window lives.
    for (const Side *side : {&start, &end}) {
        ConnectTimes(*side);
        ConnectLight(*side);
    }
    ConnectDays();
    session.Follow(this, [this] { ShowTrigger(); });
}

// Runs from the constructor's initialiser list, before the other widgets exist, so it may use
// nothing of this window but session and days.
CTimeTriggersWnd::Side CTimeTriggersWnd::NewSide(bool isStart) const {
    const auto box = [](Text text) { return Form::CheckBox(Form::CCaption(text).WithColon()); };
    Side side{};
    side.isStart = isStart;
    // With these pointers ConnectLight, ReadLight and ShowDaily serve both sides with the same
    // code: trigger.*side.threshold is startLightValue for one and stopLightValue for the other.
    side.threshold = isStart ? &CSaTimeTrigger::startLightValue : &CSaTimeTrigger::stopLightValue;
    side.isRising = isStart ? &CSaTimeTrigger::startLightSense : &CSaTimeTrigger::stopLightSense;
    side.schedule = box(isStart ? Text::StartSchedule : Text::EndSchedule);
    side.daily = box(Text::Time);
    side.light = box(Text::Brightness);
    side.time = new CHMTimeEdit;
    side.dailyTime = new CHMTimeEdit;
    side.date = Form::Button("...");
    side.date->setFixedHeight(kDateHeight);
    side.direction = SaForm::PictureButton(session.host, SaPic::FallingLight, kSmallButton);
    side.read = SaForm::PictureButton(session.host, SaPic::ReadLight, kSmallButton);
    side.level = new CNumberBox;
    side.level->setRange(0, kBrightest);
    side.level->setKeyboardTracking(false);  // on the way to another number, 0 would switch it off

    // The side is appended to the prefix, which gives "by time end" or "daily start"; the field
    // for the single time has no prefix and is just "start" or "end".
    const std::pair<QWidget *, const char *> names[] = {{side.time, ""},
                                                        {side.daily, "by time "},
                                                        {side.dailyTime, "daily "},
                                                        {side.light, "by light "},
                                                        {side.direction, "light direction "},
                                                        {side.read, "read light "}};
    for (const auto &[part, name] : names) {
        part->setObjectName(QLatin1String(name) + QLatin1String(isStart ? "start" : "end"));
    }
    return side;
}

// The start takes column 0 and the end column 2, with column 1 as the gap. The help button stands
// in column 3 beside both the time and the date row.
QGridLayout *CTimeTriggersWnd::LayOutDates() {
    auto *grid = new QGridLayout;
    for (const Side *side : {&start, &end}) {
        const int column = side->isStart ? 0 : 2;
        QPushButton *calendar = Form::PictureButton(Pic::Calendar, kDateHeight);
        // The picture has no handler of its own. As click() does nothing on a disabled button, it
        // is also without effect whenever ShowTrigger has disabled the date.
        connect(calendar, &QPushButton::clicked, side->date, &QPushButton::click);
        grid->addWidget(side->schedule, 0, column);
        grid->addWidget(side->time, 1, column);
        grid->addLayout(Form::Row({calendar, side->date}), 2, column);
        grid->setColumnStretch(column, 1);
    }
    grid->setColumnMinimumWidth(1, kGap);
    grid->addWidget(SaForm::HelpButton(Help::CalendarDates), 1, 3, 2, 1);
    return grid;
}

// A side takes two columns here, a check box and its value: 0 and 1 for the start, 3 and 4 for the
// end. Column 2 is the gap and column 5 holds the warning and the help.
QGridLayout *CTimeTriggersWnd::LayOutDaily() {
    auto *grid = new QGridLayout;
    for (const Side *side : {&start, &end}) {
        const int column = side->isStart ? 0 : 3;
        grid->addWidget(Heading(side->isStart ? Text::Start : Text::End), 0, column, 1, 2);
        grid->addWidget(side->daily, 1, column);
        grid->addWidget(side->dailyTime, 1, column + 1);
        grid->addWidget(side->light, 2, column);
        grid->addLayout(Form::Row({side->direction, side->level, side->read}), 2, column + 1);
        grid->setColumnStretch(column + 1, 1);
    }
    grid->setColumnMinimumWidth(2, kGap);
    grid->addWidget(nextDayWarning, 1, 5);
    grid->addWidget(SaForm::HelpButton(Help::LightSensor), 2, 5);
    return grid;
}

// Editing

void CTimeTriggersWnd::Edit(const Change &change) {
    // Without a current scene the change is dropped. The editor is kept from one change to the
    // next and replaced as soon as the current scene has another trigger, so a change can't reach
    // the scene edited before.
    if (const SaEntry *scene = session.scenes.Current()) {
        if (!editor || !editor->IsOf(*scene->trigger)) {
            editor.emplace(*scene->trigger);
        }
        change(*scene->trigger, *editor);
        session.SetModified();
    }
}

// The check boxes are connected by clicked, which Qt emits for the user's action but not for
// setChecked, so showing a trigger does not write it back.
void CTimeTriggersWnd::ConnectTimes(const Side &side) {
    const bool isStart = side.isStart;
    connect(side.schedule, &QCheckBox::clicked, this, [this, isStart](bool on) {
        isStart ? SwitchStart(on) : Edit([on](auto &, auto &editor) { editor.SetEnd(on, QDate::currentDate()); });
    });
    connect(side.date, &QPushButton::clicked, this, [this, isStart] { ChooseDate(isStart); });
    // Both fields of a side write the same startTime or endTime. Which of them is in use depends
    // on whether the trigger repeats.
    for (CClockEdit *edit : {side.time, side.dailyTime}) {
        connect(edit, &CClockEdit::timeChanged, this, [this, isStart](const QTime &time) {
            Edit([=](auto &trigger, auto &) { (isStart ? trigger.startTime : trigger.endTime) = time; });
        });
    }
    // The order of start and end is restored when a time has been entered, not at each change on
    // the way. The daily fields are left out: there an end before the start is allowed and brings
    // up nextDayWarning.
    connect(side.time, &CClockEdit::timeEntered, this, [this, isStart] {
        Edit([](auto &, auto &editor) { editor.KeepEndBehindStart(); });
        if (isStart) {
            WarnOfSameStart();
        }
    });
    connect(side.daily, &QCheckBox::clicked, this, [this, isStart](bool on) {
        Edit([=](CSaTimeTrigger &trigger, CCalendarEditor &editor) {
            if (isStart) {
                // The time of day has no flag of its own; it applies when both thresholds are 0.
                // Ticking the box clears both, and unticking it sets both to 500, which ShowDaily
                // then reads as control by light.
                trigger.startLightValue = trigger.stopLightValue = on ? 0 : kFirstThreshold;
            } else {
                editor.SetReleaseTime(on);
            }
        });
    });
}

void CTimeTriggersWnd::ConnectLight(const Side &side) {
    const auto setThreshold = [this, &side](int value) {
        Edit([&](CSaTimeTrigger &trigger, auto &) { trigger.*side.threshold = quint16(value); });
    };
    // Switching off one side leaves the other alone. With 500 at the start and 0 at the end the
    // light still rules; once the start is switched off too, both are 0 and the trigger is back to
    // the time of day.
    connect(side.light, &QCheckBox::clicked, this, [=](bool on) { setThreshold(on ? kFirstThreshold : 0); });
    connect(side.level, qOverload<int>(&QSpinBox::valueChanged), this, setThreshold);
    connect(side.read, &QPushButton::clicked, this, [this, &side] { ReadLight(side); });
    connect(side.direction, &QPushButton::clicked, this, [this, &side] {
        Edit([&](CSaTimeTrigger &trigger, auto &) { trigger.*side.isRising = !(trigger.*side.isRising); });
    });
}

// The picker reports choices through these callbacks and is not given the trigger to write to, so
// its choices go through Edit like the others.
void CTimeTriggersWnd::ConnectDays() {
    connect(repeat, &QCheckBox::clicked, this,
            [this](bool on) { Edit([=](auto &, auto &editor) { editor.SetRepeat(on); }); });
    days->monthChosen = [this](int month, bool on) { Edit([=](auto &, auto &editor) { editor.SetMonth(month, on); }); };
    days->weekDayChosen = [this](int day, bool on) {
        Edit([=](auto &trigger, auto &) { trigger.days[size_t(day)] = on; });
    };
    days->firstDayChosen = [this](int day) {
        // A negative choice is stored as 0. Cast directly, -1 would become 255 in a quint8.
        Edit([=](auto &trigger, auto &) { trigger.dayStart = quint8(std::max(day, 0)); });
    };
    days->lastDayChosen = [this](int day) {
        Edit([=](auto &trigger, auto &) { trigger.dayStop = quint8(std::max(day, 0)); });
    };
}

// A start without a valid date is new: it gets the present moment and is moved until no other
// scene has it. A start that had a date comes back with it, so a clash is reported and not
// resolved by moving it.
void CTimeTriggersWnd::SwitchStart(bool on) {
    bool isNew = false;
    Edit([&](CSaTimeTrigger &trigger, CCalendarEditor &calendar) {
        isNew = on && !trigger.startDate.isValid();
        calendar.SetStart(on, QDateTime::currentDateTime());
        // If the present start and the one an hour later are both taken, two passes leave it two
        // hours on. The loop stays inside the change so that SetModified follows the final start.
        while (isNew && session.scenes.IsStartTaken()) {
            AddOneHour(trigger.startDate, trigger.startTime);
        }
    });
    if (on) {
        session.scenes.PutIntoMemory();
    }
    if (on && !isNew) {  // it starts and ends as before
        WarnOfSameStart();
    }
}

// Needs a current scene, which holds because ShowTrigger enables the date buttons only for a scene
// with a start. Cancelling the dialog changes nothing.
void CTimeTriggersWnd::ChooseDate(bool isStart) {
    const CSaTimeTrigger &shown = *session.scenes.Current()->trigger;
    const std::optional<QDate> date = SaForm::AskDate(isStart ? shown.startDate : shown.endDate, this);
    if (!date) {
        return;
    }
    Edit([&](auto &, auto &editor) { isStart ? editor.SetStartDate(*date) : editor.SetEndDate(*date); });
    if (isStart) {
        WarnOfSameStart();
    }
}

// Not waited for: an arrow of the time field may still be held.
void CTimeTriggersWnd::WarnOfSameStart() {
    if (session.scenes.IsStartTaken()) {
        PostInformation(Translate(Text::Warning), Translate(Text::TriggersAtSameTime));
    }
}

// The answer arrives later, when another scene may be current or this one gone. So the id is kept
// and looked up again, and the value is written to that scene directly, since Edit would change
// whichever is current by then.
void CTimeTriggersWnd::ReadLight(const Side &side) {
    const DeviceRef &record = session.devices.Current();
    if (!CDeviceManager::IsStandAloneDevice(record)) {
        return;
    }
    // No answer leaves the threshold as it was. A reading of 0 is stored as 1 and one of 5000 as
    // 4096.
    const auto take = [this, &side, asked = session.scenes.Current()->id](const std::optional<int> &light) {
        const SaEntry *scene = session.scenes.Find(asked);
        if (light && scene) {
            // In the dark it stays a threshold.
            scene->trigger->*side.threshold = quint16(std::clamp(*light, 1, int(kBrightest)));
            session.SetModified();
        }
    };
    session.devices.Ask(record, ReadLightSensor, this, take);
}

// Showing

void CTimeTriggersWnd::ShowTrigger() {
    // Old interfaces are treated like a missing scene. A default trigger then stands in, so the
    // lines below can read its fields without asking for the scene again.
    const SaEntry *scene = session.devices.AreAllOld() ? nullptr : session.scenes.Current();
    const CSaTimeTrigger trigger = scene ? *scene->trigger : CSaTimeTrigger();
    // The stored flags for repeating and for the end count only together with a start: a trigger
    // with hasEnd but no hasStart is shown without an end.
    const bool repeats = trigger.hasStart && trigger.repeat;
    const bool hasEnd = trigger.hasStart && trigger.hasEnd;

    SaForm::Show(start.schedule, scene, trigger.hasStart);
    // The single time is in use while nothing repeats; for chosen days the daily field takes over.
    SaForm::Show(start.time, trigger.hasStart && !repeats, trigger.startTime);
    start.date->setEnabled(trigger.hasStart);
    start.date->setText(SaForm::DateText(trigger.hasStart ? trigger.startDate : QDate()));
    SaForm::Show(end.schedule, trigger.hasStart, hasEnd);
    SaForm::Show(end.time, hasEnd && !repeats, trigger.endTime);
    end.date->setEnabled(hasEnd);
    end.date->setText(SaForm::DateText(hasEnd ? trigger.endDate : QDate()));
    SaForm::Show(repeat, trigger.hasStart, repeats);
    days->ShowDays(repeats ? &trigger : nullptr);
    ShowDaily(trigger, repeats);
}

// A threshold on either side puts the light in the place of both times.
void CTimeTriggersWnd::ShowDaily(const CSaTimeTrigger &trigger, bool repeats) {
    // Light and time exclude each other. With a threshold of 500 but no light sensor among the
    // devices, isByLight is false and the trigger is shown by time.
    const bool hasSensor = repeats && session.devices.Has(&CDeviceRecord::hasLightSensor);
    const bool isByLight = hasSensor && (trigger.startLightValue != 0 || trigger.stopLightValue != 0);
    const bool isByTime = repeats && !isByLight;
    const bool isReleased = isByTime && trigger.releaseTime;

    start.daily->setEnabled(hasSensor);
    start.daily->setChecked(isByTime);
    SaForm::Show(start.dailyTime, isByTime, trigger.startTime);
    SaForm::Show(end.daily, isByTime, isReleased);
    SaForm::Show(end.dailyTime, isReleased, trigger.endTime);
    // From 22:00 to 06:00 the end falls on the next day. Equal times count as well, hence <= and
    // not <.
    nextDayWarning->setVisible(isReleased && trigger.endTime <= trigger.startTime);

    for (const Side *side : {&start, &end}) {
        // Under control by light one side may still be off, and then shows 0 and the falling
        // picture, whatever direction is stored.
        const bool isOn = isByLight && trigger.*side->threshold != 0;
        const bool isRising = isOn && trigger.*side->isRising;
        SaForm::Show(side->light, hasSensor, isOn);
        SaForm::Show(side->level, isOn, isOn ? trigger.*side->threshold : 0);
        side->direction->setIcon(session.host.Picture(isRising ? SaPic::RisingLight : SaPic::FallingLight));
        side->direction->setEnabled(isOn);
        side->read->setEnabled(isOn);
    }
}

void CTimeTriggersWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawFrame(painter, rect(), Theme().Color(Col::Frame));
}
