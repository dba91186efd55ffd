/*
 * Feeds the shared direction pad with two sets of data, for four and for eight ways. Each set has
 * zones, which pair a rectangle with a direction, and a function that gives the picture for a
 * direction. The direction is the index into the list of tiles, so the numbers in the zones and
 * the order of the tiles must be changed together.
 */
#include "tarvik/widgets/values/direction_ctrl.h"

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QSize kSize(100, 100);

// A QRect made from two points includes both: 36 to 63 is 28 pixels wide, and the next zone starts
// at 64.
QRect Corners(int left, int top, int right, int bottom) {
    return QRect(QPoint(left, top), QPoint(right, bottom));
}

const QVector<DirZone> &FourWays() {
    static const QVector<DirZone> zones{{Corners(36, 36, 63, 63), 0},
                                        {Corners(12, 36, 35, 63), 1},
                                        {Corners(64, 36, 87, 63), 2},
                                        {Corners(34, 12, 65, 35), 3},
                                        {Corners(34, 64, 65, 87), 4}};
    return zones;
}

/// Corners come last: they reach over the edges.
const QVector<DirZone> &EightWays() {
    // The second value is the direction, not the place in the list. Zones overlap: the point (30,
    // 45) lies in the left edge, 1, and in the upper left corner, 2, so the order of the entries
    // matters.
    static const QVector<DirZone> zones{
        {Corners(40, 40, 59, 59), 0}, {Corners(12, 40, 39, 59), 1}, {Corners(60, 40, 87, 59), 5},
        {Corners(40, 12, 59, 39), 3}, {Corners(40, 60, 59, 87), 7}, {Corners(12, 12, 49, 49), 2},
        {Corners(12, 60, 49, 97), 8}, {Corners(60, 12, 97, 49), 4}, {Corners(60, 60, 97, 97), 6}};
    return zones;
}

QPixmap FourWayPicture(int direction) {
    // value() falls back to the centre for a direction outside the list, where operator[] would be
    // out of range.
    static const QVector<DirectionTile> tiles{DirectionTile::Center, DirectionTile::Left, DirectionTile::Right,
                                              DirectionTile::Up, DirectionTile::Down};
    return CSkinManager::Picture(tiles.value(direction, DirectionTile::Center));
}

QPixmap EightWayPicture(int direction) {
    // Clockwise from the left after the centre: 4 is the upper right, as in the zone that starts
    // at (60, 12).
    static const QVector<DirectionTile> tiles{
        DirectionTile::FullCenter,    DirectionTile::FullLeft,    DirectionTile::FullUpLeft,
        DirectionTile::FullUp,        DirectionTile::FullUpRight, DirectionTile::FullRight,
        DirectionTile::FullDownRight, DirectionTile::FullDown,    DirectionTile::FullDownLeft};
    return CSkinManager::Picture(tiles.value(direction, DirectionTile::FullCenter));
}

}  // namespace

CDirectionCtrl::CDirectionCtrl(int direction, QWidget *parent)
    : CDirectionPad(kSize, FourWays(), FourWayPicture, direction, parent) {}

CFullDirectionCtrl::CFullDirectionCtrl(int direction, QWidget *parent)
    : CDirectionPad(kSize, EightWays(), EightWayPicture, direction, parent) {}
