#include <QScreen>

#include "common/widgets/program/suite_application.h"
#include "quorbel/windows/quorbel.h"

int main(int argc, char *argv[]) {
    CSuiteApplication application(argc, argv);
    Quorbel window(QStringLiteral("Quorbel.ini"), QGuiApplication::primaryScreen()->availableGeometry().height());
    window.Refresh();
    window.showMaximized();
    return QApplication::exec();
}
