#include <QTimer>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/suite_application.h"
#include "common/windows/shell/single_instance.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/shell/grelmo.h"

int main(int argc, char *argv[]) {
    CSuiteApplication application(argc, argv);
    // Wizard, boxes and splash screen close before the main window is there.
    QApplication::setQuitOnLastWindowClosed(false);
    if (!SetupOem()) {
        ShowInformation(nullptr, QStringLiteral("ERROR"), QStringLiteral("OEM"));
        return 1;
    }
    QApplication::setApplicationName(ProductName());

    const QString argument = application.LaunchText();
    CSingleInstance instance(ProductName());
    if (instance.SendToRunning(argument)) {
        return 0;
    }

    Grelmo mapper(argument.startsWith('-') ? QString() : argument);
    QObject::connect(&instance, &CSingleInstance::messageReceived, &mapper, &Grelmo::HandleMessage);
    QObject::connect(&mapper, &Grelmo::closed, &instance, &CSingleInstance::Leave);
    QObject::connect(&mapper, &Grelmo::closed, &application, &QApplication::quit);
    QTimer::singleShot(0, &mapper, [&mapper] { mapper.startRoad.ShowWizard(); });
    return QApplication::exec();
}
