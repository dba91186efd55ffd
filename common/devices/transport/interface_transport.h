#pragma once

#include <QByteArray>
#include <QHostAddress>
#include <functional>

/// Carries packets to one interface and back: USB, FTDI or datagrams. Belongs to the thread that serves the interface.
class InterfaceTransport {
public:
    virtual ~InterfaceTransport() = default;

    /// How many interfaces of its kind may be there now, those in use included.
    virtual int Count() = 0;
    /// Tells the nth of them from all others until its cable is pulled. Only USB interfaces have this.
    virtual QString Place(int /*nth*/) { return {}; }
    /// False when another program of this computer has the nth of them; else it is this program's until it is closed.
    /// Only interfaces on the network can be opened all the same.
    virtual bool Claim(int /*nth*/) { return true; }
    /// Opens the nth of them; false when it is no such interface, in use, or gone.
    virtual bool Open(int nth) = 0;
    virtual void Close() = 0;
    virtual bool IsOpen() const = 0;

    /// With waitReady it waits for a busy interface as long as it takes; without, only a moment.
    virtual bool Write(const QByteArray &packet, bool waitReady) = 0;
    /// What has arrived: 0 for nothing yet, negative when the connection is broken. Never waits.
    virtual int Read(char *to, int room) = 0;
    /// Forgets what is on its way.
    virtual bool Flush() = 0;

    struct Rules {
        bool datagrams = false;   ///< each read is one whole packet
        bool cipherAll = false;   ///< payloads are ciphered even when the request doesn't ask for it
        int resendMs = 0;         ///< an unanswered request is sent again after this time; 0 for never
        bool resendOnce = false;  ///< otherwise again and again
        int pollMs = 0;           ///< how often to look for an answer; 0 when arriving bytes wake the thread
    };
    virtual Rules GetRules() const = 0;

    /// Only USB interfaces have these: the variant of their transfers (1 or 2, else 0) and requests that answer one
    /// byte (-1 on failure).
    virtual int UsbVariant() const { return 0; }
    virtual int ControlByte(int /*request*/) { return -1; }

    /// Only interfaces on the network have these: one restarts, perhaps at a new address, and one that was looked for
    /// is where it was opened last, at the address that is returned.
    virtual void ExpectAt(const QHostAddress & /*address*/) {}
    virtual QHostAddress SettleDown() { return {}; }

    /// How transports wait; false when the thread is told to end.
    std::function<bool(int ms)> sleep = [](int) { return false; };
};
