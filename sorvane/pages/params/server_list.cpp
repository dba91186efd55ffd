/*
 * Shows the peers that discovery has found as a grid of square tiles and turns a tap on one into a
 * choice of peer. Relayout fills `tiles` with indexes into remote.discovery.Peers(), or
 * kSlavesTile for the folded slaves, and runs on each peersChanged and each resize. Painting and
 * tapping look those indexes up afresh, so the list has to be rebuilt whenever the peers change.
 */
#include "sorvane/pages/params/server_list.h"

#include <QPainter>

#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

constexpr int kColumns = 3;

/// By PeerType.
constexpr const char *kProgramNames[] = {"", "", "PELLUM", "TARVIK", "PELLUM", "TARVIK", "TAVRON"};

// A program's name is looked up by the number of its PeerType, so the table above needs an entry
// at that place for each type.
QStringList LabelOf(const Peer &peer) {
    const QString kind = peer.IsDevice() ? QString(peer.isMaster ? "M - " : "S - ") + peer.serial
                                         : QString(kProgramNames[int(peer.Type())]);
    return {kind, peer.name};
}

Icon IconOf(const Peer &peer, bool isSelected) {
    if (!peer.IsDevice()) {
        return isSelected ? Icon::ProgramGreen : Icon::Program;
    }
    // A selected device is green even if it is a linked slave, because the selection is tested
    // first.
    return isSelected ? Icon::DeviceGreen : peer.IsLinkedSlave() ? Icon::Slave : Icon::Device;
}

}  // namespace

CServerList::CServerList(CRemote &link, QWidget *parent) : CScrollChild(parent), remote(link) {
    connect(&remote.discovery, &CDiscovery::peersChanged, this, [this] {
        // A new search folds the slaves again; other changes leave them as they are.
        slavesExpanded = slavesExpanded && !remote.discovery.IsSearching();
        // Another tile may come to lie under the finger.
        CancelTap();
        Relayout();
    });
}

// The gaps lie only between the columns. With a width of 320 and a Margin() of 20, the gap is 10
// and the side (320 - 20) / 3 = 100, so place 4 is in column 1 of row 1, at (110, 110).
QRect CServerList::TileRect(int place) const {
    const int gap = Margin() / 2, side = (width() - (kColumns - 1) * gap) / kColumns;
    return {place % kColumns * (side + gap), place / kColumns * (side + gap), side, side};
}

void CServerList::Relayout() {
    const QVector<Peer> &peers = remote.discovery.Peers();
    // During a search there are no tiles, whatever Peers() still holds, and paintEvent shows its
    // text instead.
    tiles.resize(remote.discovery.IsSearching() ? 0 : size_t(peers.size()));
    std::iota(tiles.begin(), tiles.end(), 0);
    // Masters and programs move to the front, and both groups keep their order. With a master 0, a
    // slave 1 and a program 2 this gives 0, 2, 1; if the master has a signal, the folding below
    // makes it 0, 2, kSlavesTile.
    const auto others = std::stable_partition(tiles.begin(), tiles.end(),
                                              [&](int i) { return peers[i].isMaster || !peers[i].IsDevice(); });
    const bool drivesSlaves = std::any_of(tiles.begin(), others, [&](int i) { return peers[i].signal; });
    if (drivesSlaves && !slavesExpanded && others != tiles.end()) {
        tiles.erase(others, tiles.end());
        tiles.push_back(kSlavesTile);
    }
    // QRect::bottom() is the last row inside the tile, so the height is one more.
    setMinimumHeight(tiles.empty() ? 0 : TileRect(TileCount() - 1).bottom() + 1);
    update();
}

void CServerList::resizeEvent(QResizeEvent *) {
    Relayout();
}

void CServerList::OnTap(const QPoint &, const QPoint &to) {
    for (int place = 0; place < TileCount(); ++place) {
        const int index = tiles[size_t(place)];
        if (!TileRect(place).contains(to)) {
            continue;
        }
        // This has to be tested first, as kSlavesTile is no index into Peers(). A linked slave
        // can't be chosen, so tapping it does nothing.
        if (index == kSlavesTile) {
            slavesExpanded = true;
            Relayout();
        } else if (!remote.discovery.Peers()[index].IsLinkedSlave()) {
            remote.discovery.Choose(index);
        }
        // Relayout may have replaced the list that this loop walks.
        return;
    }
}

void CServerList::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    if (tiles.empty()) {
        painter.setPen(kHintColor);
        painter.setFont(BoldFont(16));
        painter.drawText(rect(), Qt::AlignCenter,
                         remote.discovery.IsSearching() ? tr("Searching...") : tr("Nothing found"));
    }
    // Set before the tiles, since PaintTile shortens its lines by the metrics of this font.
    painter.setFont(BoldFont(10));
    for (int place = 0; place < TileCount(); ++place) {
        PaintTile(painter, TileRect(place), tiles[size_t(place)]);
    }
}

void CServerList::PaintTile(QPainter &painter, const QRect &area, int index) const {
    // Null stands for the tile of the folded slaves, so each use of peer below checks it.
    const Peer *peer = index == kSlavesTile ? nullptr : &remote.discovery.Peers()[index];
    const bool isSelected = peer && index == remote.discovery.Selected();
    painter.setPen(Qt::NoPen);
    painter.setBrush(isSelected ? kOnColor.darker(300) : kTileColor);
    painter.drawRoundedRect(area, Fitted(20), Fitted(20));

    // For a side of 160 the inset is 10, the picture is 80 wide, and the label begins 106 below
    // the top.
    const int side = area.width(), inset = side / 16;
    const QRect label = area.adjusted(inset, side * 2 / 3, -inset, -inset);
    Draw(painter, CentredSquare(area.adjusted(0, inset, 0, -side / 3), side / 2),
         Picture(peer ? IconOf(*peer, isSelected) : Icon::Slave));
    // The way to a peer is marked only while both ways are enabled.
    if (peer && remote.store.lan && remote.store.internet) {
        const Icon way = peer->isLocal ? Icon::Lan : Icon::Internet;
        Draw(painter, {area.right() - inset - side / 6, area.top() + inset, side / 6, side / 6},
             Picture(isSelected ? Green(way) : way));
    }
    QStringList lines = peer ? LabelOf(*peer) : QStringList(tr("Slaves"));
    for (QString &line : lines) {
        // simplified() also turns line breaks within a name into spaces, so each entry stays on
        // one line.
        line = painter.fontMetrics().elidedText(line.simplified(), Qt::ElideRight, label.width());
    }
    painter.setPen(isSelected ? kOnColor : QColor(Qt::white));
    painter.drawText(label, Qt::AlignCenter | Qt::TextDontClip, lines.join('\n'));
}

}  // namespace sorvane
