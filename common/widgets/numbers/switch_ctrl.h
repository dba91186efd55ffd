#pragma once

#include <QPixmap>
#include <QWidget>

/// An on/off switch drawn from two pictures, with an icon before it if wanted.
class CSwitchCtrl : public QWidget {
    Q_OBJECT

public:
    /// The size of the switch itself. The background may be invalid: then what lies below shows through.
    CSwitchCtrl(const QPixmap &on, const QPixmap &off, const QSize &size, const QColor &background,
                QWidget *parent = nullptr);

    /// A square icon of the switch's height. Clicks count on the switch alone.
    void SetIcon(const QPixmap &picture);
    void SetState(bool on);  ///< without a signal
    bool State() const { return state; }

signals:
    void stateChanged(bool on);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    const QPixmap onPicture, offPicture;
    const QColor background;
    QPixmap icon;
    QRect switchRect;
    bool state = false;
};
