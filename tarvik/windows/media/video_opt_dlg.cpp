/*
 * Lets the user set how often video recording samples and when it stops by itself. The constructor
 * fills the fields from the stored options, and only accept writes them back, so leaving the
 * dialog otherwise changes nothing. The limits by time and by steps are two alike rows from
 * AddLimit; checking one unchecks the other, and both may be off.
 */
#include "tarvik/windows/media/video_opt_dlg.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"

namespace {

constexpr std::pair<const char *, int> kPeriods[] = {
    {"40 ms", 40}, {"100 ms", 100}, {"200 ms", 200}, {"500 ms", 500}, {"1 s", 1000}};
constexpr int kMostSeconds = 600, kMostSteps = 1000, kLimitStep = 10;

}  // namespace

CVideoOptDlg::CVideoOptDlg(QWidget *parent) : CEntryDlg(Translate(Text::Options), parent), period(new QComboBox(this)) {
    // A title without the usual buttons of a window.
    setWindowFlags(Qt::Tool | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    const auto &settings = GetOptions()->videoRecording;
    for (const auto &[text, ms] : kPeriods) {
        period->addItem(text, ms);
    }
    // A stored period that is not in the list gives -1 and so falls back to the first entry: 300
    // would show as 40 ms.
    period->setCurrentIndex(qMax(0, period->findData(settings.period)));

    auto *grid = new QGridLayout;
    Content().addLayout(grid);
    Content().addStretch();
    grid->addWidget(new QLabel(Translate(Text::SampleFrequency) + " :"), 0, 0, Qt::AlignRight);
    grid->addWidget(period, 0, 1);
    time = AddLimit(*grid, settings.stopAfterTime, settings.seconds, kMostSeconds, "s");
    steps = AddLimit(*grid, settings.stopAfterCount, settings.count, kMostSteps, Translate(Text::Steps));
    time.on->setObjectName("stops after time");
    steps.value->setObjectName("most steps");

    for (const auto &[one, other] : {std::pair(time.on, steps.on), std::pair(steps.on, time.on)}) {
        // Unchecking the other box fires its own toggled signal with false, which ends here, so
        // the two do not answer each other endlessly.
        connect(one, &QCheckBox::toggled, this, [other = other](bool on) {
            if (on) {
                other->setChecked(false);
            }
        });
    }
}

CVideoOptDlg::Limit CVideoOptDlg::AddLimit(QGridLayout &grid, bool isOn, int value, int most, const QString &unit) {
    const Limit limit{new QCheckBox(Translate(Text::StopRecordingAfter) + " :", this), new CNumberBox(this)};
    limit.on->setChecked(isOn);
    limit.value->setRange(0, most);
    limit.value->setSingleStep(kLimitStep);
    limit.value->setSuffix(" " + unit);
    limit.value->setValue(value);
    // Set by hand, since the connection below only reports later changes.
    limit.value->setEnabled(isOn);
    connect(limit.on, &QCheckBox::toggled, limit.value, &QWidget::setEnabled);
    // The period fills row 0, so the two limits get rows 1 and 2.
    const int row = grid.rowCount();
    grid.addWidget(limit.on, row, 0, Qt::AlignRight);
    grid.addWidget(limit.value, row, 1);
    return limit;
}

// The numbers are stored even for a limit that is off, so they reappear when the dialog is next
// opened.
void CVideoOptDlg::accept() {
    auto &settings = GetOptions()->videoRecording;
    settings.period = period->currentData().toInt();
    settings.stopAfterTime = time.on->isChecked();
    settings.seconds = time.value->value();
    settings.stopAfterCount = steps.on->isChecked();
    settings.count = steps.value->value();
    CEntryDlg::accept();
}
