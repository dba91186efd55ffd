#pragma once

#include <memory>

#include "grelmo/effects/effect.h"
#include "grelmo/windows/effects/editor_pane.h"

/// The editor of one kind of effect. It works on a copy of its own and shows that on the matrices; the owner copies it
/// into the scene when the user confirms.
class CEffectWnd : public CEditorPane {
public:
    const CEffect &Effect() const { return *working; }

    /// It would show nothing.
    virtual bool LacksFile() const { return false; }
    bool IsChanged() const override;
    void Remember() override;
    virtual void FollowLayout(const LayoutChange &change);
    /// From its beginning, at the size of the current selection.
    void Restart() override;
    /// Some pictures come from other threads. False from Restart until the first is there, or for ever.
    virtual bool HasPicture();
    /// Paints the next picture onto the project's frames. It moves by time also where the scene will wait for beats.
    virtual void Tick(int elapsedMs);

protected:
    /// The source is of that type, or null: some kinds then go on from the last effect that was edited.
    CEffectWnd(EffectType type, const CEffect *source, QWidget *parent);

    template <class Kind>
    Kind &Working() const {
        return static_cast<Kind &>(*working);
    }
    /// It has the defaults of its kind.
    bool IsNew() const { return isNew; }
    virtual void RenderPreview();
    void OnLeave(bool keep) override;

private:
    std::unique_ptr<CEffect> working, remembered;
    bool isNew;
};
