/*
 * Fills one set of names, version and picture paths on the first request; later calls of
 * GetBranding() share that object.
 */
#include "grelmo/project/settings/branding.h"

#ifndef SUITE_EDITION
#define SUITE_EDITION 0
#endif

namespace {

Branding OwnBranding() {
    const QString pictures = QStringLiteral(":/Grelmo/Images/Brand/");
    Branding own;
    own.productName = own.displayName = QStringLiteral("Grelmo");
    own.brandName = QStringLiteral("Tavron");
    own.version = QString::fromLatin1(kProgramVersion);
    own.windowIcon = pictures + "Icon.png";
    own.splashPicture = pictures + "Splash.png";
    own.wizardLogo = pictures + "Wizard.png";
    own.aboutPicture = own.optionsLogo = pictures + "About.png";
    return own;
}

}  // namespace

bool SetupOem() {
    // OwnBranding() leaves `edition` at its default, so the check passes when that default equals
    // the number given to the build, 0 if none was given.
    return GetBranding().edition == SUITE_EDITION;
}

const Branding &GetBranding() {
    static const Branding branding = OwnBranding();
    return branding;
}

QString ProductName() {
    return GetBranding().productName;
}

QString BrandName() {
    return GetBranding().brandName;
}
