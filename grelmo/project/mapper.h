#pragma once

#include <QtCore/QFlags>
#include <QtCore/QString>
#include <QtGui/QColor>
#include <array>
#include <functional>

#include "common/base/change_count.h"
#include "grelmo/project/forward.h"

/// What the audio input hears, 0 to 1.
struct SoundLevels {
    bool valid = false;
    float peak = 0;
    std::array<float, 10> bars{};
};

/// What the core needs to know of the program around it, and the marks that it leaves there.
struct MapperState {
    CChangeCount changes;           // of the project
    bool playStateChanged = false;  // remote clients have to be told
    bool staticFades = false;       // static levels follow the transitions
    bool showIntensity = true;      // the views show scenes as dim as they go out
    QColor newScene{120, 120, 120}, newSelection{120, 120, 120}, newTrigger{75, 75, 75};  // of new buttons
    SoundLevels sound;
};

enum class View { Scenes = 1, Selections = 2, Shape = 4, Transition = 8 };
Q_DECLARE_FLAGS(Views, View)
Q_DECLARE_OPERATORS_FOR_FLAGS(Views)

/// The program around the project, as the core sees it: the main window implements it, and as it stands it is silent.
/// GUI thread only. Notices come from inside the tick, so their receivers start and stop nothing and open no box.
class CMapper {
public:
    virtual ~CMapper() = default;

    /// For the scene's trigger outputs, the recorder and remote clients.
    virtual void SceneState(CMatrixScene & /*scene*/, bool /*on*/) {}
    virtual void TriggerOutput(const CTriggerSet & /*triggers*/, bool /*on*/) {}
    virtual void ViewsOutdated(Views /*views*/) {}
    /// Stopped items have left their slots.
    virtual void ItemsRemoved() {}

    // Whoever keeps references of his own lets go of them. What is named is still valid during the call.
    virtual void SceneGone(CMatrixScene & /*scene*/) {}
    virtual void TransitionGone(CTransition & /*transition*/) {}
    virtual void MatrixGone(int /*index*/) {}
    /// Matrices or shapes have changed: what is done to the project's selections is to be done to copies of them too.
    virtual void ForEachSelection(const std::function<void(CMatrixSelection &)> & /*act*/) {}
    /// The same for copies of the scenes' layers.
    virtual void LayoutChanged(const LayoutChange & /*change*/) {}

    virtual void EffectFailed(const QString & /*title*/, const QString & /*text*/) {}
    /// An effect wants `state.sound` to be filled from now on.
    virtual void NeedSound() {}
    /// An effect wants the colours of the broadcast.
    virtual void NeedBroadcast() {}
    /// Before a save: windows put what only they know into the project (time lines, view options, nodes, devices).
    virtual void StoreViews() {}

    MapperState state;
};
