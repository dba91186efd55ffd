/*
 * Shows and changes the live levels of one scene: switches above, sliders below them, then buttons
 * for editing, triggers and staying on top. The two tables tie each control to a trigger, a field
 * of the scene and a setter of the live controls, so the same few methods serve every option.
 * Input goes through the setter and marks the show as changed, while Refresh brings the fields
 * back into the controls. The scene is a plain pointer, null once Forget has run, and so it is
 * checked before use.
 */
#include "tarvik/windows/live/live_opt_wnd.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QMenu>
#include <QMetaMethod>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "common/widgets/theme.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr QSize kLeastSize(120, 306);
constexpr int kMargin = 6, kWidestForName = 300;
constexpr int kBesideTitle = 120;  // the symbol and the buttons of the window's frame

// The state is read straight from the scene but written through the live controls, since setting
// one switch can change another.
struct Switch {
    CScene::Trigger trigger;
    Text text;
    Icon48 offIcon, onIcon;
    bool CSceneLevels::*state;
    void (LiveControls::*set)(CScene &, bool);
};
constexpr Switch kSwitches[] = {
    {CScene::PauseTrigger, Text::Pause, Icon48::PauseOff, Icon48::PauseOn, &CSceneLevels::paused,
     &LiveControls::SetScenePause},
    {CScene::BlackOutTrigger, Text::Blackout, Icon48::BlackOutOff, Icon48::BlackOutOn, &CSceneLevels::blackOut,
     &LiveControls::SetSceneBlackOut},
    {CScene::BeamOnTrigger, Text::FullWhite, Icon48::FullWhiteOff, Icon48::FullWhiteOn, &CSceneLevels::beamOn,
     &LiveControls::SetSceneBeamOn},
};

struct Slider {
    CScene::Trigger trigger;
    Text text;
    // What the button below the slider sets.
    int defaultPercent;
    int CSceneLevels::*value;
    void (LiveControls::*set)(CScene &, int);
};
constexpr Slider kSliders[] = {
    {CScene::SpeedTrigger, Text::Speed, 50, &CSceneLevels::speed, &LiveControls::SetSceneSpeed},
    {CScene::DimmerTrigger, Text::Dimmer, 50, &CSceneLevels::dimmer, &LiveControls::SetSceneDimmer},
    {CScene::PhasingTrigger, Text::Phasing, 0, &CSceneLevels::phasing, &LiveControls::SetScenePhasing},
};

QPushButton *NewButton(const QSize &size, int iconSize) {
    auto *button = new QPushButton;
    button->setFlat(true);
    button->setFixedSize(size);
    button->setIconSize({iconSize, iconSize});
    // In a dialog the Enter key would otherwise press one of these buttons. Without focus, a click
    // also leaves the keyboard where it was.
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

QPushButton *NewToolButton() {
    return NewButton({32, 32}, 24);
}

}  // namespace

CLiveOptWnd::CLiveOptWnd(CScene &firstScene, QWidget *parent)
    : QDialog(parent, Qt::Tool),
      windows(GetMainWnd().Windows()),
      title(new CTitleWnd({}, this)),
      editButton(NewToolButton()),
      triggersButton(NewToolButton()),
      topButton(NewToolButton()) {
    setMinimumSize(kLeastSize);
    setAutoFillBackground(true);
    connect(editButton, &QPushButton::pressed, this, &CLiveOptWnd::OnEdit);
    connect(triggersButton, &QPushButton::pressed, this, &CLiveOptWnd::ShowTriggers);
    topButton->setCheckable(true);
    // Set before the signal is connected, so restoring the choice doesn't write it back to the
    // options.
    topButton->setChecked(GetOptions()->liveOptionsWindow.onTop);
    connect(topButton, &QPushButton::toggled, this, [this](bool on) {
        GetOptions()->liveOptionsWindow.onTop = on;
        ShowPictures();
    });

    auto *switchRow = new QHBoxLayout;
    auto *sliderRow = new QHBoxLayout;
    // One index stands for a switch and for the slider below it: 0 is pause over speed, 1
    // black-out over dimmer, 2 full white over phasing.
    for (int i = 0; i < kOptions; ++i) {
        switchRow->addWidget(NewSwitch(i));
        sliderRow->addWidget(NewSliderColumn(i));
    }
    auto *toolRow = new QHBoxLayout;
    for (QPushButton *button : {editButton, triggersButton, topButton}) {
        toolRow->addWidget(button);
    }
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->setSpacing(kMargin);
    column->addWidget(title);
    for (QHBoxLayout *row : {switchRow, sliderRow, toolRow}) {
        row->setSpacing(4);
        column->addLayout(row, row == sliderRow ? 1 : 0);
    }

    SetScene(firstScene);
    connect(&Theme(), &CTheme::changed, this, &CLiveOptWnd::ShowPictures);
    // From here on the desk's windows include this one, so controls and scene have to be in place.
    // The destructor takes it out again.
    windows.Add(*this);
}

