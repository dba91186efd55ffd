#pragma once

#include <QString>

/// Under which name and with which pictures a program runs. Each has a GetBranding() of its own.
struct Branding {
    QString productName;  // names the settings file, the effect library and the running instance
    QString brandName;    // the maker
    QString displayName;  // in titles
    QString version;
    QString windowIcon, splashPicture, aboutPicture, wizardLogo, optionsLogo;
    QString toolBarPicture;  // in the profile editor; empty for none
    QString firstLink, secondLink;
    bool showsCopyright = false;
    int kind = 0;             // 4 stacks picture and text in the about dialog
    quint8 edition = 0;       // 0 the maker's own, 1 to 24 other makers'
    bool subVariant = false;  // of edition 1
    bool ethernet = true;     // off hides every Ethernet interface
    int skin = 1;             // 1 to 4
};
