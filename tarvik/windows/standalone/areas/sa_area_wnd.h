#pragma once

#include <QWidget>

class CStepNumberEdit;

/// The first and the last address of one stand-alone area, each as universe and channel. Addresses run from 0 to 1023.
class CSaAreaWnd : public QWidget {
    Q_OBJECT

public:
    /// The first area begins where the memory does, and the last one ends there.
    CSaAreaWnd(int area, bool isLast);

    void ShowRange(int first, int last);

signals:
    void firstChanged(int address);
    void lastChanged(int address);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    struct Address {
        CStepNumberEdit *universe, *channel;
    };

    Address AddAddress(bool isFirst, bool isFixed);

    const int area;
    Address from{}, to{};
};
