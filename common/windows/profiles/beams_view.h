#pragma once

#include <QPixmap>
#include <QWidget>
#include <vector>

class CProfile;

/// The beams of a profile as numbered cells on a grid, where the user selects and moves them.
class CBeamsView : public QWidget {
    Q_OBJECT

public:
    /// From the program's skin.
    struct Look {
        QColor beam, selectedBeam, outline, band, frame;
        QPixmap bandVeil;
    };

    explicit CBeamsView(const Look &look, QWidget *parent = nullptr);

    void LoadBeams(const CProfile *profile);  // null shows one beam
    /// The layout begins at 0, 0 there. A single beam has no place.
    void SaveBeams(CProfile &profile) const;
    void CreateBeams(int count, int shape);  // ten in a row
    void CreateBeamGrid(int columns, int rows, int shape);

signals:
    void selChanged();  // after every release of the mouse
    void moved();       // by the user, when he lets go

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    struct Beam {
        QRect rect;
        QPoint dragOrigin;
        bool isSelected = false;
    };
    enum class Gesture { None, Band, Drag };

    void ShowBeams(const std::vector<QPointF> &places, int shape);
    void ShowRows(int count, int columns, int shape);
    void ClearSelection();
    void SelectInBand(const QRect &area, bool adds);

    Look look;
    int shape = 0;
    std::vector<Beam> beams;
    Gesture gesture = Gesture::None;
    QPoint pressed;
    QRect band;
};
