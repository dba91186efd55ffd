#pragma once

#include <QWidget>

#include "grelmo/widgets/skin_pictures.h"

class CSpinButtonCtrl;
class OLButtonsWnd;
class QLabel;
class QToolBar;

// Small things that the pages of the patch dialog have in common. A layout gives them their parent.

enum class Axis { X, Y, Z };

QLabel *NewIconLabel(SkinPicture icon);
/// The "x" between two sizes.
QLabel *NewTimesLabel();
/// In the colour of the axis's arrow.
CSpinButtonCtrl *NewAxisSpin(Axis axis, int maximum, bool reportOnLeave);
void ColorSpin(CSpinButtonCtrl &spin, const QColor &ground, const QColor &text = {50, 50, 50});
QToolBar *NewPatchToolBar(Qt::Orientation orientation = Qt::Horizontal);

/// Of a WiringWay or a ZWay.
QPixmap WayPicture(int way);
/// The index of a button is its WiringWay.
OLButtonsWnd *NewWayButtons(int buttonSize);

/// The Tab key goes through these parts of a window one after the other, in the order of the list; some may be null.
void SetTabOrderOf(const QVector<QWidget *> &parts);

void WarnOfNoFreeAddress(QWidget *parent);
void WarnOfTooManyPixels(QWidget *parent);
/// Empty when the user cancels. `folder` is remembered by the caller.
QString AskBackgroundPicture(QWidget *parent, QString &folder);

/// An address and a universe, which is marked with its colour.
class CChannelFields : public QWidget {
    Q_OBJECT

public:
    CChannelFields(int channel, int firstUniverse);

    /// Absolute.
    int Channel() const;
    /// These two without a signal.
    void SetChannel(int channel);
    void SetFirstUniverse(int first);
    void SetStep(int channels);

signals:
    void changed(int channel);

private:
    void ShowUniverseColor();

    CSpinButtonCtrl *address, *universe;
    QLabel *marker;
};
