#pragma once

#include <QLocalServer>
#include <QThread>
#include <atomic>

/// Only one program of a kind can drive the interfaces: a second start passes its argument to the running one and ends.
class CSingleInstance : public QObject {
    Q_OBJECT

public:
    /// `key` names the product; programs of the same key and user find each other.
    explicit CSingleInstance(const QString &key);
    ~CSingleInstance() override;

    /// True when a running instance took the text. Otherwise this program is the instance from now on.
    bool SendToRunning(const QString &text);
    /// The program is closing: a new start waits until this one is gone, and takes its place.
    void Leave() { isLeaving = true; }

signals:
    void messageReceived(const QString &text);

private:
    class CServer;
    void Listen();

    const QString key;
    std::atomic<bool> isLeaving = false;
    QThread listener;
};
