#pragma once

#include <QPixmap>
#include <QWidget>

class CProfileChannel;
class CProfilePreset;

/// What a colour dimmer gives at a level.
QColor GetDimmerColor(const CProfileChannel &channel, int level);

/// Shows what the level of a channel means: the picture of a preset, a colour, or both.
class CPresetPreview : public QWidget {
    Q_OBJECT

public:
    CPresetPreview(int pictureSize, QWidget *parent);

    /// Null for none.
    void SetPreset(const CProfilePreset *newPreset);
    /// A valid colour gets a frame.
    void SetColor(const QColor &newColor);
    QColor Color() const { return color; }

signals:
    void pressed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    const int pictureSize;
    const CProfilePreset *preset = nullptr;  // only compared: it may be gone
    QPixmap picture;
    QColor color;
};
