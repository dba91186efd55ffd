#pragma once

#include <QObject>
#include <QSet>
#include <memory>

#include "grelmo/effects/broadcast/chroma_broadcast.h"
#include "grelmo/windows/mapper_window.h"

class CAudioSpectrum;

/// What effects ask of the program from inside the tick: sound, the colour broadcast, a word to the user. All of it is
/// done after the tick.
class CEffectServices : public QObject, public CMapperWindow {
public:
    CEffectServices();
    ~CEffectServices() override;

    void StartSound();
    void StartBroadcast();
    /// Each text once, in a box that stops nothing.
    void Report(const QString &title, const QString &text);

    void AdvanceTime(int elapsedMs) override;
    void OptionsChanged() override;

private:
    void Listen();

    std::unique_ptr<CAudioSpectrum> sound;  // null until an effect wants it
    QString soundInput;                     // its name in the settings
    CChromaBroadcast broadcast;
    QSet<QString> reported;
};
