#pragma once

#include <QWidget>

#include "grelmo/windows/views/navigation_pad.h"
#include "grelmo/windows/views/view_recorder.h"

class QMenu;

/// What draws selections, guide markers and the handles of the background picture in the flat view. As it stands it
/// does nothing.
class ViewTools {
public:
    virtual ~ViewTools() = default;
    /// Asked first; true takes the press, its moves and its release.
    virtual bool HitOverlay(const QPoint & /*point*/) { return false; }
    virtual QPoint Snap(const QPoint &point) const { return point; }
    /// A plain press. True when a rubber band has begun.
    virtual bool BeginBand(const QPoint & /*point*/) { return false; }
    virtual void Drag(const QMouseEvent & /*event*/) {}
    virtual void Release() {}
    /// In the plane; null while none is drawn.
    virtual QRectF Band() const { return {}; }
    virtual void Paint(QPainter & /*painter*/) const {}
    virtual void FillMenu(QMenu & /*menu*/) {}
    virtual void ShowMarkers(bool /*on*/) {}
    virtual void EnableBackgroundPicture(bool /*on*/) {}
    /// Before each picture is ordered: the camera may have moved.
    virtual void FollowCamera() {}
};

/// Shows the matrices as they shine, or the volume of a 3D project, and lets the user look around and move them. The
/// views' thread draws; this widget only paints the last picture. Its look is the project's ViewOptions.
class CMatrixView : public QWidget {
    Q_OBJECT

public:
    explicit CMatrixView(QWidget *parent = nullptr);

    /// Takes the picture that is ready, and orders the next one if anything has changed.
    void Tick(int elapsedMs);
    /// What it would show now.
    CViewPainter::Order MakeOrder();
    /// After matrices, their backgrounds or the cells have changed; takes effect with the next tick.
    void Rebuild();
    void SetRenderingEnabled(bool on) { isRendering = on; }
    /// Not owned.
    void SetTools(ViewTools &newTools) { tools = &newTools; }
    /// False, and none is shown, when it can't be read.
    bool SetBackgroundPicture(const QString &path);
    /// Shows the handles by which the user places it, if there is one.
    void EnableBackgroundPicture(bool on) { tools->EnableBackgroundPicture(on); }
    QSize PictureSize() const { return picture.size(); }
    /// The place on the screen of a window that hides a part of it; null for none. The view makes do with the rest.
    void SetCover(const QRect &globalPlace);
    /// Off while pixels are stored, which are to be right when that window is gone.
    void MindCover(bool on);

    int SelectedMatrix() const { return selected; }
    /// Makes it red.
    void ShowSelectedMatrix(int index);
    void HideSelectedMatrix() { highlight = false; }

    ViewCamera camera;
    CViewRecorder recorder;
    bool highlight = false;  // the project's highlight images are laid over the matrices

signals:
    /// For the selected matrix. The receiver adds the entries.
    void menuWanted(QMenu *menu);
    /// Moving a matrix with the keys has ended the current selection.
    void selectionStopped();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    enum class Drag { None, Tool, Matrix, Zoom, Rotate };

    void PressFlat(const QMouseEvent &event);
    void PressPad();
    bool HitMatrix(const QPointF &point);
    void DragMatrix(const QPointF &point);
    void StepMatrix();
    void SetMatrixPosition(const QPointF &place);
    void ShowContextMenu(const QPoint &globalPos);

    CGlMailbox mailbox{CGlThread::ForViews()};
    std::shared_ptr<const ViewOutlines> outlines;
    CViewPainter::Order posted;
    QImage shown, picture;
    CNavigationPad pad;
    ViewTools noTools, *tools = &noTools;
    bool isRendering = true;
    QRect cover;  // on the screen

    Drag drag = Drag::None;
    bool movesMatrix = false;  // the arrows move the selected matrix, not the camera
    int selected = -1;
    QPoint pressPoint, lastPoint;
    QPointF placeAtPress;
};
