#pragma once

#include <vector>

#include "common/base/button_look.h"
#include "common/triggers/time_trigger.h"
#include "grelmo/effects/matrix_selection.h"

/// One thing that a trigger button does. Scene and transitions are the project's, which lets go of those that it
/// removes; each may be null.
struct CTriggerEntry {
    enum class Type { Start, Stop, StartAndStop };

    explicit CTriggerEntry(const SelectionAreas &areas) { selection.CopyAreas(areas); }

    Type type = Type::Start;
    CMatrixScene *scene = nullptr;
    CMatrixSelection selection;
    CTransition *fadeIn = nullptr, *fadeOut = nullptr;
};

/// A button that starts and stops several scenes, each on its own selection. An editor works on a plain copy and
/// assigns it back.
class CTriggerButtonData {
public:
    explicit CTriggerButtonData(const QString &name = {});

    /// The same without a place for its button.
    CTriggerButtonData Duplicate() const;
    /// A new entry plays on the project's whole selection, which is passed here.
    CTriggerEntry &AddEntry(const SelectionAreas &whole) { return entries.emplace_back(whole); }

    // Before they are deleted.
    void ForgetScene(const CMatrixScene &gone);
    void ForgetTransition(const CTransition &gone);

    QString name;
    ButtonLook look;
    CTriggerSet triggers;
    CTimeTrigger timeTrigger;
    std::vector<CTriggerEntry> entries;
};
