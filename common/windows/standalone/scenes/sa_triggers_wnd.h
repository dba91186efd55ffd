#pragma once

#include <QWidget>

class CSaSession;
class QCheckBox;
class QComboBox;

/// What starts the current scene in an interface, beside buttons and calendar: remote control, contacts, DMX input.
class CSaTriggersWnd : public QWidget {
public:
    explicit CSaTriggersWnd(CSaSession &session);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void LayOutFull();
    void LayOutCompact();
    void Connect();
    void ShowTriggers();

    CSaSession &session;
    QComboBox *const remote, *const contact, *const contactType, *const dmxChannel, *const dmxLevel;
    QCheckBox *const restart, *const noRelease;
};
