#pragma once

#include <QLocalServer>
#include <QThread>
#include <atomic>

class QWidget;

/// For who has just asked for it elsewhere. It may be minimised.
void BringToFront(QWidget &window);

/// Only one program of a kind can drive the interfaces, or hear what its desk answers: a second start passes its
/// argument to the running one and ends.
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
    /// All that there is to do for a program with one window: a second start brings it to the front. One that has ended
    /// in vain, since the window was just about to close, is made up for.
    void StandFor(QWidget &window);

signals:
    void messageReceived(const QString &text);

private:
    class CServer;
    void Listen();

    const QString key;
    std::atomic<bool> isLeaving = false;
    bool hasOneWindow = false;
    std::atomic<bool> isWanted = false;  ///< a second start has ended, and its user hasn't got the window yet
    QThread listener;
};
