/*
 * Shows the date, time and summer time kept in the current interface's config and exchanges them
 * with the interface itself. Edits of the controls change just the config; SendClock is what
 * writes them out, and SendCurrentTime fills in the present moment before calling it. Writing and
 * calibrating go through Ask, which takes the work to do with the link and a callback for the
 * result. Calibrating takes two such requests, one to read the steps and one to write them, with a
 * dialog in between.
 */
#include "common/windows/standalone/tabs/sa_device_clock_tab.h"

#include <QTimer>

#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_commands.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/tabs/rtc_calib_dlg.h"
#include "common/windows/standalone/tabs/summer_dates_dlg.h"

namespace {

constexpr int kRowHeight = 32, kTimeWidth = 200;

bool TakesSummerDates(const CDeviceRecord &record) {
    constexpr int kFirstType = 12, kTriggerBoxType = 16;
    return record.typeCode == kTriggerBoxType ? IsFirmwareAtLeast(record, 2, 1, 0, 4) : record.typeCode >= kFirstType;
}

void TellFailure(Text text) {
    PostInformation(Translate(Text::Clock), Translate(text));
}

}  // namespace

CSaDeviceClockTab::CSaDeviceClockTab(CSaSession &edited)
    : session(edited),
      time(new CHMSTimeEdit),
      date(Form::Button("...")),
      summerTime(Form::CheckBox(Text::SummerWinterTime)) {
    QPushButton *read = SaForm::PictureButton(session.host, SaPic::ReadClock, kRowHeight);
    QPushButton *calendar = Form::PictureButton(Pic::Calendar, kRowHeight);
    QPushButton *send = Form::Button(Text::Update), *sendCurrent = Form::Button(Text::SetCurrentDateAndTime);
    QPushButton *calibrate = Form::Button(Text::Calibration), *summerDates = Form::Button(Text::Select);
    Form::Follow(read, [read] { read->setToolTip(Translate(Text::Update)); });
    // ShowClock disables these without an open interface. The calendar picture needs no place
    // here, as it merely clicks the date button and does nothing while that is disabled.
    needingClock = {date, send, sendCurrent, calibrate};
    time->setMinimumWidth(kTimeWidth);
    for (QPushButton *button : {date, send, sendCurrent, calibrate, summerDates}) {
        button->setFixedHeight(kRowHeight);
    }

    auto *grid = new QGridLayout;
    grid->setSpacing(6);
    grid->addWidget(read, 0, 0);
    grid->addWidget(Form::Label(Text::Time), 0, 1);
    grid->addWidget(time, 0, 2);
    grid->addWidget(send, 0, 3);
    grid->addWidget(calibrate, 0, 4);
    grid->addWidget(calendar, 1, 0);
    grid->addWidget(date, 1, 1, 1, 2);
    grid->addWidget(sendCurrent, 1, 3, 1, 2);
    grid->addWidget(SaForm::PictureButton(session.host, SaPic::SummerTime, kRowHeight), 2, 0);
    grid->addWidget(summerTime, 2, 1, 1, 2);
    grid->addWidget(summerDates, 2, 3, 1, 2);
    SaForm::Centre(this, grid);

    CSaDevices &devices = session.devices;
    connect(read, &QPushButton::clicked, this, [&devices] { devices.ReadClock(); });
    connect(time, &CClockEdit::timeChanged, this, [&devices](const QTime &set) { devices.Config().deviceTime = set; });
    connect(summerTime, &QCheckBox::clicked, this, [&devices](bool on) { devices.Config().summerTime = on; });
    connect(calendar, &QPushButton::clicked, date, &QPushButton::click);
    connect(date, &QPushButton::clicked, this, &CSaDeviceClockTab::ChooseDate);
    connect(send, &QPushButton::clicked, this, &CSaDeviceClockTab::SendClock);
    connect(sendCurrent, &QPushButton::clicked, this, &CSaDeviceClockTab::SendCurrentTime);
    connect(calibrate, &QPushButton::clicked, this, &CSaDeviceClockTab::ReadCalibration);
    connect(summerDates, &QPushButton::clicked, this, &CSaDeviceClockTab::EditSummerDates);
    session.Follow(this, [this] { ShowClock(); });
}

