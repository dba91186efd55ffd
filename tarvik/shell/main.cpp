#include <QTimer>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/suite_application.h"
#include "common/windows/shell/single_instance.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/tarvik.h"

int main(int argc, char *argv[]) {
    CSuiteApplication application(argc, argv);
    // Wizard, boxes and splash screen close before the main window is there.
    QApplication::setQuitOnLastWindowClosed(false);
    const QString argument = application.LaunchText();

    if (!SetupOem()) {
        ShowError(nullptr, QStringLiteral("ERROR"), QStringLiteral("OEM"));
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
