/*
 * Prints a line for each thing that a test wants to know: a first or repeated start, the port
 * taken or busy, text typed, datagrams received. Certain words typed into its one field make it
 * crash, complain or broadcast.
 */
#include <QApplication>
#include <QFile>
#include <QLineEdit>
#include <QUdpSocket>
#include <QVBoxLayout>
#include <QWidget>
#include <cstdio>

/// The smallest program that does what the suite's programs do to a machine: it shows a window, takes a fixed port,
/// answers the network and writes a file beside itself. The harness is tested with it.
class CSampleWnd : public QWidget {
public:
    CSampleWnd() {
        setWindowTitle("Sample");
        setStyleSheet("background: #204060; color: white");
        auto *layout = new QVBoxLayout(this);
        layout->addWidget(&edit);
        connect(&edit, &QLineEdit::textChanged, this, [this](const QString &text) {
            printf("text %s\n", qPrintable(text));
            // Output to a file is buffered, and abort() would lose what is still in the buffer.
            fflush(stdout);
            if (text == "crash") {
                abort();
            }
            if (text == "complain") {
                // A connection by name is checked only when it runs, so this compiles and makes Qt
                // print the warning that the harness looks for.
                connect(&edit, SIGNAL(noSuchSignal()), this, SLOT(close()));
            }
            if (text == "call") {
                socket.writeDatagram("hello", QHostAddress("10.0.0.255"), 8093);
            }
        });
        printf("port %s\n", socket.bind(QHostAddress::AnyIPv4, 8093) ? "taken" : "busy");
        fflush(stdout);
        connect(&socket, &QUdpSocket::readyRead, this, [this] {
            while (socket.hasPendingDatagrams()) {
                QByteArray data(int(socket.pendingDatagramSize()), 0);
                QHostAddress sender;
                socket.readDatagram(data.data(), data.size(), &sender);
                printf("%s from %s\n", data.constData(), qPrintable(sender.toString()));
                fflush(stdout);
            }
        });
        showMaximized();
    }

private:
    QLineEdit edit;
    QUdpSocket socket;
};

int main(int argc, char **argv) {
    QApplication application(argc, argv);
    QFile file(QApplication::applicationDirPath() + "/Sample.ini");
    // Has to be asked before the file is opened, since opening it for writing creates it.
    printf("start %s\n", file.exists() ? "again" : "first");
    fflush(stdout);
    if (!file.open(QIODevice::WriteOnly)) {
        return 1;
    }
    CSampleWnd window;
    return QApplication::exec();
}
