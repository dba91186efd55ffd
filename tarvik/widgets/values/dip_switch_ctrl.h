#pragma once

#include <QWidget>

/// Shows how a fixture's ten switches stand for a DMX address. Some fixtures count from 0 on nine switches, others from
/// 1 on ten: a click chooses.
class CDipSwitchCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CDipSwitchCtrl(QWidget *parent = nullptr);

    /// 0 to 512; others change nothing.
    void SetAddress(int newAddress);
    void SetNineBit(bool on);
    /// A bit for each switch that is on.
    int Switches() const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int address = 0;
    bool nineBit = false;
};
