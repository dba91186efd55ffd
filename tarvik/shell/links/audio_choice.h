#pragma once

#include <QAudioDeviceInfo>
#include <QObject>
#include "tarvik/windows/main_wnd.h"

class CBeatDetector;
class CMainActions;
class CSoundMenuWnd;
class QToolButton;

/// Which sound devices the desk uses, and the volume button of the tool bar.
class CAudioChoice : public QObject, public AudioDevices {
    Q_OBJECT

public:
    CAudioChoice(CBeatDetector &detector, QWidget &window);

    void Start(CMainActions &actions);  // as the settings say; adds the button to the tool bar

    QString InputName() const override { return input.deviceName(); }
    QString OutputName() const override;
    void SetAudioInputDevice(const QAudioDeviceInfo &device) override;
    void SetAudioOutputDevice(const QAudioDeviceInfo &device) override;
    bool HasInput() const { return !input.isNull(); }

    void OnSound();  // opens or closes the volume pop-up
    void OnVolume();
    void OnVolumeChanged(int percent);

private:
    void UseInput(const QAudioDeviceInfo &device);
    void UseOutput(const QAudioDeviceInfo &device);
    void UseVolume(int percent);
    void ShowState();

    CBeatDetector &detector;
    QWidget &window;
    QAudioDeviceInfo input;
    QToolButton *button = nullptr;
    CSoundMenuWnd *popUp = nullptr;
};
