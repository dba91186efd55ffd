#pragma once

#include <QTimer>

#include "common/platform/wakefulness.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/single_instance.h"
#include "common/widgets/program/suite_application.h"

/// The `main` of a program whose main window has a start road: hands its argument to the instance that runs already, or
/// shows the start wizard and runs until the main window has closed. `setUpBranding` tells whether the edition is
/// known.
template <class MainWindow>
int RunProgram(int argc, char *argv[], bool (*setUpBranding)(), QString (*productName)()) {
    CSuiteApplication application(argc, argv);
    // Wizard, boxes and splash screen close before the main window is there.
    QApplication::setQuitOnLastWindowClosed(false);
    if (!setUpBranding()) {
        ShowError(nullptr, QStringLiteral("ERROR"), QStringLiteral("OEM"));
        return 1;
    }
    QApplication::setApplicationName(productName());

    const QString argument = application.LaunchText();
    CSingleInstance instance(productName());
    if (instance.SendToRunning(argument)) {
        return 0;
    }
    KeepAwake();
    MainWindow window(argument.startsWith('-') ? QString() : argument);
    QObject::connect(&instance, &CSingleInstance::messageReceived, &window, &MainWindow::HandleMessage);
    QObject::connect(&window, &MainWindow::closed, &instance, &CSingleInstance::Leave);
    QObject::connect(&window, &MainWindow::closed, &application, &QApplication::quit);
    QTimer::singleShot(0, &window, [&window] { window.startRoad.ShowWizard(); });
    return QApplication::exec();
}
