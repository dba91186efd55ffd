/*
 * Turns tables of arrows into the clickable zones and the pictures of two direction pads. An
 * arrow's index in its table is both the value that its zone reports and the key to its picture,
 * so the order of the rows matters. The pad with two or four ways swaps its zones when its mode
 * changes, while the one with eight ways keeps a single set.
 */
#include "grelmo/windows/effects/parts/direction_ctrl.h"

#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr QSize kSize(150, 150);

struct Arrow {
    int column, row;  // of the three by three zones
    DirectionTile picture;
};

/// In the order of Direction.
constexpr Arrow kFourWays[] = {{1, 1, DirectionTile::None},
                               {0, 1, DirectionTile::Left},
                               {2, 1, DirectionTile::Right},
                               {1, 0, DirectionTile::Up},
                               {1, 2, DirectionTile::Down}};
constexpr Arrow kTwoWays[] = {
    {1, 1, DirectionTile::None}, {0, 1, DirectionTile::TwoWayLeft}, {2, 1, DirectionTile::TwoWayRight}};
constexpr Arrow kEightWays[] = {
    {1, 1, DirectionTile::FullCenter},    {0, 1, DirectionTile::FullLeft},    {0, 0, DirectionTile::FullUpLeft},
    {1, 0, DirectionTile::FullUp},        {2, 0, DirectionTile::FullUpRight}, {2, 1, DirectionTile::FullRight},
    {2, 2, DirectionTile::FullDownRight}, {1, 2, DirectionTile::FullDown},    {0, 2, DirectionTile::FullDownLeft}};

// Zones start at `first`: 1 leaves the centre without a zone, and 0 makes it clickable.
template <size_t count>
QVector<DirZone> ZonesOf(const Arrow (&arrows)[count], int first) {
    // The zones are 45, 60 and 45 wide, which adds up to the pad's 150. A QRect of two points
    // includes both corners, hence the 1 taken off: Left, in column 0 and row 1, covers x 0 to 44
    // and y 45 to 104.
    constexpr int kEdges[] = {0, 45, 105, 150};
    QVector<DirZone> zones;
    for (int value = first; value < int(count); ++value) {
        const Arrow &arrow = arrows[value];
        zones.append({QRect(QPoint(kEdges[arrow.column], kEdges[arrow.row]),
                            QPoint(kEdges[arrow.column + 1] - 1, kEdges[arrow.row + 1] - 1)),
                      value});
    }
    return zones;
}

template <size_t count>
QPixmap ArrowPicture(const Arrow (&arrows)[count], int value) {
    // A value outside the table shows the first picture. A negative one turns into a huge size_t
    // and ends there too, as does Up (3) among the two ways.
    return CSkinManager::Picture(arrows[size_t(value) < count ? value : 0].picture);
}

}  // namespace

CDirectionCtrl::CDirectionCtrl(bool fourWay, Direction direction, QWidget *parent)
    : CDirectionPad(
          kSize, {}, [this](int value) { return PictureOf(value); }, int(direction), parent) {
    SetFourWay(fourWay);
}

void CDirectionCtrl::SetFourWay(bool on) {
    fourWay = on;
    SetZones(on ? ZonesOf(kFourWays, int(Direction::Left)) : ZonesOf(kTwoWays, int(Direction::Left)));
    update();
}

QPixmap CDirectionCtrl::PictureOf(int direction) const {
    return fourWay ? ArrowPicture(kFourWays, direction) : ArrowPicture(kTwoWays, direction);
}

CFullDirectionCtrl::CFullDirectionCtrl(int direction, QWidget *parent)
    : CDirectionPad(
          kSize, ZonesOf(kEightWays, 0), [](int value) { return ArrowPicture(kEightWays, value); }, direction, parent) {
}
