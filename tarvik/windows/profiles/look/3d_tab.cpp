/*
 * Keeps a set of controls in step with one profile through a list of loader functions. The
 * constructor builds every row once; each helper that makes a control also appends a loader that
 * puts the profile's value in it, and connects its signal to a write through the host. Load works
 * out the settings of the current model and runs the loaders in the order in which they were
 * added, so each row is shown or hidden and filled on the same pass. The flag isLoading is set
 * meanwhile, which stops Store from writing the loaded values back.
 */
#include "tarvik/windows/profiles/look/3d_tab.h"

#include <QButtonGroup>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QRadioButton>
#include <QScopedValueRollback>

#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/theme_icon.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/profiles/profile_host.h"
#include "tarvik/widgets/colors/color_viewer.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/intensity_viewer.h"
#include "tarvik/windows/profiles/look/3d_viewer.h"
#include "tarvik/windows/profiles/look/beam_viewer.h"

namespace {

using S = ModelSettings;
using P = ProfileProperties;

// Limits of the controls, not of the profile: a stored value outside them is shown as the nearest
// limit, and stays as it is until the user moves the control.
constexpr int kWidestOpening = 60, kHighestIntensity = 10, kLargestCentimetres = 200;
constexpr int kLeastAmplitude = 90, kMostAmplitude = 720;
constexpr int kSwatchesWidth = 150;
// The numbers are both the ids of the radio buttons and the values stored in the profile's dim, so
// they must keep their order.
enum SizeClass { kSmall, kMedium, kBig };

QLabel *NewTimesSign() {
    auto *label = new QLabel(QStringLiteral("x"));
    label->setAlignment(Qt::AlignCenter);
    label->setMinimumWidth(12);
    label->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    return label;
}

}  // namespace

// The grid starts without a parent and gets its owner when addLayout puts it in the outer row. The
// rows appear in the order of the Add calls, because each takes the next free grid row.
C3DTab::C3DTab(CProfileHost &editor, QWidget *parent)
    : QWidget(parent), host(editor), grid(new QGridLayout), viewer(new C3DViewer(this)) {
    grid->setVerticalSpacing(2);
    grid->setHorizontalSpacing(4);
    grid->setColumnStretch(1, 1);
    AddBeamRows();
    AddBeamNumberRow();
    AddSizeRows();
    AddMovementRows();
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(2, 2, 2, 2);
    row->setSpacing(4);
    row->addLayout(grid, 1);
    row->setAlignment(grid, Qt::AlignVCenter);
    row->addWidget(viewer);
    connect(viewer, &QAbstractButton::clicked, this, &C3DTab::ChooseModel);
}

void C3DTab::Load() {
    // While this is true Store returns at once. The rollback object restores the former value on
    // each way out of the method.
    const QScopedValueRollback loading(isLoading, true);
    // Worked out once per load, so that all loaders decide on the same settings.
    const ModelSettings model = GetModelSettings(host.Profile());
    for (const Loader &load : loaders) {
        load(host.Profile(), model);
    }
    viewer->SetPicture(host.Profile().object3D);
}

// Offers the models of the profile's fixture type, but only when there are at least two to choose
// from. ForChange is called after the dialog has been accepted, so a cancelled choice leaves the
// profile alone. ApplyModel can change other values along with the picture, hence the full Load
// afterwards.
void C3DTab::ChooseModel() {
    C3DBrowser browser(GetModelFolder(host.Profile().fixtType), this);
    if (browser.Count() > 1 && browser.exec() == QDialog::Accepted) {
        ApplyModel(host.ForChange(), browser.GetSelectedName());
        Load();
    }
}

// --- The rows

QWidget *C3DTab::ShownFor(int settings, QWidget *widget) {
    // The parent is set before a loader can call setVisible(true), since a widget without one
    // would open as a window of its own. A layout may move it to another parent later; the loader
    // holds the pointer and still works.
    widget->setParent(this);
    // One common bit is enough. With settings Opening and Pan, 1 + 8 = 9, a Pan row gives 9 & 8 =
    // 8 and is shown, while a Tilt row gives 9 & 16 = 0 and is hidden.
    loaders.push_back([=](const CProfile &, const S &model) { widget->setVisible(model.settings & settings); });
    return widget;
}

