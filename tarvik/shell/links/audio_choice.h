#pragma once

#include <QAudioDeviceInfo>
#include <QObject>

class CBeatDetector;
class CMainActions;
class CSoundMenuWnd;
class QToolButton;

/// Which sound devices the desk uses, and the volume button of the tool bar.
class CAudioChoice : public QObject {
    Q_OBJECT

public:
    CAudioChoice(CBeatDetector &detector, QWidget &window);

    void Start(CMainActions &actions);  // as the settings say; adds the button to the tool bar

    void SetAudioInputDevice(const QAudioDeviceInfo &device);
    void SetAudioOutputDevice(const QAudioDeviceInfo &device);
    bool HasInput() const { return !input.isNull(); }

    void OnSound();  // opens or closes the volume pop-up
    void OnVolume();
    void OnVolumeChanged(int percent);

private:
    void UseInput(const QAudioDeviceInfo &device);
    void UseOutput(const QAudioDeviceInfo &device);
    void ShowState();

    CBeatDetector &detector;
    QWidget &window;
    QAudioDeviceInfo input, output;
    QToolButton *button = nullptr;
    CSoundMenuWnd *popUp = nullptr;
};
