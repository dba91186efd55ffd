#include "tarvik/windows/scenes/record_dmx_dlg.h"

#include "common/devices/device_manager.h"
#include "common/widgets/numbers/number_box.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/engine/recorded_steps.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr std::pair<const char *, int> kPeriods[] = {{"40 ms", 40},   {"100 ms", 100}, {"200 ms", 200}, {"500 ms", 500},
                                                     {"1 s", 1000},   {"2 s", 2000},   {"5 s", 5000},   {"10 s", 10000},
                                                     {"20 s", 20000}, {"1 mn", 60000}};
constexpr int kMostSeconds = 600, kMostSteps = 1000, kLimitStep = 10;
constexpr int kButtonSize = 40, kIconSize = 32;

ShowContent &Show() {
    return GetShow()->Content();
}

QVector<int> RecordableUniverses() {
    const std::optional<DeskEngine> engine = GetMainWnd().Engine();
    const QList<DeviceRef> interfaces = engine ? engine->devices.OpenList() : QList<DeviceRef>();
    QVector<int> universes;
    for (const auto &range : MakeRecordPlan(*GetOptions(), interfaces, GetShow()->UniverseCount()).ranges) {
        universes += range.universe;
    }
    return universes;
}

void DropRecording() {
    if (!Show().recordScene) {
        return;
    }
    for (const auto &page : Show().pages) {
        page->DropScene(*Show().recordScene);
    }
    Show().recordScene.reset();
}

}  // namespace

CRecordDmxDlg::CRecordDmxDlg(QWidget *parent)
    : CEntryDlg(Translate(Text::DmxRecording), parent), universes(RecordableUniverses()), period(new QComboBox(this)) {
    setWindowFlags(Qt::Tool | Qt::WindowTitleHint | Qt::CustomizeWindowHint);
    DropRecording();
    const auto &settings = GetOptions()->dmxRecording;
    for (const auto &[name, ms] : kPeriods) {
        period->addItem(QLatin1String(name), ms);
    }
    period->setCurrentIndex(std::max(period->findData(settings.period), 0));
    asFade = Form::Radio(Text::FadeTime);
    QRadioButton *asHold = Form::Radio(Text::HoldTime);
    (settings.timeAsFade ? asFade : asHold)->setChecked(true);
    waitsForChange = Form::CheckBox(Text::RecordOnLevelChange, settings.waitFirstChange);

    auto *grid = new QGridLayout;
    Form::AddRow(grid, Text::SampleFrequency, period);
    for (QWidget *row : std::initializer_list<QWidget *>{
             NewRangeGroup(), Form::Group(Text::GenerateStepsWith, Form::Row({asFade, asHold})), waitsForChange}) {
        grid->addWidget(row, grid->rowCount(), 0, 1, 2);
    }
    lengthLimit = AddLimit(*grid, settings.stopAfterTime && !settings.stopAfterCount, settings.seconds, kMostSeconds,
                           QStringLiteral("s"));
    stepLimit = AddLimit(*grid, settings.stopAfterCount, settings.count, kMostSteps, Translate(Text::Steps));
    lengthLimit.check->setObjectName("stops after time");
    stepLimit.check->setObjectName("stops after steps");
    for (const auto &[one, other] : {std::pair(lengthLimit, stepLimit), std::pair(stepLimit, lengthLimit)}) {
        connect(one.check, &QCheckBox::toggled, this,
                [check = other.check](bool on) { check->setChecked(check->isChecked() && !on); });
    }

    Content().addWidget(NewToolBar());
    Content().addLayout(grid);
    Content().addStretch();
    SetActivity(Activity::None);
    GetMainWnd().Windows().Add(*this);
}

CRecordDmxDlg::~CRecordDmxDlg() {
    GetMainWnd().Windows().Remove(*this);
}

// --- The settings

QWidget *CRecordDmxDlg::NewToolBar() {
    auto *bar = new CSkinToolBar(this);
    playButton = new CSkinButton(Icon32::Play, Text::Play, kButtonSize, kIconSize);
    recordButton = new CSkinButton(Icon32::Record, Text::Record, kButtonSize, kIconSize);
    time = new CTimeWidget(0, bar);
    bar->addWidget(playButton);
    bar->addWidget(recordButton);
    bar->AddStretching(time);
    connect(playButton, &QToolButton::clicked, this, &CRecordDmxDlg::Play);
    connect(recordButton, &QToolButton::clicked, this, &CRecordDmxDlg::Record);
    return bar;
}

