#pragma once

#include <QWidget>

#include "sorvane/link/store/customs.h"

namespace sorvane {

/// One page of a universe: 32 channels in four rows. Universes and channels count from 0.
class CChannelCells : public QWidget {
public:
    static constexpr int kColumns = 8, kRows = 4, kPerPage = kColumns * kRows;

    explicit CChannelCells(QWidget *parent);
    void ShowUniverse(int index);
    void ShowPage(int page);
    QRect CellRect(int channel) const;

protected:
    struct Face {
        int level;  ///< how far the cell is filled
        QString text;
        QColor numberColor;
    };

    virtual Face FaceOf(int channel) const = 0;
    int Universe() const { return universe; }
    /// -1 for none.
    int ChannelAt(const QPoint &point) const;
    void paintEvent(QPaintEvent *event) override;

private:
    int universe = 0, firstChannel = 0;
};

/// Chooses the channels of a custom fader. A stroke gives all cells on its way what it gave the first.
class CChannelsWnd : public CChannelCells {
    Q_OBJECT

public:
    using CChannelCells::CChannelCells;

    ChannelSelection selection;

protected:
    Face FaceOf(int channel) const override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    bool selects = true;
};

}  // namespace sorvane
