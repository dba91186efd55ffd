/*
 * Edits the look of one scene or trigger in a working copy, and for a scene also its timing.
 * LoadScene fills the copy and the controls from the store, and Store puts the controls back into
 * the copy and hands it over. In between the button may have been renamed or moved in the show, so
 * Store first looks up its present key through PresentButtons.
 */
#include "sorvane/pages/editors/edit_scene_tab.h"

#include "sorvane/pages/colors/color_circle.h"
#include "sorvane/pages/colors/color_views.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/editors/look_panel.h"

namespace sorvane {
namespace {

// In the order of the AddPanel calls in the constructor, which gives the panels their indexes.
enum ScenePanel { kColorPanel, kLookPanel, kTimePanel };

}  // namespace

CEditSceneTab::CEditSceneTab(CRemote &remote, QWidget *parent)
    : CEditorTab(remote, parent), colors(new CColorViews(this)), duration(new CTimeEdit(this)) {
    AddPanel(Icon::Wheel, tr("Colour"), NewColorPanel());
    AddPanel(Icon::Camera, tr("Name and picture"), lookPanel);
    timeButton = AddPanel(Icon::Clock, tr("Time"), NewTimePanel());
    connect(colors, &CColorViews::colorChanged, this, [this] { customSwitch->SetState(true); });
}

QWidget *CEditSceneTab::NewColorPanel() {
    auto *views = new CChoice(this);
    connect(views, &CChoice::chosen, colors, &QStackedWidget::setCurrentIndex);
    QLayout *head =
        Row({views->Add(Icon::Wheel, tr("Wheel")), views->Add(Icon::Channels, tr("Faders")), colors->Viewer()},
            Margin() / 2);
    return Panel(Column({head, {colors, 1}}, Margin()), this);
}

QWidget *CEditSceneTab::NewTimePanel() {
    const auto newSwitch = [this](Icon icon, const QString &name, bool SceneTiming::*flag) {
        auto *control = new CSwitchIconCtrl(ControlSize(), icon, name, this);
        // Pairs the switch with the field it stands for. LoadScene, Held and Store walk this list,
        // so a further flag needs just another newSwitch call.
        timingSwitches.emplace_back(control, flag);
        return control->Captioned();
    };
    return Panel(Column({Row({newSwitch(Icon::Clock, tr("Timer"), &SceneTiming::timed), kStretch,
                              newSwitch(Icon::Stop, tr("Stop at the end"), &SceneTiming::autoStop)}),
                         Row({newSwitch(Icon::Countdown, tr("Count-down"), &SceneTiming::countdown), kStretch,
                              newSwitch(Icon::Pie, tr("Pie"), &SceneTiming::pie)}),
                         Column({duration, NewCaption(tr("Duration"), this)}, Fitted(6)), kStretch},
                        2 * Margin()),
                 this);
}

bool CEditSceneTab::LoadScene(const ButtonKey &key) {
    const SceneTile *tile = remote.scenes.Find(key);
    // Both checks come before anything is changed, so a refused load leaves the editor as it was.
    if (!tile || !remote.store.CanEditScenes()) {
        return false;
    }
    look = remote.store.StoredButton(key, tile->reportedName);
    customSwitch->SetState(look.custom);
    lookPanel->Load(look.name, look.icon, look.picture);
    colors->SetColor(look.color);
    for (const auto &[control, flag] : timingSwitches) {
        control->SetState(look.timing.*flag);
    }
    duration->SetMSecs(look.timing.durationMs);
    timeButton->setVisible(!key.isTrigger);
    // A trigger has no time panel, and hiding the button doesn't leave the panel if it is still
    // open from a scene.
    if (key.isTrigger && panelChoice->Current() == kTimePanel) {
        panelChoice->Choose(kColorPanel);
    }
    Begin(key.isTrigger ? tr("Edit trigger") : tr("Edit scene"));
    return true;
}

QVariantList CEditSceneTab::Held() const {
    QVariantList held{lookPanel->Held(), customSwitch->State(), colors->GetColor(), duration->GetMSecs()};
    for (const auto &timing : timingSwitches) {
        held << timing.first->State();
    }
    return held;
}

void CEditSceneTab::Store() {
    // The hash is looked up by the key a button had in the snapshot of the edit, and its value
    // tells the present key and scene name.
    const ButtonCustom button = PresentButtons()[look.key];
    look.key = button.key;
    look.custom = customSwitch->State();
    const bool isRenamed = std::exchange(look.scene, button.scene) != button.scene;
    // Has to be worked out before look.name is overwritten.
    const bool isTyped = lookPanel->Name() != look.name;
    // A name left untouched follows a renamed scene: if Red became Blue during the edit, Blue is
    // stored, but a typed Sunset stays Sunset.
    look.name = isRenamed && !isTyped ? button.scene : lookPanel->Name();
    look.icon = lookPanel->ChosenIcon();
    look.picture = lookPanel->PicturePath();
    look.color = colors->GetColor();
    for (const auto &[control, flag] : timingSwitches) {
        look.timing.*flag = control->State();
    }
    look.timing.durationMs = duration->GetMSecs();
    remote.store.SetButton(look);
}

}  // namespace sorvane
