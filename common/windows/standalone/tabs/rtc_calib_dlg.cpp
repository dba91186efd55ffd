/*
 * Lets the user step a clock correction up and down and shows it as milliseconds a day; the caller
 * reads Steps() once the dialog has been accepted.
 */
#include "common/windows/standalone/tabs/rtc_calib_dlg.h"

#include "common/windows/standalone/sa_form.h"

namespace {

constexpr int kMostSteps = 31;
constexpr int kFasterStepMs = 350, kSlowerStepMs = 175;  // a day
constexpr int kButtonSize = 24, kLabelWidth = 160;

}  // namespace

CRtcCalibDlg::CRtcCalibDlg(const SaHost &host, int first, QWidget *parent)
    : QDialog(parent, Qt::Tool), label(new QLabel) {
    setWindowTitle(Translate(Text::Calibration));
    QPushButton *minus = SaForm::PictureButton(host, SaPic::Minus, kButtonSize);
    QPushButton *plus = SaForm::PictureButton(host, SaPic::Plus, kButtonSize);
    minus->setToolTip(QStringLiteral("−"));
    plus->setToolTip(QStringLiteral("+"));
    connect(minus, &QPushButton::pressed, this, [this] { SetSteps(steps - 1); });
    connect(plus, &QPushButton::pressed, this, [this] { SetSteps(steps + 1); });
    label->setAlignment(Qt::AlignCenter);
    label->setMinimumWidth(kLabelWidth);

    auto *column = new QVBoxLayout(this);
    column->addLayout(Form::Row({minus, label, plus}));
    column->addWidget(SaForm::OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
    // Also brings a first value from outside into the range and fills the label.
    SetSteps(first);
}

// The buttons may ask for one step too many: 32 becomes 31. A step down counts half of a step up,
// so 2 shows +700 and -2 shows -350.
void CRtcCalibDlg::SetSteps(int wanted) {
    steps = std::clamp(wanted, -kMostSteps, kMostSteps);
    label->setText(QString::asprintf("%+d ", steps * (steps < 0 ? kSlowerStepMs : kFasterStepMs)) +
                   Translate(Text::MsPerDay));
}
