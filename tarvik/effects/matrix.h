#pragma once

#include <QtCore/QRect>
#include <QtCore/QSet>
#include <QtCore/QVector>
#include <memory>

#include "tarvik/model/fixtures/group_item.h"

/// Fixtures of one profile that are arranged as pixels. The group "General" owns the show's matrices; one that was made
/// from selected cells belongs to the effect that plays on it. A matrix owns no fixture.
class CMatrix : public CGroupItem {
public:
    /// Edge of one cell in the fixtures view at zoom 1, pixels.
    static constexpr int kCellSize = 20;

    struct Entry {
        CFixture *fixture = nullptr;
        QRect rect;   // in the matrix, pixels
        int key = 0;  // place in the grid of fixtures, row by row
    };

    /// What one fixture of the profile covers, pixels.
    static QSize FixtureSize(const CFixtureProfileData *profile);

    CMatrix(CFixtureProfileData *profile, int id, int columns, int rows);
    CMatrix(const CMatrix &other);  // shares the fixtures; lies in no group
    CMatrix &operator=(const CMatrix &) = delete;

    int id = 0;
    int columns = 0, rows = 0;  // fixtures
    int width = 0, height = 0;  // cells
    CFixtureProfileData *profile = nullptr;
    std::vector<Entry> fixtures;  // ordered by key after UpdateFixtureOrder

    // The lowest and the highest channel that the fixtures cover, after UpdateFixtureOrder.
    int lowAddress = 0, lowUniverse = 0, highAddress = 0, highUniverse = 0;

    void AddFixture(CFixture *fixture, const QRect &rect);  // call UpdateFixtureOrder after the last one
    void RemoveFixtures(const QSet<const CFixture *> &leaving);
    QVector<CFixture *> Fixtures() const;
    void UpdateSize();          // width and height, after profile, columns or rows changed
    void UpdateFixtureOrder();  // keys, order, lowest and highest channel

    int FixtureCellIndex(int fixture) const;
    QPoint GetFixturePos(const CFixture *fixture) const;     // pixels
    QPoint GetFixturePixelPos(int fixture, int beam) const;  // cell
    /// Always below width * height, unless that is 0.
    int GetChannelCell(int fixture, const CProfileChannel &channel) const;

    struct Cell {
        int fixture = -1, beam = -1;
    };
    Cell FindCell(int x, int y) const;  // after UpdateFixtureOrder

    /// A matrix of the selected cells; null when all are selected (play on this one) or none is.
    std::unique_ptr<CMatrix> CreateSelectionMatrix() const;
    bool IsWholeSelected() const;
};
