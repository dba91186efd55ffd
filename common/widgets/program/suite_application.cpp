#include "common/widgets/program/suite_application.h"

#include <malloc.h>

#include <QDir>
#include <QFileInfo>

#include "common/platform/desktop_letters.h"
#include "common/platform/touch_screen.h"
#include "common/widgets/program/attendance.h"
#include "common/widgets/program/end_signals.h"
#include "common/widgets/program/key_repeats.h"
#include "common/widgets/program/late_presses.h"
#include "common/widgets/program/page_wheel.h"
#include "common/widgets/program/program_style.h"
#include "common/widgets/program/screen_place.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/program/window_places.h"

namespace {

constexpr const char *kPlatform = "QT_QPA_PLATFORM", *kFontDots = "QT_FONT_DPI", *kPlainMouse = "QT_XCB_NO_XI2";
constexpr const char *kX11First = "xcb;wayland";

/// What counts for all that Qt starts while the application is built.
int &Prepare(int &argc) {
    mallopt(M_ARENA_MAX, 2);  // else each thread leaves a heap of its own in pieces, and memory grows for weeks

    // Only X11 lets a program place its windows and move the pointer, and a Wayland session offers it, too.
    if (!qEnvironmentVariableIsSet(kPlatform)) {
        qputenv(kPlatform, kX11First);
    }

    // The X server passes a finger off as a mouse. Qt itself would take no more touches after one that closed a window.
    if (HasTouchScreen()) {
        qputenv(kPlainMouse, "1");
    }

    // Letters, icons and places grow together.
    const int dots = qgetenv(kPlatform).startsWith("xcb") ? LetterDots() : 96;  // Wayland enlarges whole windows
    qputenv(kFontDots, QByteArray::number(dots));
    if (dots > 96) {
        QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
        QGuiApplication::setHighDpiScaleFactorRoundingPolicy(Qt::HighDpiScaleFactorRoundingPolicy::PassThrough);
    }
    return argc;
}

}  // namespace

CSuiteApplication::CSuiteApplication(int &argc, char **argv)
    : QApplication(Prepare(argc), argv), launchText(arguments().value(1)) {
    // Viewers and browsers that it starts decide for themselves.
    qunsetenv(kFontDots);
    qunsetenv(kPlainMouse);
    if (qgetenv(kPlatform) == kX11First) {
        qunsetenv(kPlatform);
    }
    // Any file will do: KDE then leaves the program's colours alone when the user takes others.
    setProperty("KDE_COLOR_SCHEME_PATH", QStringLiteral("kdeglobals"));
    setStyle(new CProgramStyle);
    setAttribute(Qt::AA_UseHighDpiPixmaps);
    KeepAllWindowsOnScreen();
    new CWindowPlaces(this);
    LeaveWheelToPages();
    CloseWindowsOnEndSignals();
    new CKeyRepeats(this);
    new CLatePresses(this);
    new CSteadyClicks(this);
    if (HasTouchScreen()) {
        ExpectFingers();
    }
    new CAttendance(this);
    if (const QFileInfo file(launchText); file.isFile()) {
        launchText = file.absoluteFilePath();
    }
    QDir::setCurrent(applicationDirPath());
}
