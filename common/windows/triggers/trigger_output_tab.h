#pragma once

#include <QWidget>

class CMidiTriggerBox;
class CSerialTextBox;
class CTriggerSet;

/// What a control sends back when it starts and stops: MIDI and a serial text.
class CTriggerOutputTab : public QWidget {
    Q_OBJECT

public:
    explicit CTriggerOutputTab(const CTriggerSet &set);

    void Apply(CTriggerSet &set) const;

    CMidiTriggerBox *midi;
    CSerialTextBox *serial;
};
