#pragma once

#include <QByteArray>

class CWakeUp;

// Carries packets to one interface and back: USB, FTDI or datagrams. Belongs to the thread that serves the interface.
class InterfaceTransport {
public:
    virtual ~InterfaceTransport() = default;

    // Opens the nth interface of its kind that is free; those on the network know their address and take only 0.
    // False when there is none, or when the thread is told to end.
    virtual bool Open(int nth) = 0;
    virtual void Close() = 0;
    virtual bool IsOpen() const = 0;

    // With waitReady it waits for a busy interface; without, a busy one is a failure.
    virtual bool Write(const QByteArray &packet, bool waitReady) = 0;
    // What has arrived: 0 for nothing yet, negative when the connection is broken. Never waits.
    virtual int Read(char *to, int room) = 0;
    // Forgets what is on its way.
    virtual bool Flush() = 0;

    struct Rules {
        bool datagrams = false;   // each read is one whole packet
        bool cipherAll = false;   // payloads are ciphered even when the request doesn't ask for it
        int firstResendMs = 0;    // an unanswered request is sent again after this time; 0 for never
        bool resendOnce = false;  // otherwise again and again
        int pollMs = 0;           // how often to look for an answer; 0 when arriving bytes wake the thread
    };
    virtual Rules GetRules() const = 0;

    // Only USB interfaces have these: the variant of their transfers (1 or 2, else 0) and requests that answer one byte
    // (-1 on failure).
    virtual int UsbVariant() const { return 0; }
    virtual int ControlByte(int /*request*/) { return -1; }
};
