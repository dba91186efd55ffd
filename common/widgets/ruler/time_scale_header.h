#pragma once

#include <QWidget>

class CHSlider;

/// The zoom beside a time ruler: 0 shows everything.
class CTimeScaleHeader : public QWidget {
    Q_OBJECT

public:
    /// The slider's arrows change the zoom by arrowStep.
    explicit CTimeScaleHeader(int arrowStep, QWidget *parent = nullptr);

    /// Without a signal, and not while the user drags.
    void SetZoom(int percent);

signals:
    void zoomChanged(int percent);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    CHSlider *slider;
};
