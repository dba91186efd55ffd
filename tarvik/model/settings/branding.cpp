/*
 * Builds the table of edition records and keeps one of them as the current one for the whole
 * program. SetupOem picks the record of the edition set at build time, and the getters read it.
 * COptionsStore takes its file names from ProductName when it is constructed, so SetupOem has to
 * run before that.
 */
#include "tarvik/model/settings/branding.h"

#include <map>

#ifndef SUITE_EDITION
#define SUITE_EDITION 0
#endif

namespace {

/// One record for each edition. The maker's own is edition 0.
std::map<int, Branding> MakeBrandings() {
    const QString pictures = QStringLiteral(":/Tarvik/Images/Oem/");
    Branding own;
    own.productName = own.brandName = own.displayName = QStringLiteral("Tarvik");
    own.version = QString::fromLatin1(kProgramVersion);
    own.skin = 4;  // houses are dark
    own.windowIcon = pictures + "WindowIcon.png";
    own.splashPicture = pictures + "Splash.png";
    own.aboutPicture = pictures + "About.png";
    own.wizardLogo = pictures + "WizardLogo.png";
    own.optionsLogo = pictures + "OptionsLogo.png";
    return {{0, own}};
}

Branding &Current() {
    static Branding current = MakeBrandings().at(0);
    return current;
}

}  // namespace

bool SetupOem() {
    const auto brandings = MakeBrandings();
    const auto found = brandings.find(SUITE_EDITION);
    // On failure the current record isn't touched, so the getters go on returning that of edition
    // 0.
    if (found == brandings.end() || found->second.productName.isEmpty()) {
        return false;
    }
    Current() = found->second;
    return true;
}

const Branding &GetBranding() {
    return Current();
}

QString ProductName() {
    return GetBranding().productName;
}

QString BrandName() {
    return GetBranding().brandName;
}
