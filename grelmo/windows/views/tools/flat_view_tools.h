#pragma once

#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/views/matrix_view.h"
#include "grelmo/windows/views/tools/picture_handles.h"
#include "grelmo/windows/views/tools/rubber_band.h"
#include "grelmo/windows/views/tools/view_markers.h"

/// Hands the mouse of the flat view to the rubber band, the markers and the handles of the background picture. The view
/// owns it.
class CFlatViewTools : public QObject, public ViewTools, public CMapperWindow {
public:
    explicit CFlatViewTools(CMatrixView &view);

    bool HitOverlay(const QPoint &point) override;
    QPoint Snap(const QPoint &point) const override;
    bool BeginBand(const QPoint &point) override;
    void Drag(const QMouseEvent &event) override;
    void Release() override;
    QRectF Band() const override { return band.Rect(); }
    void Paint(QPainter &painter) const override;
    void FillMenu(QMenu &menu) override;
    void ShowMarkers(bool on) override;
    void EnableBackgroundPicture(bool on) override;
    void FollowCamera() override;

    void ProjectLoaded(bool isNew) override;
    void MatrixGone(int index) override;

private:
    bool HasMarkers() const;

    CMatrixView &view;
    CRubberBand band;
    CViewMarkers markers;
    CPictureHandles handles;
    bool showsMarkers = false;
};
