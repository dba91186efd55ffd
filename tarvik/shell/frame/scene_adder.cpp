/*
 * Adds scenes, effect scenes and triggers to the show, then counts the change and redraws the
 * buttons through ButtonsChanged. New page scenes go through AskAndAdd, which runs the dialog,
 * builds the scene from a running effect or from plain levels, and lays the chosen preset effects
 * over it. An effect scene or a trigger is made without the dialog. The editors are opened by the
 * index Count() - 1, so a new scene has to be the last in its list.
 */
#include "tarvik/shell/frame/scene_adder.h"

#include <QApplication>

#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/dialogs/add_scene_dlg.h"
#include "tarvik/windows/pages_window.h"

// The mode is tested first, so outside Buttons mode the lock isn't consulted.
bool CSceneAdder::CanAdd() const {
    return GetDesk().state.pagesMode == PagesMode::Buttons && GetMainWnd().Lock().CheckLock(kLockAddButtons);
}

void CSceneAdder::ButtonsChanged() {
    GetDesk().state.showChanges.Add();
    if (windows.pages) {
        windows.pages->RefreshButtons();
    }
}

void CSceneAdder::AddScene(bool isClicked) {
    // Read before the lock check and the dialog, since the key may be up again by the time they
    // return.
    const bool opensEditor = isClicked && QApplication::keyboardModifiers().testFlag(Qt::ControlModifier);
    if (!CanAdd()) {
        return;
    }
    ShowContent &content = GetShow()->Content();
    if (windows.pages && windows.pages->ShowsEffects()) {
        GetShow()->effectPlayback.NewEffectScene();
        ButtonsChanged();
        windows.pages->EditEffectScene(content.effectScenes.Count() - 1);
        return;
    }
    CPage &page = *content.currentPage;
    // The dialog runs its own event loop, so the window and the current page are tested again
    // after it. The editor opens only when the page that got the scene is still the current one.
    if (AskAndAdd(page, nullptr) && opensEditor && windows.pages && content.currentPage == &page) {
        windows.pages->EditScene(page.scenes.Count() - 1);
    }
}

void CSceneAdder::AddTrigger() {
    // A missing pages window counts as showing a page, so the trigger is still added then.
    const bool showsPage = !windows.pages || !windows.pages->ShowsEffects();
    if (showsPage && CanAdd()) {
        GetShow()->pages.NewTrigger();
        ButtonsChanged();
    }
}

void CSceneAdder::ConvertEffectToScene(CPage &page, CEffectScene &running) {
    AskAndAdd(page, &running);
}

namespace {

/// A scene with one step: the live levels, or nothing yet.
CScene &AddPlainScene(CPage &page, const QString &name, bool withLiveLevels) {
    CShow &show = *GetShow();
    CScene &scene = show.pages.AddSceneToPage(page, name, withLiveLevels);
    if (!withLiveLevels) {
        show.layers.ClearSceneEditLevels();
        scene.AddStep(0, false, nullptr);
        scene.ComputeDuration();
    }
    return scene;
}

/// What a running preset effect shows now, with its slider, in every step.
void AddPresetEffect(CScene &scene, const CEffectScene &running) {
    // Only the first step of the running effect is read, and an effect without steps adds nothing.
    for (size_t i = 0; !running.steps.IsEmpty() && i < running.steps.At(0)->Writers().size(); ++i) {
        const CFixtureLevelWriter shown = running.steps.At(0)->Writers()[i];
        CFixture &fixture = shown.Fixture();
        if (!running.IsBoundTo(&fixture)) {
            continue;
        }
        for (const auto &step : scene.steps) {
            CFixtureLevelWriter writer = step->FindOrAddWriter(fixture);
            for (int channel = 0; channel < shown.Count(); ++channel) {
                // The test goes by the channel's place in the universe: a fixture at address 10
                // with three channels tests 10, 11 and 12. Channels that the effect doesn't use
                // keep what the step already has.
                if (running.usedChannels.Test(fixture.Universe(), fixture.Address() + channel)) {
                    writer.SetLevel(channel, shown.Level(channel));
                }
            }
        }
    }
}

}  // namespace

bool CSceneAdder::AskAndAdd(CPage &page, const CEffectScene *running) {
    CAddSceneDlg dialog(running, &window);
    {
        // The guard lasts only for exec(). The dialog itself has to outlive it, because its
        // answers are read below.
        const CModalGuard guard;
        if (dialog.exec() != QDialog::Accepted) {
            return false;
        }
    }
    // Effects may have ended while the user thought: the dialog only gives those that still run.
    const CEffectScene *dynamic = dialog.DynamicEffect();
    // An empty name is filled in from the count: on a page with four scenes the new one becomes
    // "Scene 5".
    const QString name =
        dialog.Name().isEmpty() ? QStringLiteral("Scene %1").arg(page.scenes.Count() + 1) : dialog.Name();
    CScene &scene = dynamic ? GetShow()->pages.AddSceneFromTemplate(page, *dynamic, name, dialog.WithLiveLevels())
                            : AddPlainScene(page, name, dialog.WithLiveLevels());
    // Laid over the finished scene, so these levels replace those of the live state or the
    // template. Where two effects use the same channel, the later one wins.
    for (const CEffectScene *effect : dialog.StaticEffects()) {
        AddPresetEffect(scene, *effect);
    }
    ButtonsChanged();
    return true;
}
