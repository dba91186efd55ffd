#pragma once

#include "sorvane/link/remote.h"
#include "sorvane/pages/controls/scrolling.h"

namespace sorvane {

/// A tile for each device and program that answered, devices that aren't masters last. While a master drives slaves,
/// those lie behind one tile until it is tapped.
class CServerList : public CScrollChild {
    Q_OBJECT

public:
    CServerList(CRemote &remote, QWidget *parent);

    int TileCount() const { return int(tiles.size()); }
    QRect TileRect(int place) const;

protected:
    void OnTap(const QPoint &from, const QPoint &to) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    static constexpr int kSlavesTile = -1;

    void Relayout();
    void PaintTile(QPainter &painter, const QRect &area, int index) const;

    CRemote &remote;
    std::vector<int> tiles;  ///< the peer at each place
    bool slavesExpanded = false;
};

}  // namespace sorvane
