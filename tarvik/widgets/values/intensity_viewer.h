#pragma once

#include <QWidget>

/// A picture of an intensity from 1 to 10, with its number.
class CIntensityViewer : public QWidget {
    Q_OBJECT

public:
    explicit CIntensityViewer(QWidget *parent = nullptr);

    void SetIntensity(int newIntensity);
    int Intensity() const { return intensity; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int intensity = 5;
};
