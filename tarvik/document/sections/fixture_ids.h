#pragma once

#include <QtCore/QHash>
#include <QtCore/QVector>

#include "tarvik/model/forward.h"

/// Finds fixtures by their number: files name them by the hundred thousand. Of several with one number, the first.
class CFixtureIds {
public:
    explicit CFixtureIds(const QVector<CFixture *> &fixtures);

    int IndexOf(int id) const { return places.value(id, -1); }
    CFixture *Find(int id) const { return fixtures.value(IndexOf(id), nullptr); }

private:
    QVector<CFixture *> fixtures;
    QHash<int, int> places;
};
