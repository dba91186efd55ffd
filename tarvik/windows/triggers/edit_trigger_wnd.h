/*
 * Declares a page editor whose three child widgets hold the edits of a trigger button until
 * KeepEdits stores them. The working copy reaches the editor through callbacks that test for
 * changes, keep them or drop them.
 */
#pragma once

#include "common/widgets/working_copy.h"
#include "tarvik/windows/pages/editors/page_editor.h"

class CButtonProperties;
class CButtonTargets;
class CGoBox;
class QBoxLayout;

/// The editor of a trigger button. Nothing reaches the button before the user accepts.
class CEditTriggerWnd : public CPageEditor {
public:
    CEditTriggerWnd(CPage &page, CTriggerButtonData &button);

    void Opened() override {}
    void Closed() override { isClosed = true; }
    bool KeyPressed(int key, bool ctrl) override;
    void KeepEdits() override;
    void SceneGone(CScene &scene) override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *NewContent(const CTriggerButtonData &button);
    void Accept();
    void Cancel();
    void Drop();
    bool Keep();
    bool IsChanged() const;

    CButtonProperties *properties;
    CButtonTargets *targets;
    CGoBox *go;
    QBoxLayout *lists, *summaries;
    bool isClosed = false;
    // It stands last, so the fields that its callbacks read are set before it is made and are
    // still there when it is destroyed.
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }, [this] { Drop(); }};
};
