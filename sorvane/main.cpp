#include <QScreen>

#include "common/base/qt_texts.h"
#include "common/widgets/program/suite_application.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/sorvane.h"

int main(int argc, char *argv[]) {
    CSuiteApplication application(argc, argv);
    SetLanguageOfQt(0);  // English numbers and dates, as all else here
    sorvane::ApplyDarkStyle();
    sorvane::Sorvane window(QCoreApplication::applicationDirPath() + QStringLiteral("/Sorvane.ini"),
                            QGuiApplication::primaryScreen()->availableGeometry().height());
    window.show();
    window.Start();
    return QApplication::exec();
}
