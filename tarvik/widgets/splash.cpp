/*
 * Keeps one splash screen, made on demand and destroyed before the application object is gone, as
 * a widget must be.
 */
#include "tarvik/widgets/splash.h"

#include <QSplashScreen>
#include <memory>

#include "tarvik/model/settings/branding.h"

namespace {

std::unique_ptr<QSplashScreen> splash;

}  // namespace

void ShowSplashMessage(const QString &text) {
    if (!splash) {
        qAddPostRoutine(CloseSplash);  // whoever leaves early may not come to close it
        splash = std::make_unique<QSplashScreen>(QPixmap(GetBranding().splashPicture), Qt::WindowStaysOnTopHint);
        splash->show();
    }
    splash->showMessage(text, Qt::AlignLeft | Qt::AlignBottom, Qt::white);
}

void CloseSplash() {
    // Does nothing if no screen is open, so an explicit close and the post routine can both run.
    splash.reset();
}
