#include "tarvik/document/playing/borrowed_selection.h"

#include "tarvik/document/show_content.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"

CBorrowedSelection::CBorrowedSelection(ShowContent &content)
    : content(content),
      all(*content.allFixturesGroup),
      group(content.currentGroup),
      fixtures(all.selectedFixtures),
      matrices(all.selectedMatrices) {
    for (CFixture *fixture : qAsConst(all.fixtures)) {
        cells.push_back(fixture->selectedCells);
        fixture->SelectAllCells(false);
    }
    all.selectedFixtures.clear();
    all.selectedMatrices.clear();
    content.currentGroup = &all;
}

CBorrowedSelection::~CBorrowedSelection() {
    for (size_t i = 0; i < cells.size(); ++i) {
        all.fixtures[int(i)]->selectedCells = cells[i];
    }
    all.selectedFixtures = fixtures;
    all.selectedMatrices = matrices;
    content.currentGroup = group;
}

void CBorrowedSelection::SelectBound(const CEffectScene &instance) {
    QHash<CFixture *, QVector<bool>> bound = instance.boundFixtures;
    const auto select = [this](CFixture &fixture, QVector<bool> selected) {
        selected.resize(fixture.selectedCells.size());  // it may have another profile by now
        fixture.selectedCells = selected;
        all.selectedFixtures.append(&fixture);
    };
    // In the order in which the effect runs over them.
    for (const EffectFixture &entry : instance.FirstEffect()->fixtures) {
        const auto found = bound.find(entry.fixture);
        if (found != bound.end()) {
            select(*entry.fixture, *found);
            bound.erase(found);
        }
    }
    for (auto i = bound.cbegin(); i != bound.cend(); ++i) {
        select(*i.key(), *i);
    }
    const CMatrix *matrix = instance.FirstEffect()->Matrix();
    if (CMatrix *whole = matrix ? all.FindMatrix(matrix->id) : nullptr) {
        all.selectedMatrices.append(whole);
    }
}
