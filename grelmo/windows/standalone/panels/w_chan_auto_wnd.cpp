/*
 * Lets the user choose a mode and, for the one without a curve picture, a share of red, green and
 * blue. SetValues() fills the controls and Values() reads them back. ShowValues() brings the
 * display in line with the chosen mode and the boxes after each click, slider move or SetValues().
 * The remembered percentages live in the shares, not in the sliders, since a slider shows 0 while
 * its box is unchecked.
 */
#include "grelmo/windows/standalone/panels/w_chan_auto_wnd.h"

#include <QButtonGroup>

#include "common/widgets/form.h"
#include "common/widgets/sliders/step_slider.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kOkSize = 24, kValueWidth = 40, kSliderWidth = 136, kSliderHeight = 32, kMargin = 6;
// Marks a colour whose box is unchecked, which differs from a checked one with a share of 0.
constexpr int kFullPercent = 100, kUnused = -1;

// The place in the table is both the radio button's id and the mode number in the values, so
// reordering the entries would change what existing values mean.
struct Mode {
    Form::CCaption name;
    SkinPicture curve;  // none for the one with the shares
    int row, column;
};

// By their numbers.
const Mode kModes[] = {{Text::None, Icon76::NoCurve, 0, 0},
                       {Text::WhiteBalance, {}, 1, 0},
                       {Text::Linear, Icon76::LinearCurve, 1, 1},
                       {Text::SemiLinear, Icon76::SemiLinearCurve, 2, 0},
                       {"Exp", Icon76::ExponentialCurve, 2, 1}};

}  // namespace

CWChanAutoWnd::CWChanAutoWnd()
    : okButton(Form::PictureButton(Pic::Ok, kOkSize)),
      modes(new QButtonGroup(this)),
      curve(new QLabel),
      balance(new QWidget) {
    Form::Follow(okButton, [this] { okButton->setToolTip(Translate(Text::Ok)); });
    BuildShares();
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->addLayout(BuildModes());
    column->addStretch(1);
    column->addWidget(balance);
    column->addWidget(curve, 0, Qt::AlignCenter);
    column->addStretch(1);
    column->addWidget(okButton, 0, Qt::AlignRight);
    // ShowValues() uses the checked id as an index, and without a checked button that id is -1.
    // This checks the first mode from the start.
    SetValues({});
}

QLayout *CWChanAutoWnd::BuildModes() {
    auto *grid = new QGridLayout;
    for (const Mode &mode : kModes) {
        QRadioButton *radio = Form::Radio(mode.name);
        // The distance from the start of the table is the id: the third entry, Linear, gets 2.
        modes->addButton(radio, int(&mode - kModes));
        grid->addWidget(radio, mode.row, mode.column);
    }
    // This signal comes from clicks, not from setChecked(), so SetValues() has to call
    // ShowValues() itself.
    connect(modes, &QButtonGroup::idClicked, this, &CWChanAutoWnd::ShowValues);
    return grid;
}

void CWChanAutoWnd::BuildShares() {
    auto *grid = new QGridLayout(balance);
    grid->setContentsMargins({});
    grid->setSpacing(2);
    int row = 0;
    for (const char *name : {"R", "G", "B"}) {
        // The handlers below keep this reference, so it has to point into the member array and not
        // to a local copy.
        Share &share = shares[size_t(row)] = {Form::CheckBox(name), new CHSlider(1), new QLabel};
        share.slider->setObjectName(name);
        share.slider->SetRange(0, kFullPercent);
        share.slider->setMinimumWidth(kSliderWidth);
        share.slider->setFixedHeight(kSliderHeight);
        share.label->setFixedWidth(kValueWidth);
        share.label->setAlignment(Qt::AlignCenter);
        connect(share.box, &QCheckBox::clicked, this, &CWChanAutoWnd::ShowValues);
        connect(share.slider, &CHSlider::sliderMoved, this, [this, &share](int percent) {
            share.percent = percent;
            ShowValues();
        });
        grid->addWidget(share.box, row, 0);
        grid->addWidget(share.slider, row, 1);
        grid->addWidget(share.label, row++, 2);
    }
}

void CWChanAutoWnd::SetValues(const Automation &values) {
    // A mode number that no button has falls back to the first mode.
    QAbstractButton *radio = modes->button(values.mode);
    (radio ? radio : modes->button(0))->setChecked(true);
    for (size_t i = 0; i < shares.size(); ++i) {
        // Values of 30, -1 and 0 give a checked box with 30, an unchecked one, and a checked one
        // with 0. Values() returns the same three.
        shares[i].box->setChecked(values.values[i] >= 0);
        shares[i].percent = std::max(values.values[i], 0);
    }
    ShowValues();
}

CWChanAutoWnd::Automation CWChanAutoWnd::Values() const {
    Automation values;
    values.mode = modes->checkedId();
    for (size_t i = 0; i < shares.size(); ++i) {
        values.values[i] = shares[i].box->isChecked() ? shares[i].percent : kUnused;
    }
    return values;
}

void CWChanAutoWnd::ShowValues() {
    const SkinPicture picture = kModes[modes->checkedId()].curve;
    curve->setPixmap(CSkinManager::Picture(picture));
    curve->setHidden(!picture);
    balance->setHidden(bool(picture));
    for (const Share &share : shares) {
        // Unchecking a box at 40 shows 0 % and disables the slider, but the share keeps its 40 for
        // when the box is checked again.
        const int percent = share.box->isChecked() ? share.percent : 0;
        share.slider->setEnabled(share.box->isChecked());
        share.slider->SetValue(percent);
        share.label->setText(QStringLiteral("%1 %").arg(percent));
    }
}
