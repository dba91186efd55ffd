#pragma once

#include <QDialog>

class CGradientColorCtrl;

/// Asks for the colours that a colour dimmer gives at its lowest and at its highest level.
class CColorDimmerDlg : public QDialog {
public:
    CColorDimmerDlg(const QColor &colorMin, const QColor &colorMax, QWidget *parent = nullptr);

    QColor ColorMin() const;
    QColor ColorMax() const;

private:
    CGradientColorCtrl *gradient;
};
