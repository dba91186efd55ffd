/*
 * Translates between the user's settings, the options stored for an interface, and the triggers of
 * scenes. ApplySaConfig and ReadSaConfig are counterparts, but reading puts defaults in place of
 * what is unknown or doesn't fit. SetSaTrigger turns values counted from 0 into ones counted from
 * 1, where 0 means none.
 */
#include "common/standalone/sa_show.h"

#include <algorithm>

#include "common/standalone/sa_config.h"
#include "common/triggers/sa_time_trigger.h"

namespace {

constexpr int kMaxButton = 80, kMaxContact = 127;

}  // namespace

void ApplySaConfig(const CSaConfig &config, bool hasSettings, int maxChannels, SaOptions &options) {
    // An input always needs its channels, a second output only when a universe is assigned to it.
    const bool hasSecond = config.ioMode == 2 || (config.ioMode == 1 && config.universes[1] >= 0);
    options.channels = {std::min(config.channelCounts[0], maxChannels),
                        hasSecond ? std::min(config.channelCounts[1], maxChannels) : 0};
    options.portConfig = config.ioMode;
    options.slave = config.slave;
    options.summerTime = config.summerTime;
    options.merge = hasSettings && config.ioMode == 2 && config.mergeInOut;
    options.desynchro = hasSettings && config.msDesynchro;
    options.ltp = hasSettings && config.msLtp;
    options.noRelease = hasSettings && config.msNoRelease;
    options.displayOff = hasSettings && config.displayOff;
    options.option41 = hasSettings && config.option41;
    options.msActive = hasSettings && config.msActive;
}

void ReadSaConfig(const SaOptions &options, bool hasSettings, bool mergeOnly, CSaConfig &config) {
    const SaOptions none;
    const bool isKnown = hasSettings && !options.isBlank;
    // Without known settings the defaults are read, so most fields are reset instead of keeping
    // their old values.
    const SaOptions &read = isKnown ? options : none;
    config.ioMode = read.portConfig > 2 || (read.portConfig == 1 && mergeOnly) ? 0 : read.portConfig;
    config.slave = read.slave;
    config.mergeInOut = read.merge;
    config.msDesynchro = read.desynchro;
    config.msLtp = read.ltp;
    config.msNoRelease = read.noRelease;
    config.msActive = read.msActive;
    config.summerTime = read.summerTime;
    // A blank interface leaves the user's choice alone; a written one without settings sets it to
    // false.
    if (!options.isBlank) {
        config.displayOff = read.displayOff;
    }
    if (isKnown) {
        config.option41 = read.option41;
    } else {
        config.universes[1] = -1;
        config.channelCounts[1] = 0;
    }
}

// The trigger is built afresh and replaces the old one at the end, so no earlier condition
// survives.
void SetSaTrigger(const CSaTimeTrigger &from, SaScene &scene) {
    SaTrigger to;
    // Buttons 0 to 79 become 1 to 80; -1 and anything above give 0.
    to.button = from.button >= 0 && from.button < kMaxButton ? from.button + 1 : 0;
    to.contact = from.contact >= 0 && from.contact < kMaxContact ? from.contact + 1 : 0;
    to.contactType = to.contact > 0 ? from.contactType : 0;
    to.remote = from.remote;
    // Channel 3 at level 255 gives 3 * 256 + 255 = 1023. Without a channel the level is dropped
    // too.
    to.dmxInput = quint16(from.dmxInChannel == 0 ? 0 : from.dmxInChannel << 8 | from.dmxInLevel);
    to.restart = from.restart;
    to.noRelease = from.noRelease;
    scene.repeats = from.repeat;
    scene.months = from.months;
    scene.weekdays = from.days;

    if (from.hasStart) {
        to.startDate = from.startDate;
        to.startTime = from.startTime;
        if (from.hasEnd) {
            to.endDate = from.endDate;
        }
        // A repeating scene takes its end time by releaseTime, even without an end date; one that
        // runs once needs hasEnd.
        if (from.repeat ? from.releaseTime : from.hasEnd) {
            to.endTime = from.endTime;
        }
    }
    if (from.hasStart && from.repeat) {
        to.dayStart = from.dayStart;
        to.dayStop = from.dayStop;
        // Sensitivities count only together with a light value; if both values are 0, all four
        // stay 0.
        if (from.startLightValue != 0 || from.stopLightValue != 0) {
            to.startLight = from.startLightValue;
            to.stopLight = from.stopLightValue;
            to.startSensitivity = from.startLightSense;
            to.stopSensitivity = from.stopLightSense;
        }
    }
    scene.trigger = to;
}
