#pragma once

#include <QString>
#include <array>
#include <vector>

#include "common/base/universe.h"
#include "common/devices/wake_up.h"

/// What the DMX thread and the thread of one interface leave for each other: the newest frame of each port in both
/// directions, never a queue. No call waits for the interface.
class CDeviceMailbox {
public:
    static constexpr int kPorts = 4;

    // DMX thread
    void WriteDmxUniverse(int port, const quint8 *levels, bool askButtons = false);
    /// Asks an interface that sends nothing by itself for the input of a port.
    void RequestDmxInput(int port);
    /// Has the interface looked at for what it sends by itself.
    void PollMessages();
    /// Copies the input that arrived since the last call; returns how many levels, 0 for none.
    int ReadDmxInput(int port, quint8 *to);
    bool ReadButtons(quint8 state[3]);
    bool ReadText(QString &text);
    /// Forgets all that waits.
    void Clear();

    // Thread of the interface
    struct Output {
        int port = 0;
        bool askButtons = false;
        std::array<quint8, kUniverseChannels> levels;
    };
    bool TakeOutput(Output &output);
    bool TakeInputRequest(int &port);
    bool TakePoll();
    void PutInput(int port, const char *levels, int length);
    void PutButtons(const quint8 state[3]);
    void PutText(const QString &text);

    CWakeUp wakeUp;  ///< the interface's thread sleeps on it

private:
    /// The next marked port after the last one; false when there is none.
    static bool TakeTurn(std::array<bool, kPorts> &marked, int &last);

    struct Input {
        std::array<quint8, kUniverseChannels> levels;
        int length = 0;
    };

    std::mutex lock;
    std::array<Output, kPorts> outputs;
    std::array<bool, kPorts> outputFresh = {};
    std::array<bool, kPorts> inputWanted = {};
    std::array<Input, kPorts> inputs;
    std::vector<std::array<quint8, 3>> buttons;  ///< presses must not get lost between two passes
    std::vector<QString> texts;
    bool pollWanted = false;
    int lastSent = 0, lastAsked = 0;  ///< ports take turns, so that a slow interface serves all of them
};
