#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QTimer>

#include "common/widgets/modal_boxes.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/single_instance.h"
#include "tarvik/shell/tarvik.h"

namespace {

/// A show file, or "-" and the name of a key. The file may be named relative to the folder that the user is in, which
/// is about to be left.
QString TakeArgument() {
    const QString argument = QCoreApplication::arguments().value(1);
    const QFileInfo file(argument);
    return file.isFile() ? file.absoluteFilePath() : argument;
}

}  // namespace

int main(int argc, char *argv[]) {
    QApplication application(argc, argv);
    QApplication::setStyle(QStringLiteral("Fusion"));
    // Wizard, boxes and splash screen close before the main window is there.
    QApplication::setQuitOnLastWindowClosed(false);
    const QString argument = TakeArgument();
    QDir::setCurrent(QCoreApplication::applicationDirPath());

    if (!SetupOem()) {
        ShowInformation(nullptr, QStringLiteral("ERROR"), QStringLiteral("OEM"));
        return 1;
    }
    QApplication::setApplicationName(ProductName());

    CSingleInstance instance(ProductName());
    if (instance.SendToRunning(argument)) {
        return 0;
    }
    Tarvik desk(argument.startsWith('-') ? QString() : argument);
    QObject::connect(&instance, &CSingleInstance::messageReceived, &desk, &Tarvik::HandleMessage);
    QObject::connect(&desk, &Tarvik::closed, &instance, &CSingleInstance::Leave);
    QObject::connect(&desk, &Tarvik::closed, &application, &QApplication::quit);
    QTimer::singleShot(0, &desk, [&desk] { desk.startRoad.ShowWizard(); });
    return QApplication::exec();
}
