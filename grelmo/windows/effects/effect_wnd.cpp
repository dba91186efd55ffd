/*
 * Keeps the working copy that an effect editor changes and plays, and a remembered copy to compare
 * it with. Derived editors change the working copy through a typed reference, while Tick advances
 * it and composes it onto the project's frames. Remember has to come before IsChanged and
 * FollowLayout, since both use the remembered copy, which is null until then.
 */
#include "grelmo/windows/effects/effect_wnd.h"

#include "grelmo/effects/awaited_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"

namespace {

/// Files and steps belong to one layer; a new one starts without them.
constexpr EffectType kContinuedTypes[] = {EffectType::Text,      EffectType::Matrix2D, EffectType::Shader,
                                          EffectType::Particles, EffectType::Object3D, EffectType::Matrix3D,
                                          EffectType::Gradient};

bool IsContinued(EffectType type) {
    return std::find(std::begin(kContinuedTypes), std::end(kContinuedTypes), type) != std::end(kContinuedTypes);
}

std::unique_ptr<CEffect> &LastEffect(EffectType type) {
    return GetOptions()->lastEffects[type];
}

}  // namespace

CEffectWnd::CEffectWnd(EffectType type, const CEffect *source, QWidget *parent) : CEditorPane(parent) {
    // A source wins over the last effect of its type. OnLeave stores no last effect for types
    // outside kContinuedTypes.
    const CEffect *model = source ? source : LastEffect(type).get();
    isNew = !model;
    working = model ? CloneEffect(model) : MakeEffect(type);
}

// What is left is stored whether it is kept or not, so a cancelled gradient is also where the next
// new one begins.
void CEffectWnd::OnLeave(bool) {
    if (IsContinued(working->type)) {
        LastEffect(working->type) = CloneEffect(working.get());
    }
}

void CEffectWnd::Remember() {
    remembered = CloneEffect(working.get());
}

bool CEffectWnd::IsChanged() const {
    // Compares what both copies would save, so a field that Save leaves out doesn't count as a
    // change.
    const auto text = [](const CEffect &effect) {
        return StoredText([&effect](CProjectXml &file) { effect.Save(file); });
    };
    return text(*working) != text(*remembered);
}

// Both copies follow, so that a new layout alone doesn't look like an edit by the user.
void CEffectWnd::FollowLayout(const LayoutChange &change) {
    working->FollowLayout(change);
    remembered->FollowLayout(change);
}

void CEffectWnd::Restart() {
    const CProject &project = *GetProject();
    working->Stop();
    working->Init(EffectArea(project.choices.Selection(), 0, project.Layout()));
}

bool CEffectWnd::HasPicture() {
    // An effect of another kind waits for nothing, so a failed cast means that its picture is
    // there.
    auto *awaited = dynamic_cast<CAwaitedEffect *>(working.get());
    return !awaited || awaited->HasPicture();
}

void CEffectWnd::Tick(int elapsedMs) {
    working->Play(elapsedMs);
    RenderPreview();
}

void CEffectWnd::RenderPreview() {
    CProject &project = *GetProject();
    ComposePreview(*working, project.choices.Selection(), project.Layout().is3D, project.frames.frameImages);
}
