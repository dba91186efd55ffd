#pragma once

#include <QtGlobal>
#include <functional>

/// Whoever ends the program from outside (the system that shuts down, a terminal) has its work rescued first. Then its
/// windows close as their crosses do, in order, and the user may still call the end off. Call it once.
void CloseWindowsOnEndSignals();

/// The program's work, for whoever ends it from outside.
class WorkAtEnd {
public:
    WorkAtEnd() = default;
    virtual ~WorkAtEnd() = default;
    Q_DISABLE_COPY(WorkAtEnd)

    /// The session may end, and whoever asks is only one of many programs: any of them may still call that off. So
    /// nothing changes but what is written. `mayAsk` waits for its turn. False when the user calls the end off.
    virtual bool MaySessionEnd(const std::function<bool()> &mayAsk) = 0;
    /// The program is told to end. First the file gets what the user has confirmed, if he wants that to happen by
    /// itself; the program goes on meanwhile.
    virtual void SaveFile() = 0;
    /// Then this takes over what editors hold, and writes what is unsaved. It comes before any question, since the
    /// screen may go at the same moment, and the program with it; or it has gone already.
    virtual void Rescue() = 0;
};
/// Null for none.
void SetWorkAtEnd(WorkAtEnd *work);

/// While that runs nobody can be asked: each question stays unanswered.
bool IsRescuing();
/// Then no event may be waited for.
bool IsScreenGone();
/// Whether the windows are being closed for that reason, or the session's end waits for an answer. Nobody may be there
/// then who knows a password.
bool IsToldToEnd();
/// Property of a dialog that can't close yet since something is being written: the program ends after it.
inline constexpr char kIsWriting[] = "isWriting";
