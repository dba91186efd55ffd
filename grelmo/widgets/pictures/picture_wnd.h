#pragma once

#include <QImage>
#include <QWidget>

/// Shows a picture as large as fits, on black, and lets the user pick a colour from it.
class CPictureWnd : public QWidget {
    Q_OBJECT

public:
    explicit CPictureWnd(bool picks, QWidget *parent = nullptr);

    void SetImage(const QImage &newImage);

signals:
    /// With its alpha; 0 beside the picture.
    void colorPicked(QRgb color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    QRect PictureRect() const;

    const bool picks;
    QImage image;
};