QWidget *CRecordDmxDlg::NewRangeGroup() {
    universe = new QComboBox(this);
    for (const int number : qAsConst(universes)) {
        universe->addItem(QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(number + 1));
    }
    Form::OnChosen(universe, this, [this](int) { ShowRange(); });
    for (QSpinBox **box : {&firstChannel, &lastChannel}) {
        *box = new CNumberBox(this);
        (*box)->setRange(1, kUniverseChannels);
        connect(*box, qOverload<int>(&QSpinBox::valueChanged), this, &CRecordDmxDlg::StoreRange);
        connect(*box, &QSpinBox::editingFinished, this, &CRecordDmxDlg::ShowRange);
    }
    ShowRange();
    return Form::Group(Text::DmxScale, Form::Row({universe, firstChannel, lastChannel}));
}

CRecordDmxDlg::Limit CRecordDmxDlg::AddLimit(QGridLayout &grid, bool isOn, int amount, int most, const QString &unit) {
    const Limit limit{Form::CheckBox(Form::CCaption(Text::StopRecordingAfter).WithColon(), isOn), new CNumberBox};
    limit.amount->setRange(0, most);
    limit.amount->setSingleStep(kLimitStep);
    limit.amount->setWrapping(true);
    limit.amount->setSuffix(' ' + unit);
    limit.amount->setValue(amount);
    limit.amount->setEnabled(isOn);
    connect(limit.check, &QCheckBox::toggled, limit.amount, &QWidget::setEnabled);
    const int row = grid.rowCount();
    grid.addWidget(limit.check, row, 0);
    grid.addWidget(limit.amount, row, 1);
    return limit;
}

int CRecordDmxDlg::Universe() const {
    return universes.value(universe->currentIndex());
}

void CRecordDmxDlg::ShowRange() {
    const auto range = GetOptions()->recordedChannels[size_t(Universe())];
    const QSignalBlocker silentFirst(firstChannel), silentLast(lastChannel);
    firstChannel->setValue(range.first + 1);
    lastChannel->setValue(range.last + 1);
}

/// One that has no two channels isn't taken.
void CRecordDmxDlg::StoreRange() {
    if (firstChannel->value() < lastChannel->value()) {
        GetOptions()->recordedChannels[size_t(Universe())] = {firstChannel->value() - 1, lastChannel->value() - 1};
    }
}

void CRecordDmxDlg::StoreSettings() const {
    auto &settings = GetOptions()->dmxRecording;
    settings.period = period->currentData().toInt();
    settings.timeAsFade = asFade->isChecked();
    settings.waitFirstChange = waitsForChange->isChecked();
    settings.stopAfterTime = lengthLimit.check->isChecked();
    settings.seconds = lengthLimit.amount->value();
    settings.stopAfterCount = stepLimit.check->isChecked();
    settings.count = stepLimit.amount->value();
}

void CRecordDmxDlg::done(int result) {
    StopRecordOrPlay();
    if (result == Accepted) {
        StoreSettings();
    }
    CEntryDlg::done(result);
}

// --- Recording and playing

void CRecordDmxDlg::Record() {
    if (!Show().recordScene) {
        Show().recordScene =
            std::make_unique<CScene>(Show().currentPage->MakeUniqueSceneName(QStringLiteral("DMX Record"), false));
    }
    StoreSettings();
    SetActivity(Activity::Recording);
    GetMainWnd().Editing().StartDmxRecording();
}

void CRecordDmxDlg::Play() {
    if (activity != Activity::None) {
        StopRecordOrPlay();
    } else if (Show().currentPage->StartScene(Show().recordScene.get())) {
        SetActivity(Activity::Playing);
    }
}

void CRecordDmxDlg::StopRecordOrPlay() {
    if (activity == Activity::Recording) {
        GetMainWnd().Editing().StopDmxRecording();
    } else if (activity == Activity::Playing) {
        Show().currentPage->StopScene(*Show().recordScene, {});
    }
    SetActivity(Activity::None);
}

void CRecordDmxDlg::DmxRecorded() {
    if (Show().recordScene) {
        Show().recordScene->ComputeDuration();
    }
    SetActivity(Activity::None);
}

void CRecordDmxDlg::SetActivity(Activity next) {
    activity = next;
    playButton->SetIcon(activity == Activity::None ? Icon32::Play : Icon32::Stop);
    playButton->setEnabled(Show().recordScene != nullptr);
    recordButton->setEnabled(activity == Activity::None);
    time->SetTime(0);
}

void CRecordDmxDlg::TimerTick(int) {
    const std::optional<DeskEngine> engine = GetMainWnd().Engine();
    if (activity == Activity::Recording && engine) {
        time->SetTime(engine->dmx.Recorder().RecordedMs());
    } else if (activity == Activity::Playing && Show().currentPage->FindEntry(Show().recordScene.get())) {
        time->SetTime(Show().recordScene->displayTime);
    } else if (activity == Activity::Playing) {
        SetActivity(Activity::None);  // another scene released it
    }
}
