/*
 * Puts off what effects ask for with timers of zero length, which fire once control is back in the
 * event loop. Sound, once started, is handed to the effects through the mapper's state at each
 * AdvanceTime.
 */
#include "grelmo/shell/effect_services.h"

#include <QTimer>

#include "common/base/texts.h"
#include "common/platform/audio_devices.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/effects/sound/audio_spectrum.h"
#include "grelmo/project/access.h"
#include "grelmo/project/settings/options_store.h"

CEffectServices::CEffectServices() = default;

// Defined here because the header only declares CAudioSpectrum, and deleting it needs the whole
// type.
CEffectServices::~CEffectServices() = default;

void CEffectServices::StartSound() {
    // Later calls find the object and do nothing, even before Listen has run.
    if (!sound) {
        sound = std::make_unique<CAudioSpectrum>();
        QTimer::singleShot(0, this, [this] { Listen(); });
    }
}

void CEffectServices::Listen() {
    soundInput = GetOptions()->audioDevices.input;
    sound->Start(FindAudioDevice(QAudio::AudioInput, soundInput));
}

void CEffectServices::OptionsChanged() {
    // Other changes of the options leave the running input alone.
    if (sound && soundInput != GetOptions()->audioDevices.input) {
        Listen();
    }
}

void CEffectServices::AdvanceTime(int) {
    if (sound) {
        GetMapper().state.sound = sound->Levels();
    }
}

void CEffectServices::StartBroadcast() {
    QTimer::singleShot(0, this, [this] {
        if (!broadcast.Start()) {
            Report(QStringLiteral("Chroma Broadcast Initialization"),
                   QStringLiteral("Chroma Broadcast Initialization Failed."));
        }
    });
}

void CEffectServices::Report(const QString &title, const QString &text) {
    if (!reported.contains(text)) {
        // Noted before the box is posted, so a second call in the same tick finds it. The title
        // doesn't count.
        reported += text;
        QTimer::singleShot(0, this, [title, text] { PostInformation(title, TranslateMessage(text)); });
    }
}
