#pragma once

#include <QWidget>
#include <vector>

/// The last address of each area, from 0 to 1023 over the two universes of a stand-alone memory.
using SaAreaEnds = std::vector<int>;

QColor SaAreaColor(int area);

/// Shows how the channels of a stand-alone memory are cut into areas, as a bar of coloured blocks.
class CSaAreasCtrl : public QWidget {
public:
    void SetEnds(const SaAreaEnds &newEnds);

protected:
    /// `gap`: pixels between two blocks.
    explicit CSaAreasCtrl(int gap) : gap(gap) {}

    QRect Block(int area) const;
    /// For an address that has so many gaps to its left.
    int AddressToX(int gaps, int address) const;
    int XToAddress(int gaps, int x) const;
    void paintEvent(QPaintEvent *event) override;

    const int gap;
    SaAreaEnds ends;

private:
    int Room() const;
    void PaintBlock(QPainter &painter, int area) const;
};

/// The bar whose boundaries can be dragged. It only proposes: its owner sets the ends.
class CDynamicSaAreasCtrl : public CSaAreasCtrl {
    Q_OBJECT

public:
    CDynamicSaAreasCtrl();

signals:
    void areaChanged(int area, int end);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;

private:
    void SetHovered(int boundary);

    int hovered = -1;
};
