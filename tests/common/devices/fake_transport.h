/*
 * Joins the transport interface directly to a simulated device: Write hands over a packet and
 * queues the answers at once, and Read takes them from the queue in pieces of any size. No thread
 * or waiting is involved.
 */
#pragma once

#include "common/devices/transport/interface_transport.h"
#include "tests/common/devices/fake_interface.h"

/// Carries packets to an interface in memory, on the test's own thread.
class CFakeTransport : public InterfaceTransport {
public:
    explicit CFakeTransport(CFakeInterface &device) : device(device) {}

    int Count() override { return 1; }
    bool Open(int nth) override { return isOpen = nth == 0; }
    void Close() override { isOpen = false; }
    bool IsOpen() const override { return isOpen; }
    // Needs one whole packet per call, as nothing is pieced together here. A packet that the
    // device rejects still counts as written.
    bool Write(const QByteArray &packet, bool) override {
        for (const QByteArray &answer : device.Take(packet)) {
            answers += answer;
        }
        return true;
    }
    int Read(char *to, int room) override {
        const int length = qMin(room, answers.size());
        std::copy_n(answers.constData(), length, to);
        answers.remove(0, length);
        return length;
    }
    bool Flush() override { return true; }
    Rules GetRules() const override {
        Rules rules;
        rules.pollMs = 1;
        return rules;
    }

private:
    CFakeInterface &device;
    QByteArray answers;
    bool isOpen = true;
};
