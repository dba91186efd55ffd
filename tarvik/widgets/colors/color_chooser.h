#pragma once

#include <QVector>
#include <QWidget>

#include "common/base/color_math.h"

/// The colours of an effect. One or, with Ctrl, several are selected; the owner edits them with a picker.
class CColorChooser : public QWidget {
    Q_OBJECT

public:
    /// The first count of maximum colours are in use.
    CColorChooser(bool whiteEnabled, int maximum, int count, QWidget *parent = nullptr);

    /// Whether white light is mixed into the shown colours.
    void SetWhiteEnabled(bool on);
    /// In use.
    void SetNbColors(int n);
    int NbColors() const { return count; }
    const QVector<Rgbw> &Colors() const { return colors; }
    void SetColor(int i, const Rgbw &color);
    void SetSelectedColor(const Rgbw &color);
    /// In the order of the clicks; never empty.
    const QVector<int> &Selection() const { return selection; }
    QRect CellRect(int i) const;

signals:
    void selChanged(int i);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int Columns() const;
    void UpdateSize();

    bool whiteEnabled;
    QVector<Rgbw> colors;
    int count;
    QVector<int> selection{0};
};
