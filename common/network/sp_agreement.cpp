/*
 * Decides when to ask the other side and for what: Advance takes the passed time and returns the
 * kind of message that is due, or None. A question stays open until an answer arrives, and is
 * repeated while it is. An echo whose sent count differs from the one heard before leads to a
 * Register, which goes out until OnState.
 */
#include "common/network/sp_agreement.h"

#include <QJsonObject>
#include <algorithm>

#include "common/network/sp_messages.h"

namespace {

constexpr int kAskAgainMs = 300, kSilentMs = 1500, kAskSilentMs = 1000, kAskFullMs = 2000;
constexpr int kCheckMs = 500;   // after a deed
constexpr int kQuietMs = 1000;  // after which the user has let go of a fader
const QString kSent = QStringLiteral("sent");

}  // namespace

void CSpAgreement::Begin() {
    heard = 0;
    isUnsure = false;
    EndQuestion();
    RequestState();
}

SpKind CSpAgreement::Advance(int elapsedMs) {
    dueMs -= elapsedMs;
    sinceDeedMs = std::min(sinceDeedMs + elapsedMs, kQuietMs);
    // A long step counts as no more than kLongestStepMs, so that a pause in the calls isn't
    // mistaken for silence.
    openMs += isOpen ? std::min(elapsedMs, kLongestStepMs) : 0;
    if (dueMs > 0) {
        return SpKind::None;
    }
    if (isUnsure && sinceDeedMs >= kQuietMs) {
        isUnsure = false;
        needsState = true;
    }
    isOpen = true;
    dueMs = IsSilent() ? kAskSilentMs : kAskAgainMs;
    return needsState ? SpKind::Register : SpKind::Ping;
}

/// An earlier program sends the 0 back.
QByteArray CSpAgreement::PingContent() {
    return SpObject({SpMember("sent", 0)});
}

void CSpAgreement::RequestState() {
    needsState = true;
    dueMs = 0;
}

void CSpAgreement::Distrust() {
    isInDoubt = true;
    RequestState();
}

void CSpAgreement::OnDeed() {
    isUnsure = true;
    sinceDeedMs = 0;
    dueMs = std::min(dueMs, kCheckMs);
}

void CSpAgreement::OnEcho(const QJsonObject &content) {
    const int sent = content[kSent].toInt();
    // Worked out before openMs and heard are overwritten below. With heard 7 and sent 9 something
    // was missed, while a sent of 0 tells nothing.
    const bool hasMissed = IsSilent() || (sent > 0 && heard != sent);
    heard = sent;
    EndQuestion();
    if (hasMissed || needsState) {
        RequestState();
    }
}

void CSpAgreement::OnState() {
    needsState = isInDoubt = false;
    EndQuestion();
}

void CSpAgreement::OnRefusal() {
    RequestState();
    EndQuestion();
    // Comes last, as both calls above may set dueMs too.
    dueMs = kAskFullMs;
}

bool CSpAgreement::IsSilent() const {
    return openMs > kSilentMs;
}

void CSpAgreement::EndQuestion() {
    openMs = 0;
    if (std::exchange(isOpen, false)) {
        dueMs = isUnsure ? kCheckMs : pingMs;
    }
}
