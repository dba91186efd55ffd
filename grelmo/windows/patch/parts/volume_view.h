#pragma once

#include <QBasicTimer>
#include <QWidget>

#include "grelmo/effects/gl/3d_matrix.h"
#include "grelmo/effects/gl/gl_mailbox.h"
#include "grelmo/effects/gl/shapes.h"

/// Draws a volume of the patch dialog with the cable that runs through it, on the views' thread; see CGlMailbox.
class CVolumePainter {
public:
    /// The centres of the cells, in the cable's order and in the volume's own frame.
    using Path = std::vector<QVector3D>;
    struct Order {
        std::shared_ptr<const VolumeOutline> outline;  // may be null, like the path
        std::shared_ptr<const Path> path;
        std::vector<QImage> stages;  // their colours; those without an image are black
        QMatrix4x4 projection;
        QColor background;
    };

    void Draw(CGlCanvas &canvas, const Order &order);

private:
    void BuildBars(const Order &order);

    std::shared_ptr<const VolumeOutline> builtOutline;
    std::shared_ptr<const Path> builtPath;
    std::optional<C3DMatrix> volume;
    C3DObject bars{Surface::Color, kPlainVertex}, pillars{Surface::Color, kPlainVertex};
    C3DArrow arrow;
};

/// Shows a volume, which the user turns with the left button and zooms with the right one or the wheel. Seen from the
/// front, its rows count from the top.
class CVolumeView : public QWidget {
public:
    /// Degrees about the upright and the lying axis, for a look at each plane.
    static constexpr QPointF kPlaneXY{0, 90}, kPlaneXZ{0, 0}, kPlaneYZ{90, 0};

    explicit CVolumeView(QWidget *parent);

    void SetAngles(const QPointF &degrees);
    /// Where the middle of a cell (column, row, stage) is seen.
    QPoint PlaceOf(const QVector3D &cell) const;

protected:
    /// A full grid, for a subclass to thin out.
    static VolumeOutline MakeOutline(const QSize &size, int stages);
    /// The camera starts anew: a single stage is seen from the front, several from the side.
    void SetOutline(VolumeOutline outline);
    QVector3D CentreOf(const QVector3D &cell) const;
    std::optional<QVector3D> CellAt(const QPoint &point) const;
    /// After `order` was changed.
    void Redraw();
    /// A press that begins no zoom; true when it is to begin no turning either.
    virtual bool Pick(const QPoint & /*point*/) { return false; }

    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *) override { Redraw(); }
    void showEvent(QShowEvent *) override { Redraw(); }
    void timerEvent(QTimerEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

    CVolumePainter::Order order;
    QString notice;  // written over the picture

private:
    enum class Drag { None, Zoom, Rotate };

    void SetDistance(double newDistance);
    QVector3D Extent() const;
    QMatrix4x4 Camera() const;
    QMatrix4x4 Projection() const;

    CGlMailbox mailbox{CGlThread::ForViews()};
    QBasicTimer timer;  // runs while a picture is due
    QImage shown;
    bool isOutdated = true;
    double distance = 1;
    QPointF angles;
    Drag drag = Drag::None;
    QPoint pressPoint, lastPoint;
};
