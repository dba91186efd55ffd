/*
 * Fills in the defaults that need a call or another setting, and turns the beat's speed into a
 * period.
 */
#include "tarvik/model/app_settings.h"

#include <QtCore/QCoreApplication>

#include "tarvik/model/branding.h"

CAppSettings::CAppSettings(const QString &fileName)
    : settingsPath(QCoreApplication::applicationDirPath() + '/' + fileName) {
    artNetIn.shortName = ProductName();
    artNetIn.longName = QStringLiteral("%1 - %2").arg(BrandName(), ProductName());
    beatTriggers.onOff.Init(false, false, true, false);
    beatTriggers.manual.Init(true, false, true, false);
    beatTriggers.press.Init(true, false, true, false);
    beatTriggers.fader.Init(beat.minBpm, beat.maxBpm);
    colorPresets.fill(0xFFFFFFFF);
    positionPresets.fill({32767, 32767});
}

// In milliseconds: 120 bpm give 500. A speed of 0 or less gives 1000 instead of a division by
// zero.
int CAppSettings::BeatPeriod() const {
    return beat.bpm > 0 ? 60000 / beat.bpm : 1000;
}
