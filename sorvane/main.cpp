/*
 * Starts the program unless an instance already runs, in which case that one is notified and this
 * one ends with 0.
 */
#include <QScreen>

#include "common/base/qt_texts.h"
#include "common/widgets/program/single_instance.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/program/suite_application.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/sorvane.h"

int main(int argc, char *argv[]) {
    // Must come first, since the screen and the folder of the program are asked of it below.
    CSuiteApplication application(argc, argv);
    ExpectFingers();
    CSingleInstance instance(QStringLiteral("Sorvane"));
    if (instance.SendToRunning({})) {
        return 0;
    }
    SetLanguageOfQt(0);  // English numbers and dates, as all else here
    sorvane::ApplyDarkStyle();
    sorvane::Sorvane window(QCoreApplication::applicationDirPath() + QStringLiteral("/Sorvane.ini"),
                            QGuiApplication::primaryScreen()->availableGeometry().height());
    instance.StandFor(window);
    window.show();
    window.Start();
    return QApplication::exec();
}
