#pragma once

#include <QByteArray>
#include <QString>

/// Five fixtures that tests, benchmarks and screenshots can rely on. They are made as files, without the code that
/// reads them, so they also test that.
enum class GenericProfile {
    Dimmer,      ///< 1 channel
    Rgb,         ///< red, green, blue
    Rgbw,        ///< dimmer, shutter, red, green, blue, white
    Scanner,     ///< pan, tilt, colour wheel, gobo wheel, shutter, dimmer
    MovingHead,  ///< 16-bit pan and tilt, speed, dimmer, shutter, colours, gobos with rotation, prism, focus, zoom
};
constexpr GenericProfile kGenericProfiles[] = {GenericProfile::Dimmer, GenericProfile::Rgb, GenericProfile::Rgbw,
                                               GenericProfile::Scanner, GenericProfile::MovingHead};

/// Where the profile lies below the folder "Profiles/": "Generic/RGB.op1".
QString GetGenericProfilePath(GenericProfile profile);
/// The content of the file.
QByteArray GetGenericProfileXml(GenericProfile profile);

/// Creates "Generic/" with the five files in a folder "Profiles/"; false when that fails.
bool WriteGenericProfiles(const QString &profilesFolder);
