#pragma once

#include <QStackedWidget>
#include <array>

namespace sorvane {

class CColorCircle;
class CColorViewer;
class CSliderCtrl;

/// One colour on a wheel (the first view) and on faders (the second), kept in step with each other and with a capsule
/// that the owner places. Only what the user does is reported.
class CColorViews : public QStackedWidget {
    Q_OBJECT

public:
    explicit CColorViews(QWidget *parent);

    QColor GetColor() const;
    void SetColor(const QColor &color);
    void SetBrightness(int value);
    CColorViewer *Viewer() const { return viewer; }
    /// A fourth fader, whose meaning the owner knows.
    CSliderCtrl *AddWhiteFader();

signals:
    void colorChanged(const QColor &color);

private:
    void FollowCircle();

    CColorCircle *circle;
    CColorViewer *viewer;
    std::array<CSliderCtrl *, 3> faders;
    QLayout *faderRow;
};

}  // namespace sorvane