void CSaDeviceClockTab::ShowClock() {
    CSaDevices &devices = session.devices;
    const CSaConfig &config = devices.Config();
    // The order matters: Current() is tested before it is dereferenced. Summer time below asks
    // just for settings, so it can be changed while the interface is not open.
    const bool hasClock = devices.Current() && devices.Current()->IsOpen() && devices.HasSettings();
    for (QWidget *control : needingClock) {
        control->setEnabled(hasClock);
    }
    SaForm::Show(time, hasClock, config.deviceTime);
    date->setText(SaForm::DateText(hasClock ? config.deviceDate : QDate()));
    SaForm::Show(summerTime, devices.HasSettings(), config.summerTime);
}

void CSaDeviceClockTab::ChooseDate() {
    // The record is held while the dialog is open, so the date goes to the interface it was asked
    // for even if another has become current.
    const DeviceRef record = session.devices.Current();
    if (const std::optional<QDate> chosen = SaForm::AskDate(record->saConfig.deviceDate, this)) {
        record->saConfig.deviceDate = *chosen;
        ShowClock();
    }
}

void CSaDeviceClockTab::SendCurrentTime() {
    // Date and time come from one reading of the clock; two readings around midnight could pair
    // the old date with the new time. Both must be in the config before SendClock, which reads
    // them from there.
    const QDateTime now = QDateTime::currentDateTime();
    session.devices.Config().deviceDate = now.date();
    session.devices.Config().deviceTime = now.time();
    ShowClock();
    SendClock();
}

void CSaDeviceClockTab::SendClock() {
    const DeviceRef record = session.devices.Current();
    const CSaConfig &config = record->saConfig;
    const SaClock clock{config.deviceDate, config.deviceTime};
    // An empty encoding means that this interface can't hold the date. That is told before
    // anything is sent.
    if (EncodeSaClock(record->featureLevel, clock).isEmpty()) {
        TellFailure(Text::ClockDateNotHeld);
        return;
    }
    // Everything is captured by value, so later edits don't alter what is being written. The
    // summer dates go first, and if they fail the clock is not written and the whole counts as
    // failed.
    const auto send = [model = SaModel(*record), clock, withDates = TakesSummerDates(*record),
                       isSummerTime = config.summerTime, dates = session.devices.summerDates](CDeviceLink &link) {
        return (!withDates || WriteSaSummerDates(link, model, isSummerTime, dates)) &&
               WriteSaDateTime(link, model, clock);
    };
    // Keeps a second request from being started here before the first has answered. The tab is
    // enabled again on failure too, ahead of the message.
    setEnabled(false);
    session.devices.Ask(record, send, this, [this](bool isSent) {
        setEnabled(true);
        if (!isSent) {
            TellFailure(Text::WritingClockFailed);
        }
    });
}

void CSaDeviceClockTab::ReadCalibration() {
    const DeviceRef record = session.devices.Current();
    setEnabled(false);
    session.devices.Ask(record, ReadRtcCalibration, this, [this, record](const std::optional<int> &steps) {
        setEnabled(true);
        if (!steps) {
            // The steps are dropped if the user has meanwhile left the tab or chosen another
            // interface, as the dialog would then be about the wrong one.
            TellFailure(Text::ReadingCalibrationFailed);
        } else if (isVisible() && record == session.devices.Current()) {
            // Not from here: the interface gets no levels until this returns.
            QTimer::singleShot(0, this, [this, steps] { Calibrate(*steps); });
        }
    });
}

void CSaDeviceClockTab::Calibrate(int steps) {
    const DeviceRef record = session.devices.Current();
    CRtcCalibDlg dialog(session.host, steps, this);
    if (!SaForm::Run(dialog)) {
        return;
    }
    // The value is copied out of the dialog, which is gone once this method returns.
    const auto send = [value = dialog.Steps()](CDeviceLink &link) { return WriteRtcCalibration(link, value); };
    session.devices.Ask(record, send, this, [](bool isSent) {
        if (!isSent) {
            TellFailure(Text::WritingCalibrationFailed);
        }
    });
}

// The dates belong to the session's devices and not to one record. They are just stored here and
// go out with the next SendClock to an interface that takes them.
void CSaDeviceClockTab::EditSummerDates() {
    if (!session.devices.HasSettings()) {
        return;
    }
    CSummerDatesDlg dialog(session.devices.summerDates, session.host.DefaultSummerDates(), this);
    if (SaForm::Run(dialog)) {
        session.devices.summerDates = dialog.Dates();
    }
}
