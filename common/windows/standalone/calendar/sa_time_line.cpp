/*
 * Puts a panel with zoom buttons and date boxes beside a time scale that has one row for each area
 * below it. The scale holds the period: Zoom and TakeDate just write to it, and its changed signal
 * leads back to ShowPeriod, which sets buttons, boxes and text. The rows are given the same scale
 * and so follow the same period.
 */
#include "common/windows/standalone/calendar/sa_time_line.h"

#include <QRegularExpression>

#include "common/widgets/frame.h"
#include "common/widgets/numbers/number_box.h"
#include "common/windows/standalone/calendar/sa_time_line_ctrl.h"
#include "common/windows/standalone/calendar/sa_time_scale_ctrl.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kMostHeight = 200, kMargin = 4, kZoomIconSize = 24;
constexpr QSize kZoomButtonSize(77, 34);
constexpr int kFirstYear = 2000, kLastYear = 2100, kMonths = 12;

QPushButton *NewZoomButton(const SaHost &host, SaPic picture) {
    QPushButton *button = SaForm::PictureButton(host, picture, kZoomIconSize);
    button->setFlat(false);
    button->setFixedSize(kZoomButtonSize);
    return button;
}

/// In the order of the user's language.
QString DateInWords(const QDate &date) {
    const QLocale locale;
    if (locale.language() == QLocale::English) {
        return locale.toString(date, QStringLiteral("d MMMM yyyy"));
    }
    // Takes out the day of the week together with the comma and spaces around it: "dddd, d MMMM
    // yyyy" becomes "d MMMM yyyy".
    static const QRegularExpression weekDay(",? *dddd,? *");
    return locale.toString(date, locale.dateFormat(QLocale::LongFormat).remove(weekDay));
}

}  // namespace

CSaTimeLine::CSaTimeLine(CSaSession &session)
    : scale(new CSaTimeScaleCtrl),
      zoomIn(NewZoomButton(session.host, SaPic::ZoomIn)),
      zoomOut(NewZoomButton(session.host, SaPic::ZoomOut)),
      day(new CNumberBox),
      month(new CNumberBox),
      year(new CNumberBox),
      dateText(new QLabel) {
    setMaximumHeight(kMostHeight);
    auto *rows = new QVBoxLayout;
    rows->setSpacing(0);
    rows->addWidget(scale);
    auto *all = new QHBoxLayout(this);
    all->setContentsMargins(1, 1, 1, 1);
    all->setSpacing(2);
    all->addLayout(LayOutPanel());
    all->addLayout(rows, 1);
    // Rows for the highest number of areas exist from the start; with two area ends, those from
    // index 2 on are hidden.
    for (int area = 0; area < kSaAreas; ++area) {
        auto *row = new CSaTimeLineCtrl(session, area, *scale);
        rows->addWidget(row, 1);
        session.Follow(row, [&session, row, area] { row->setHidden(area >= int(session.host.AreaEnds().size())); });
    }

    day->setObjectName("day");
    month->setObjectName("month");
    year->setObjectName("year");
    month->setRange(1, kMonths);
    year->setRange(kFirstYear, kLastYear);
    // The scale set its date in its own constructor, before anyone could listen, so the first
    // display has to be asked for.
    ShowPeriod();
    connect(scale, &CSaTimeScaleCtrl::changed, this, &CSaTimeLine::ShowPeriod);
    connect(zoomIn, &QPushButton::clicked, this, [this] { Zoom(-1); });
    connect(zoomOut, &QPushButton::clicked, this, [this] { Zoom(1); });
    // Connected last, since setRange and the first ShowPeriod can move the values, and TakeDate
    // would then write half-set boxes into the scale.
    for (QSpinBox *box : {day, month, year}) {
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, &CSaTimeLine::TakeDate);
    }
}

QLayout *CSaTimeLine::LayOutPanel() {
    dateText->setAlignment(Qt::AlignCenter);
    QHBoxLayout *boxes = Form::Row({day, month, year});
    boxes->setSpacing(0);
    auto *date = new QVBoxLayout;
    date->addLayout(boxes);
    date->addWidget(dateText);

    auto *panel = new QVBoxLayout;
    panel->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    panel->addLayout(Form::Row({zoomOut, zoomIn}));
    panel->addWidget(Form::Group(Text::CurrentDate, date));
    return panel;
}

void CSaTimeLine::Zoom(int by) {
    // The sum isn't checked. It stays within Day, Month and Year because ShowPeriod disables the
    // button that would leave them.
    scale->SetView(SaPeriod::View(scale->Period().view + by));
}

void CSaTimeLine::TakeDate() {
    const QDate first(year->value(), month->value(), 1);
    // The day box may still hold a day that the new month lacks: 31 with February 2023 adds 27
    // days to the 1st and gives the 28th.
    scale->SetDate(first.addDays(std::min(day->value(), first.daysInMonth()) - 1));
}

void CSaTimeLine::ShowPeriod() {
    const auto &[view, date] = scale->Period();
    zoomIn->setEnabled(view != SaPeriod::Day);
    zoomOut->setEnabled(view != SaPeriod::Year);
    // A shorter month lowers the value of the box. On the way from 31 January to 10 February, its
    // signal would have TakeDate read a month box that still says January, and set the scale back
    // to 28 January.
    const QSignalBlocker quiet(day);
    day->setRange(1, date.daysInMonth());
    SaForm::Show(day, view == SaPeriod::Day, date.day());
    SaForm::Show(month, view != SaPeriod::Year, date.month());
    SaForm::Show(year, true, date.year());
    dateText->setText(DateInWords(date));
}

void CSaTimeLine::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawFrame(painter, rect(), Theme().Color(Col::Frame));
    // Lies in the gap of two pixels that the layout leaves between panel and scale.
    painter.fillRect(scale->x() - 1, 0, 1, height(), Theme().Color(Col::Frame));
}
