#include "tarvik/windows/pages/dialogs/offset_scene_dlg.h"

#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"

COffsetSceneDlg::COffsetSceneDlg(const CScene &scene, QWidget *parent)
    : CEntryDlg(Translate(Text::Steps), parent),
      scene(scene),
      source(AddRange(Translate(Text::CopyDmxLevelsFrom))),
      target(AddRange(Translate(Text::CopyTo))) {
    Content().addStretch();
    FillSource();
    FillTarget();
}

COffsetSceneDlg::Lists COffsetSceneDlg::AddRange(const QString &title) {
    static constexpr Text kLabels[] = {Text::FirstUniverse, Text::FirstAddress, Text::LastUniverse, Text::LastAddress};
    auto *box = new QGroupBox(title);
    auto *grid = new QGridLayout(box);
    Lists lists;
    for (int field = 0; field < int(lists.size()); ++field) {
        auto *list = new QComboBox;
        const int count = field % 2 == 0 ? GetShow()->UniverseCount() : kUniverseChannels;
        for (int i = 1; i <= count; ++i) {
            list->addItem(QString::number(i));
        }
        grid->addWidget(new QLabel(Translate(kLabels[field]) + " :"), field, 0);
        grid->addWidget(list, field, 1);
        lists[size_t(field)] = list;
    }
    Content().addWidget(box);
    return lists;
}

void COffsetSceneDlg::FillSource() {
    QVector<const CFixture *> fixtures;
    if (const CStepRenderer *first = scene.steps.At(0)) {
        for (const CFixtureLevelWriter &writer : first->Writers()) {
            fixtures.append(&writer.Fixture());
        }
    }
    Show(source, fixtures);
}

void COffsetSceneDlg::FillTarget() {
    const QVector<CFixture *> &selected = GetShow()->selection.Fixtures();
    Show(target, QVector<const CFixture *>(selected.begin(), selected.end()));
}

/// The smallest and largest values, each found by itself: fixtures of two universes give a range that is easy to
/// change.
void COffsetSceneDlg::Show(const Lists &lists, const QVector<const CFixture *> &fixtures) {
    ChannelRange range{kMaxUniverses, kUniverseChannels, -1, -1};
    for (const CFixture *fixture : fixtures) {
        range.startUniverse = std::min(range.startUniverse, fixture->Universe());
        range.startAddress = std::min(range.startAddress, fixture->Address());
        range.endUniverse = std::max(range.endUniverse, fixture->Universe());
        range.endAddress = std::max(range.endAddress, fixture->Address() + fixture->ChannelCount() - 1);
    }
    // Without fixtures the lists show nothing.
    lists[StartUniverse]->setCurrentIndex(fixtures.isEmpty() ? -1 : range.startUniverse);
    lists[StartAddress]->setCurrentIndex(fixtures.isEmpty() ? -1 : range.startAddress);
    lists[EndUniverse]->setCurrentIndex(range.endUniverse);
    lists[EndAddress]->setCurrentIndex(range.endAddress);
}

ChannelRange COffsetSceneDlg::Range(const Lists &lists) {
    return {lists[StartUniverse]->currentIndex(), lists[StartAddress]->currentIndex(),
            lists[EndUniverse]->currentIndex(), lists[EndAddress]->currentIndex()};
}

bool COffsetSceneDlg::IsValid(const Lists &lists) {
    const ChannelRange range = Range(lists);
    return std::all_of(lists.begin(), lists.end(), [](const QComboBox *list) { return list->currentIndex() >= 0; }) &&
           std::make_pair(range.startUniverse, range.startAddress) <=
               std::make_pair(range.endUniverse, range.endAddress);
}

void COffsetSceneDlg::accept() {
    if (!IsValid(source) || !IsValid(target)) {
        ShowError(this, Translate(Text::Error), Translate(Text::InvalidParameters));
        return;
    }
    CEntryDlg::accept();
}
