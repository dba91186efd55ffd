#pragma once

#include <QDialog>

#include "tarvik/document/editing/pan_tilt_edit.h"

class CProSlider;
class QHBoxLayout;

/// The small window in which the user fans a position out over the selected fixtures. It opens where he left it, and
/// changes nothing in the show.
class CPanTiltOffsetWnd : public QDialog {
    Q_OBJECT

public:
    /// `firstPlace`, on the screen, serves until the settings have one.
    CPanTiltOffsetWnd(const QPoint &firstPlace, QWidget *parent);

    Fan GetFan() const;
    /// Without a signal. The reference runs over the fixtures that are selected now.
    void SetFan(const Fan &fan);

signals:
    void fanChanged(Qt::Orientations axes);

protected:
    void hideEvent(QHideEvent *event) override;

private:
    CProSlider *AddSlider(QHBoxLayout &row, const QString &caption, Qt::Orientations axes);

    CProSlider *pan, *tilt, *reference;
};
