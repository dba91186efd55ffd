#pragma once

#include <QAbstractButton>

/// The large button on which the user taps the beat.
class CBPMButton : public QAbstractButton {
public:
    explicit CBPMButton(QWidget *parent = nullptr);

    /// While taps are the only beats.
    void SetLit(bool on);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    bool isLit = false;
};
