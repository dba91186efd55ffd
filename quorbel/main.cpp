/*
 * Starts the panel and shows it maximised, unless a running instance takes the empty message, in
 * which case it ends with 0 before any window is built.
 */
#include <QScreen>

#include "common/widgets/program/single_instance.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/program/suite_application.h"
#include "quorbel/windows/quorbel.h"

int main(int argc, char *argv[]) {
    CSuiteApplication application(argc, argv);
    ExpectFingers();
    CSingleInstance instance(QStringLiteral("Quorbel"));
    if (instance.SendToRunning({})) {
        return 0;
    }
    // The application object must exist before the screen is asked.
    Quorbel window(QStringLiteral("Quorbel.ini"), QGuiApplication::primaryScreen()->availableGeometry().height());
    instance.StandFor(window);
    window.Refresh();
    window.showMaximized();
    return QApplication::exec();
}