CLiveOptWnd::~CLiveOptWnd() {
    windows.Remove(*this);
}

QWidget *CLiveOptWnd::NewSwitch(int option) {
    switches[option] = NewToolButton();
    connect(switches[option], &QPushButton::pressed, this, [this, option] { Press(option); });
    return switches[option];
}

QWidget *CLiveOptWnd::NewSliderColumn(int option) {
    CProSlider *slider = sliders[option] = new CProSlider(Translate(kSliders[option].text), false);
    slider->SetRange(0, 100);
    connect(slider, &CProSlider::sliderMoved, this, [this, option](int percent) { Move(option, percent); });
    QPushButton *button = defaultButtons[option] = NewButton({34, 24}, 16);
    // The button works on the slider alone. The scene's value is set in Move, when the slider
    // reports the change.
    connect(button, &QPushButton::pressed, slider,
            [slider, option] { slider->SetValue(kSliders[option].defaultPercent, true); });

    auto *both = new QWidget;
    auto *column = new QVBoxLayout(both);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(2);
    column->addWidget(slider, 1);
    column->addWidget(button);
    return both;
}

void CLiveOptWnd::SetScene(CScene &newScene) {
    scene = &newScene;
    for (int i = 0; i < kOptions; ++i) {
        // The slider gets a pointer into the scene's own triggers, which is why Forget has to take
        // it away when the scene goes.
        sliders[i]->SetTriggers(&scene->triggers[kSliders[i].trigger]);
    }
    Refresh();
}

void CLiveOptWnd::Refresh() {
    if (!scene) {
        return;
    }
    // ShowName also resizes the window, so it is left out while the name is the same. Otherwise
    // each refresh would undo a width that the user has set.
    if (windowTitle() != scene->name) {
        ShowName();
    }
    for (int i = 0; i < kOptions; ++i) {
        sliders[i]->SetValue(scene->*kSliders[i].value, false);
    }
    ShowPictures();
}

void CLiveOptWnd::ShowName() {
    setWindowTitle(scene->name);
    title->SetTitle(scene->name);
    title->setToolTip(scene->name);
    const int width = title->fontMetrics().horizontalAdvance(scene->name) + kBesideTitle;
    // A name of 100 pixels gives 100 + 120 = 220. One of 400 would give 520 and is held at 300,
    // where the tooltip still has the full name.
    setMinimumWidth(qBound(kLeastSize.width(), width, kWidestForName));
    resize(minimumWidth(), height());
}

