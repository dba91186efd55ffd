#include "common/widgets/program/single_instance.h"

#include <sys/stat.h>
#include <unistd.h>

#include <QApplication>
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QLocalSocket>
#include <QProcess>
#include <QStandardPaths>
#include <QWidget>
#include <QtEndian>
#include <memory>
#include <vector>

namespace {

constexpr int kAnswerMs = 500;
constexpr int kLeavingMs = 10000;
constexpr int kRetryMs = 50;
constexpr quint32 kLongestText = 65536;

/// In a folder that this user has for himself: in the common one, somebody else may have the name, or take it.
/// XDG_RUNTIME_DIR comes and goes with his sessions, and whoever starts the program by cron has none.
QString SocketOf(const QString &key) {
    const QString folder = QDir::tempPath() + QStringLiteral("/lighting-suite-%1").arg(getuid());
    mkdir(QFile::encodeName(folder), S_IRWXU);
    const bool isOurs = QFileInfo(folder).ownerId() == getuid();
    return (isOurs ? folder : QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation)) + '/' + key;
}

/// Reads exactly that many bytes; fewer when the other side is too slow or gone.
QByteArray ReadBytes(QLocalSocket &socket, int count) {
    const QDeadlineTimer deadline(kAnswerMs);
    while (socket.bytesAvailable() < count && socket.waitForReadyRead(int(deadline.remainingTime()))) {
    }
    return socket.read(count);
}

}  // namespace

void BringToFront(QWidget &window) {
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.raise();
    window.activateWindow();
}

/// Lives on a thread of its own, and so does each connection: neither a busy program nor a silent caller keeps a second
/// start waiting.
class CSingleInstance::CServer : public QLocalServer {
public:
    explicit CServer(CSingleInstance &instance) : owner(instance) { setSocketOptions(UserAccessOption); }
    ~CServer() override {
        close();
        for (const auto &thread : threads) {
            thread->wait();
        }
    }

    void Listen() {
        const QString name = SocketOf(owner.key);
        if (!listen(name)) {
            removeServer(name);  // a crashed instance left the name behind
            listen(name);
        }
        chmod(QFile::encodeName(name), S_IRWXU | S_ISVTX);  // the last bit keeps it when old files are cleaned away
    }

protected:
    void incomingConnection(quintptr descriptor) override {
        threads.erase(
            std::remove_if(threads.begin(), threads.end(), [](const auto &thread) { return thread->isFinished(); }),
            threads.end());
        threads.emplace_back(QThread::create([this, descriptor] { Serve(descriptor); }));
        threads.back()->start();
    }

private:
    void Serve(quintptr descriptor) {
        QLocalSocket socket;
        if (!socket.setSocketDescriptor(qintptr(descriptor))) {
            return;
        }
        const QByteArray head = ReadBytes(socket, 4);
        if (head.size() < 4) {
            return;
        }
        const quint32 length = qFromBigEndian<quint32>(head.constData());
        if (length > kLongestText) {
            return;
        }
        const QByteArray text = ReadBytes(socket, int(length));
        if (text.size() < int(length)) {
            return;
        }
        const bool hasGivenUp = !socket.waitForReadyRead(0) && socket.state() != QLocalSocket::ConnectedState;
        if (owner.isLeaving && !hasGivenUp) {
            return;  // it waits for this program to end, and takes its place
        }
        owner.isWanted = true;
        if (owner.isLeaving) {
            return;
        }
        socket.write(owner.key.toUtf8());
        socket.waitForBytesWritten(kAnswerMs);
        emit owner.messageReceived(QString::fromUtf8(text));
    }

    CSingleInstance &owner;
    std::vector<std::unique_ptr<QThread>> threads;
};

CSingleInstance::CSingleInstance(const QString &product) : key(product) {}

CSingleInstance::~CSingleInstance() {
    listener.quit();
    listener.wait();
    if (hasOneWindow && isWanted) {
        QProcess::startDetached(QCoreApplication::applicationFilePath(), {});
    }
}

bool CSingleInstance::SendToRunning(const QString &text) {
    const QByteArray bytes = text.toUtf8();
    QByteArray head(4, 0);
    qToBigEndian(quint32(bytes.size()), head.data());

    const QDeadlineTimer deadline(kLeavingMs);
    while (!deadline.hasExpired()) {
        QLocalSocket socket;
        socket.connectToServer(SocketOf(key));
        if (!socket.waitForConnected(kAnswerMs)) {
            Listen();
            return false;
        }
        socket.write(head + bytes);
        socket.waitForBytesWritten(kAnswerMs);
        if (socket.waitForReadyRead(kAnswerMs) || socket.state() == QLocalSocket::ConnectedState) {
            break;
        }
        QThread::msleep(kRetryMs);  // it hung up, since it is leaving
    }
    // Also without an answer: an instance runs, and two would fight for the interfaces.
    return true;
}

void CSingleInstance::StandFor(QWidget &window) {
    hasOneWindow = true;
    connect(this, &CSingleInstance::messageReceived, &window, [this, &window] {
        for (QWidget *shown : {&window, QApplication::activeModalWidget()}) {
            if (shown && shown->isVisible()) {
                isWanted = false;
                BringToFront(*shown);
            }
        }
    });
    connect(qApp, &QCoreApplication::aboutToQuit, this, &CSingleInstance::Leave);
    isWanted = false;  // who has started it once more until now gets the window that is about to open
}

void CSingleInstance::Listen() {
    auto *server = new CServer(*this);
    server->moveToThread(&listener);
    connect(&listener, &QThread::finished, server, &QObject::deleteLater);
    listener.start();
    QMetaObject::invokeMethod(
        server, [server] { server->Listen(); }, Qt::BlockingQueuedConnection);
}