// Caption and controls get separate loaders with the same mask, so they come and go together. The
// controls sit in one box, which lets a single setVisible hide them all, whatever their own
// visibility is.
void C3DTab::AddRow(int settings, const Form::CCaption &caption, std::initializer_list<QWidget *> controls) {
    auto *box = new QWidget(this);
    box->setLayout(Form::Row(controls));
    box->layout()->setSpacing(4);
    // Read before either widget is added: the first addWidget raises rowCount, and the controls
    // would land one row below their caption.
    const int row = grid->rowCount();
    grid->addWidget(ShownFor(settings, Form::Label(caption)), row, 0);
    grid->addWidget(ShownFor(settings, box), row, 1);
}

void C3DTab::AddBeamRows() {
    auto *cone = new CBeamViewer(this);
    AddRow(S::Opening, Text::BeamOpening,
           {NewSlider(&P::beamOpening, 0, kWidestOpening, [cone](int value) { cone->SetOpening(value); }), cone});

    auto *swatches = new CColorViewer(this);
    swatches->setMinimumWidth(kSwatchesWidth);
    AddRow(S::Color, Text::Color, {swatches});
    // The colour has its own loader and its own write, because Store and the helpers around it
    // handle int members only.
    loaders.push_back([swatches](const CProfile &profile, const S &) { swatches->SelectColor(profile.beamClr); });
    connect(swatches, &CColorViewer::colorChosen, this,
            [this](const QColor &color) { host.ForChange().beamClr = color; });

    auto *glow = new CIntensityViewer(this);
    AddRow(S::Intensity, Text::Intensity,
           {NewSlider(&P::intensity, 1, kHighestIntensity, [glow](int value) { glow->SetIntensity(value); }), glow});
}

// This row has no bit in the settings, so it can't go through AddRow. The lists of choices decide
// instead: with beamsAcross filled and beamsDown empty, the label and the first list show, and the
// sign and the second list are hidden.
void C3DTab::AddBeamNumberRow() {
    QLabel *label = Form::Label(Text::BeamCount), *sign = NewTimesSign();
    const int row = grid->rowCount();
    grid->addWidget(label, row, 0);
    grid->addLayout(Form::Row({NewNumberList(&P::beamNumber, &S::beamsAcross), sign,
                               NewNumberList(&P::beamNumberY, &S::beamsDown), nullptr}),
                    row, 1);
    loaders.push_back([=](const CProfile &, const S &model) {
        label->setVisible(!model.beamsAcross.empty());
        sign->setVisible(!model.beamsDown.empty());
    });
}

void C3DTab::AddSizeRows() {
    auto *classes = new QButtonGroup(this);
    classes->addButton(Form::Radio(Text::Small), kSmall);
    classes->addButton(Form::Radio(Text::Medium), kMedium);
    classes->addButton(Form::Radio(Text::Big), kBig);
    // The medium button is wrapped in ShownFor on its own, so a model can offer small and big
    // without it while the row stays visible.
    AddRow(S::SmallOrBig, Text::Dimensions,
           {classes->button(kSmall), ShownFor(S::Medium, classes->button(kMedium)), classes->button(kBig), nullptr});
    loaders.push_back([classes](const CProfile &profile, const S &) {
        // Values other than 0 and 1 count as big, so one button is checked for whatever number the
        // profile holds. Checking it here emits no idClicked, which comes from clicks only.
        classes->button(profile.dim == kSmall || profile.dim == kMedium ? profile.dim : kBig)->setChecked(true);
    });
    connect(classes, &QButtonGroup::idClicked, this, [this](int size) { Store(&P::dim, size); });

    const auto box = [this](Number number) { return NewSpinBox(number, 1, kLargestCentimetres); };
    AddRow(S::Centimetres,
           [] { return QString(Translate(Text::Dimensions) + '\n' + Translate(Text::WidthHeightDepth)); },
           {box(&P::sizeX), NewTimesSign(), box(&P::sizeY), NewTimesSign(), box(&P::sizeZ)});
}

