#pragma once

#include <QString>
#include <vector>

class CMatrixScene;
class CTransition;
class CTriggerSet;
struct SpTimeLine;

/// The time line, as the other windows and the shell see it.
class TimeLineFace {
public:
    struct Marker {
        QString label;
        CTriggerSet *triggers;
    };

    virtual ~TimeLineFace() = default;

    virtual bool IsPlaying() const = 0;

    /// From a MIDI input, while the settings let it in.
    virtual void OnTimeCode(int ms) = 0;
    /// From a socket's handler: it opens no box.
    virtual void OnRemoteCommand(const SpTimeLine &command) = 0;
    virtual SpTimeLine RemoteState() const = 0;

    /// For the question before a scene or a transition is removed: the blocks that play it. Empty when there are none.
    virtual QString UsesOf(const CMatrixScene &scene) = 0;
    virtual QString UsesOf(const CTransition &transition) = 0;

    /// Of the current tab; valid until the user edits it.
    virtual std::vector<Marker> Markers() = 0;
};