void CLiveOptWnd::ShowPictures() {
    QPalette colors = palette();
    colors.setColor(QPalette::Window, CSkinManager::Color(SkinColor::PanelLight));
    setPalette(colors);
    for (int i = 0; i < kOptions; ++i) {
        // Without a scene the switches show as off. The theme can change after Forget, so this has
        // to work then too.
        const bool isOn = scene && scene->*kSwitches[i].state;
        switches[i]->setIcon(CSkinManager::Picture(isOn ? kSwitches[i].onIcon : kSwitches[i].offIcon));
        switches[i]->setToolTip(Translate(kSwitches[i].text));
        sliders[i]->SetCaption(Translate(kSliders[i].text));
        defaultButtons[i]->setIcon(CSkinManager::Picture(Icon16::Tick));
        defaultButtons[i]->setToolTip(Translate(Text::Default));
    }
    editButton->setToolTip(Translate(Text::Edit));
    triggersButton->setToolTip(Translate(Text::Triggers));
    topButton->setToolTip(Translate(Text::AlwaysOnTop));
    editButton->setIcon(CSkinManager::Picture(Icon16::Edit));
    triggersButton->setIcon(CSkinManager::Picture(Icon24::Triggers));
    topButton->setIcon(CSkinManager::Picture(topButton->isChecked() ? Icon24::Pinned : Icon24::Unpinned));
}

void CLiveOptWnd::Press(int option) {
    const Switch &pressed = kSwitches[option];
    // The scene is tested first because the second condition looks into it. When the trigger
    // editor takes the click, the switch keeps its state.
    if (!scene || GetMainWnd().Triggers().EditTriggerOnAlt(scene->triggers[pressed.trigger])) {
        return;
    }
    (GetMainWnd().Live().*pressed.set)(*scene, !(scene->*pressed.state));
    GetDesk().state.showChanges.Add();
    ShowPictures();  // black-out and full white end each other
}

void CLiveOptWnd::Move(int option, int percent) {
    if (scene) {
        const Slider &moved = kSliders[option];
        (GetMainWnd().Live().*moved.set)(*scene, percent);
        GetDesk().state.showChanges.Add();
    }
}

void CLiveOptWnd::OnEdit() {
    emit edit();
    close();
}

void CLiveOptWnd::ShowTriggers() {
    if (!scene) {
        return;
    }
    QMenu menu(this);
    // The action runs later, inside exec, when the parameters of this lambda are gone. The trigger
    // is therefore captured by value.
    const auto add = [this, &menu](const QIcon &icon, Text text, CScene::Trigger trigger) {
        menu.addAction(icon, Translate(text),
                       [this, trigger] { GetMainWnd().Triggers().EditTrigger(scene->triggers[trigger], this); });
    };
    // The menu has an order of its own: pause, full white, black-out.
    for (const int i : {0, 2, 1}) {
        add(CSkinManager::Picture(kSwitches[i].offIcon), kSwitches[i].text, kSwitches[i].trigger);
    }
    for (const Slider &slider : kSliders) {
        add({}, slider.text, slider.trigger);
    }
    menu.exec(QCursor::pos() + QPoint(5, 5));
}

void CLiveOptWnd::SceneStarted(CPage &, CScene &started) {
    if (&started == scene) {
        Refresh();
    }
}

void CLiveOptWnd::SceneGone(CScene &gone) {
    if (&gone == scene) {
        Forget();
    }
}

void CLiveOptWnd::Forget() {
    // Cleared before the window closes, so that nothing called on the way reads the scene. Storing
    // the height needs no scene.
    scene = nullptr;
    for (CProSlider *slider : sliders) {
        slider->SetTriggers(nullptr);
    }
    close();
}

void CLiveOptWnd::StorePlaces() {
    // Qt sends the close event while the window is still visible, so closing it stores the height.
    // The width isn't kept, as it follows from the scene's name.
    if (isVisible()) {
        GetOptions()->liveOptionsWindow.height = height();
    }
}

void CLiveOptWnd::showEvent(QShowEvent *event) {
    // The button is there only if someone listens to the signal. This is asked at each showing,
    // since nobody can have connected while the constructor runs.
    editButton->setVisible(isSignalConnected(QMetaMethod::fromSignal(&CLiveOptWnd::edit)));
    QDialog::showEvent(event);
}

void CLiveOptWnd::closeEvent(QCloseEvent *event) {
    StorePlaces();
    event->accept();
}
