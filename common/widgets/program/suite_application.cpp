#include "common/widgets/program/suite_application.h"

#include <QDir>
#include <QFileInfo>

#include "common/widgets/program/end_signals.h"
#include "common/widgets/program/screen_place.h"

CSuiteApplication::CSuiteApplication(int &argc, char **argv)
    : QApplication(argc, argv), launchText(arguments().value(1)) {
    setStyle(QStringLiteral("Fusion"));
    setAttribute(Qt::AA_UseHighDpiPixmaps);
    KeepAllWindowsOnScreen();
    CloseWindowsOnEndSignals();
    if (const QFileInfo file(launchText); file.isFile()) {
        launchText = file.absoluteFilePath();
    }
    QDir::setCurrent(applicationDirPath());
}
