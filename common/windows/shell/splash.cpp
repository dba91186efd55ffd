#include "common/windows/shell/splash.h"

#include <QSplashScreen>
#include <memory>

namespace {

std::unique_ptr<QSplashScreen> splash;
QString splashPicture;

}  // namespace

void SetSplashPicture(const QString &path) {
    splashPicture = path;
}

void ShowSplashMessage(const QString &text) {
    if (!splash) {
        qAddPostRoutine(CloseSplash);  // whoever leaves early may not come to close it
        splash = std::make_unique<QSplashScreen>(QPixmap(splashPicture), Qt::WindowStaysOnTopHint);
        splash->show();
    }
    splash->showMessage(text, Qt::AlignLeft | Qt::AlignBottom, Qt::white);
}

void CloseSplash() {
    splash.reset();
}
