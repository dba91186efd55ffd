#pragma once

#include <QWidget>

class CTriggerSet;

/// A flat button with a text, lit while it is held.
class CVNButton : public QWidget {
    Q_OBJECT

public:
    explicit CVNButton(const QString &text, QWidget *parent = nullptr);

signals:
    void pressed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    const QString text;
    bool active = false;
};

/// Says "on" or "off"; every click flips it.
class COnOffCtrl : public QWidget {
    Q_OBJECT

public:
    explicit COnOffCtrl(QWidget *parent = nullptr);

    void SetState(bool on);  ///< without a signal
    bool State() const { return state; }

signals:
    void stateChanged(bool on);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool state = false;
};

/// The bar below a fader that tells by which triggers it is driven. Its owner opens the trigger editor on a press.
class CSliderTriggerCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CSliderTriggerCtrl(QWidget *parent = nullptr);

    void ShowTriggers(const CTriggerSet &triggers);
    void ShowMarks(bool midi, bool dmx);

signals:
    void pressed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool midiMark = false;
    bool dmxMark = false;
};
