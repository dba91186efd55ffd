/*
 * Passes DMX frames, input requests, button states and texts between two threads under one mutex.
 * For each port the DMX thread overwrites a slot and marks it, then wakes the other thread, which
 * takes marked ports in turn; input comes back through a slot whose length tells whether it is
 * new. A frame that isn't fetched in time is replaced by the next one. Buttons and texts wait in
 * short lists instead, oldest first.
 */
#include "common/devices/device_mailbox.h"

#include <algorithm>
#include <cstring>

#include "common/base/universe.h"

namespace {

// More than a person can press between two passes; only a thread that stands still lets it fill up.
constexpr size_t kMaxWaiting = 32;

bool IsPort(int port) {
    return port >= 0 && port < CDeviceMailbox::kPorts;
}

}  // namespace

void CDeviceMailbox::WriteDmxUniverse(int port, const quint8 *levels, bool askButtons) {
    if (!IsPort(port)) {
        return;
    }
    {
        const std::lock_guard<std::mutex> guard(lock);
        Output &output = outputs[size_t(port)];
        // Copies a full universe, so levels must point to 512 bytes even if fewer are in use.
        std::memcpy(output.levels.data(), levels, kUniverseChannels);
        output.port = port;
        // Joined, not assigned: a wish for the buttons survives when a newer frame without one
        // replaces the frame before it was taken.
        output.askButtons |= askButtons;
        outputFresh[size_t(port)] = true;
    }
    // Notified after the lock is released, so that the woken thread needn't wait for it.
    wakeUp.Notify();
}

void CDeviceMailbox::RequestDmxInput(int port) {
    if (!IsPort(port)) {
        return;
    }
    {
        const std::lock_guard<std::mutex> guard(lock);
        inputWanted[size_t(port)] = true;
    }
    wakeUp.Notify();
}

void CDeviceMailbox::PollMessages() {
    {
        const std::lock_guard<std::mutex> guard(lock);
        pollWanted = true;
    }
    wakeUp.Notify();
}

int CDeviceMailbox::ReadDmxInput(int port, quint8 *to) {
    if (!IsPort(port)) {
        return 0;
    }
    const std::lock_guard<std::mutex> guard(lock);
    Input &input = inputs[size_t(port)];
    const int length = input.length;
    // The target needs room for up to 512 levels. Setting the length to 0 afterwards makes each
    // frame readable once.
    std::memcpy(to, input.levels.data(), size_t(length));
    input.length = 0;
    return length;
}

bool CDeviceMailbox::ReadButtons(quint8 state[3]) {
    const std::lock_guard<std::mutex> guard(lock);
    if (buttons.empty()) {
        return false;
    }
    std::copy(buttons.front().begin(), buttons.front().end(), state);
    buttons.erase(buttons.begin());
    return true;
}

bool CDeviceMailbox::ReadText(QString &text) {
    const std::lock_guard<std::mutex> guard(lock);
    if (texts.empty()) {
        return false;
    }
    text = texts.front();
    texts.erase(texts.begin());
    return true;
}

void CDeviceMailbox::Clear() {
    const std::lock_guard<std::mutex> guard(lock);
    // The levels stay in their slots, but without a mark or a length nobody gets them. The turns
    // go on from where they were.
    outputFresh = {};
    inputWanted = {};
    pollWanted = false;
    for (Output &output : outputs) {
        output.askButtons = false;
    }
    for (Input &input : inputs) {
        input.length = 0;
    }
    buttons.clear();
    texts.clear();
}

bool CDeviceMailbox::TakeTurn(std::array<bool, kPorts> &marked, int &last) {
    // Starts behind the last port and comes to that one at the end: with last = 1 and ports 0 and
    // 1 marked, it tries 2, 3 and 0, and takes 0.
    for (int i = 1; i <= kPorts; ++i) {
        const int port = (last + i) % kPorts;
        if (!marked[size_t(port)]) {
            continue;
        }
        marked[size_t(port)] = false;
        last = port;
        return true;
    }
    return false;
}

bool CDeviceMailbox::TakeOutput(Output &output) {
    const std::lock_guard<std::mutex> guard(lock);
    if (!TakeTurn(outputFresh, lastSent)) {
        return false;
    }
    output = outputs[size_t(lastSent)];
    // Cleared after the copy, so the taken frame carries the wish and the next one doesn't repeat
    // it.
    outputs[size_t(lastSent)].askButtons = false;
    return true;
}

bool CDeviceMailbox::TakeInputRequest(int &port) {
    const std::lock_guard<std::mutex> guard(lock);
    if (!TakeTurn(inputWanted, lastAsked)) {
        return false;
    }
    port = lastAsked;
    return true;
}

bool CDeviceMailbox::TakePoll() {
    const std::lock_guard<std::mutex> guard(lock);
    // Several calls of PollMessages before this one count as a single poll.
    return std::exchange(pollWanted, false);
}

void CDeviceMailbox::PutInput(int port, const char *levels, int length) {
    if (!IsPort(port) || length <= 0) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    Input &input = inputs[size_t(port)];
    // Longer input is cut to 512 levels. After shorter input, old levels remain behind the length,
    // where ReadDmxInput doesn't copy them.
    input.length = std::min(length, kUniverseChannels);
    std::memcpy(input.levels.data(), levels, size_t(input.length));
}

void CDeviceMailbox::PutButtons(const quint8 state[3]) {
    const std::lock_guard<std::mutex> guard(lock);
    // With 32 waiting, the oldest state makes room for the newest.
    if (buttons.size() == kMaxWaiting) {
        buttons.erase(buttons.begin());
    }
    buttons.push_back({state[0], state[1], state[2]});
}

void CDeviceMailbox::PutText(const QString &text) {
    const std::lock_guard<std::mutex> guard(lock);
    if (texts.size() == kMaxWaiting) {
        texts.erase(texts.begin());
    }
    texts.push_back(text);
}
