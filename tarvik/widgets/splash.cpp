#include "tarvik/widgets/splash.h"

#include <QSplashScreen>
#include <memory>

#include "tarvik/model/branding.h"

static std::unique_ptr<QSplashScreen> splash;

void ShowSplashMessage(const QString &text) {
    if (!splash) {
        splash = std::make_unique<QSplashScreen>(QPixmap(GetBranding().splashPicture), Qt::WindowStaysOnTopHint);
        splash->show();
    }
    splash->showMessage(text, Qt::AlignLeft | Qt::AlignBottom, Qt::white);
}

void CloseSplash() {
    splash.reset();
}
