#include "tarvik/widgets/colors/saved_colors.h"

#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"

// The settings file holds one number for each colour, with red in its lowest byte and white in its highest.

Rgbw GetSavedColor(int n) {
    if (n < 0 || n >= kSavedColors || !GetOptions()) {
        return {255, 255, 255, 255};
    }
    const quint32 number = GetOptions()->colorPresets[n];
    return {quint8(number), quint8(number >> 8), quint8(number >> 16), quint8(number >> 24)};
}

void SaveColor(int n, const Rgbw &color) {
    if (n >= 0 && n < kSavedColors && GetOptions()) {
        GetOptions()->colorPresets[n] =
            quint32(color.red) | quint32(color.green) << 8 | quint32(color.blue) << 16 | quint32(color.white) << 24;
    }
}