void C3DTab::AddMovementRows() {
    auto *upright = new QRadioButton(this), *turned = new QRadioButton(this);
    Form::Follow(this, [=] {
        upright->setIcon(CSkinManager::Picture(Icon16::UprightFixture));
        turned->setIcon(CSkinManager::Picture(Icon16::TurnedFixture));
    });
    AddRow(S::Pan, Text::Rotation, {upright, turned, nullptr});
    // Zero means upright, anything else turned.
    loaders.push_back(
        [=](const CProfile &profile, const S &) { (profile.panTiltRot ? turned : upright)->setChecked(true); });
    for (QRadioButton *radio : {upright, turned}) {
        OfferTip(radio, Text::Rotation);
        // Both buttons run the same code and read the state of the turned one, which is already up
        // to date when clicked is emitted. Loading uses setChecked, which doesn't emit clicked, so
        // no test of isLoading is needed.
        connect(radio, &QRadioButton::clicked, this, [=] { host.ForChange().panTiltRot = turned->isChecked(); });
    }

    // Builds the row of one axis: its amplitude in a number box and its time in a time edit, both
    // under the same setting bit. The captions capture the name by value because they outlive this
    // call.
    const auto addAxis = [this](int setting, const QString &name, Number amplitude, Number time) {
        QLabel *speed = Form::Label([name] { return QString(Translate(Text::Speed) + ' ' + name); });
        // Measured with "Pan" for both axes, so the two speed labels get the same minimum width
        // and the time edits below each other line up.
        speed->setMinimumWidth(speed->fontMetrics().horizontalAdvance(Translate(Text::Speed) + " Pan :"));
        AddRow(setting, [name] { return Translate(Text::AxisAmplitude).arg(name); },
               {NewSpinBox(amplitude, kLeastAmplitude, kMostAmplitude), speed, NewTimeEdit(time)});
    };
    addAxis(S::Pan, QStringLiteral("Pan"), &P::ampliPan, &P::timePan);
    addAxis(S::Tilt, QStringLiteral("Tilt"), &P::ampliTilt, &P::timeTilt);
}

// --- The controls

void C3DTab::Store(Number number, int value) {
    // The way by which sliders, number boxes, lists and size buttons write. ForChange is called
    // only for a value that differs, so choosing the present value again doesn't count as a
    // change.
    if (!isLoading && host.Profile().*number != value) {
        host.ForChange().*number = value;
    }
}

QWidget *C3DTab::NewSlider(Number number, int minimum, int maximum, const std::function<void(int)> &preview) {
    auto *slider = new CVNSlider(Qt::Horizontal, this);
    slider->setRange(minimum, maximum);
    loaders.push_back([=](const CProfile &profile, const S &) {
        // setValue emits nothing when the slider already has the value, so the preview is called
        // here as well. It gets the slider's value rather than the profile's: an opening of 75 is
        // shown as 60 by both, while the profile keeps 75.
        slider->setValue(profile.*number);
        preview(slider->value());
    });
    connect(slider, &QSlider::valueChanged, this, [=](int value) {
        // Outside the test in Store, so the preview follows the slider during loading too.
        preview(value);
        Store(number, value);
    });
    return slider;
}

QWidget *C3DTab::NewSpinBox(Number number, int minimum, int maximum) {
    auto *box = new CNumberBox(this);
    box->setRange(minimum, maximum);
    loaders.push_back([=](const CProfile &profile, const S &) { box->setValue(profile.*number); });
    connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [=](int value) { Store(number, value); });
    return box;
}

// The profile holds milliseconds and the control a time of day, so the value is counted from
// midnight: 1500 becomes 0:00:01.500, and GetMSecs gives the number to store.
QWidget *C3DTab::NewTimeEdit(Number number) {
    auto *edit = new CTimeEdit(this);
    loaders.push_back(
        [=](const CProfile &profile, const S &) { edit->SetTime(QTime(0, 0).addMSecs(profile.*number)); });
    connect(edit, &CClockEdit::timeChanged, this, [=] { Store(number, edit->GetMSecs()); });
    return edit;
}

QWidget *C3DTab::NewNumberList(Number number, std::vector<int> ModelSettings::*choices) {
    auto *list = new QComboBox(this);
    loaders.push_back([=](const CProfile &profile, const S &model) {
        // The choices belong to the model, so the entries are made anew on each load.
        list->clear();
        for (const int choice : model.*choices) {
            list->addItem(QString::number(choice));
        }
        // Matched by text, not by position: with choices 1, 4 and 8, a stored 4 selects the second
        // entry. A number that isn't among them leaves the first entry showing, without changing
        // the profile.
        list->setCurrentText(QString::number(profile.*number));
        list->setVisible(list->count() > 0);
    });
    Form::OnChosen(list, this, [=](int) { Store(number, list->currentText().toInt()); });
    return list;
}
