#pragma once

#include "common/network/sp_protocol.h"

class QJsonObject;

/// Keeps a client in agreement with its server on a network that loses datagrams: it says when to ask for what, again
/// and again until an answer comes. A program counts what it sends to a client and tells the number with each echo, so
/// the client notices what it has missed. Devices and earlier programs don't; with them only the client's own deeds are
/// looked after.
class CSpAgreement {
public:
    /// A longer step of time means that the program was held up, or that the computer has slept: see `Distrust`.
    static constexpr int kSleepMs = 2000;
    /// Nobody reads answers meanwhile, so a step counts no more than this for who waits for one.
    static constexpr int kLongestStepMs = 100;

    /// `pingMs` is the pause between pings while all is quiet.
    explicit CSpAgreement(int pingMs) : pingMs(pingMs) {}

    /// Another server, of which nothing is known.
    void Begin();
    /// The question that is due: `Register` asks for the whole state. `None` while there is none.
    SpKind Advance(int elapsedMs);
    /// Of a ping to a program.
    static QByteArray PingContent();

    /// With the next question.
    void RequestState();
    /// The program was held up, or the computer has slept, and another show may play: what the user does waits until
    /// the server has told its state.
    void Distrust();
    bool IsInDoubt() const { return isInDoubt; }
    /// The user has done something, which may get lost on its way.
    void OnDeed();

    /// Each datagram of the server, also the pieces of messages and the echoes.
    void OnDatagram() { heard++; }
    void OnEcho(const QJsonObject &content);
    void OnState();
    void OnRefusal();

    /// The user has done something since the state was last asked for: one that comes now may not know of it yet.
    /// Another one will be asked for soon.
    bool IsAhead() const { return isUnsure; }
    /// The last questions had no answer: what was only asked for must not be shown any more.
    bool IsSilent() const;

private:
    void EndQuestion();

    const int pingMs;
    int dueMs = 0;  ///< until the next question
    int heard = 0;  ///< datagrams, as the server counts them
    bool needsState = false;
    bool isInDoubt = false;
    bool isUnsure = false;  ///< there was a deed since the state was asked for
    int sinceDeedMs = 0;
    bool isOpen = false;  ///< a question waits for its answer
    int openMs = 0;
};

/// What a server has told, and what its client shows. The user's deeds are ahead of the server until it answers.
template <class State>
struct SpView {
    template <class Change>
    void Report(Change change) {
        change(told);
        change(shown);
    }
    void TakeBack() { shown = told; }

    State told, shown;
};
