/*
 * Fills the hash from the back, so that the first fixture with an id overwrites later ones.
 */
#include "tarvik/document/sections/fixture_ids.h"

#include "tarvik/model/fixtures/fixture.h"

CFixtureIds::CFixtureIds(const QVector<CFixture *> &fixtures) : fixtures(fixtures) {
    places.reserve(fixtures.size());
    for (int i = fixtures.size() - 1; i >= 0; --i) {
        places.insert(fixtures[i]->id, i);
    }
}
