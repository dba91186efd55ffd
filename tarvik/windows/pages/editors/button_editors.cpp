/*
 * Creates the editor that fits a button or an effect type, and checks beforehand whether a scene
 * may be edited. The editors come back unopened and owned by the caller, ready to be passed to
 * CEditorStack::Open.
 */
#include "tarvik/windows/pages/editors/button_editors.h"

#include "common/widgets/modal_boxes.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/effects/edit_effect_wnd.h"
#include "tarvik/windows/effects/effects_wnd.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/buttons/page_buttons.h"
#include "tarvik/windows/scenes/edit_scene_wnd.h"
#include "tarvik/windows/triggers/edit_trigger_wnd.h"

// The button must really have the object that its kind names, since the pointer is dereferenced
// unchecked. A kind outside the three cases gives null.
std::unique_ptr<CPageEditor> NewEditor(const PageButton &button) {
    switch (button.kind) {
        case PageButton::Scene:
            return std::make_unique<CEditSceneWnd>(*button.GetPage(), *button.GetScene());

        case PageButton::Effect:
            return std::make_unique<CEditEffectWnd>(*button.GetEffect());

        case PageButton::Command:
            return std::make_unique<CEditTriggerWnd>(*button.GetPage(), *button.GetCommand());
    }
    return nullptr;
}

std::unique_ptr<CPageEditor> NewEffectEditor(CScene &scene, EffectType type, bool existing) {
    return std::make_unique<CEffectsWnd>(scene, type, existing);
}

// Asks each desk window in turn and stops at the first objection, so the user sees one message at
// most.
bool CanEditScene(const CScene &scene, QWidget *parent) {
    for (const CDeskWindow *window : GetMainWnd().Windows().All()) {
        const QString reason = window->WhyNotEdited(scene);
        if (!reason.isEmpty()) {
            ShowInformation(parent, scene.name, reason);
            return false;
        }
    }
    return true;
}
