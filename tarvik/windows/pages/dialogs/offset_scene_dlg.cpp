/*
 * Asks for the channels whose levels are copied and for the channels that receive them. The source
 * side starts with the fixtures of the scene, the target side with the selected ones. Each side
 * remembers its fixtures and the span they cover. While the four lists still show that span, the
 * side yields one range per fixture; any other choice yields a single range exactly as the lists
 * give it. So the lists decide, at the moment of asking, what Source and Target return.
 */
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

// Keeps a reference to the scene, which therefore has to outlive the dialog.
COffsetSceneDlg::COffsetSceneDlg(const CScene &scene, QWidget *parent)
    : CEntryDlg(Translate(Text::Steps), parent), scene(scene) {
    AddSide(source, Translate(Text::CopyDmxLevelsFrom));
    AddSide(target, Translate(Text::CopyTo));
    Content().addStretch();
    QVector<const CFixture *> fixtures;
    // Only the writers of the first step count. A scene without steps gives no fixtures, so its
    // source lists stay unset and the user has to fill them in before accepting.
    if (const CStepRenderer *first = scene.steps.At(0)) {
        for (const CFixtureLevelWriter &writer : first->Writers()) {
            fixtures.append(&writer.Fixture());
        }
    }
    Show(source, fixtures);
    FillTarget();
}

// Expects `source` or `target` itself, not a copy: the connections keep a reference to it, and its
// address tells which side gets the fixture count.
void COffsetSceneDlg::AddSide(Side &side, const QString &title) {
    static constexpr Text kLabels[] = {Text::FirstUniverse, Text::FirstAddress, Text::LastUniverse, Text::LastAddress};
    auto *box = new QGroupBox(title);
    auto *grid = new QGridLayout(box);
    for (int field = 0; field < int(side.lists.size()); ++field) {
        auto *list = new QComboBox;
        // Even fields are universes and odd ones addresses, so the labels and the Field enum have
        // to keep this same order. Entries are numbered from 1 but indices from 0: address index 9
        // reads "10".
        const int count = field % 2 == 0 ? GetShow()->UniverseCount() : kUniverseChannels;
        for (int i = 1; i <= count; ++i) {
            list->addItem(QString::number(i));
        }
        grid->addWidget(new QLabel(Translate(kLabels[field]) + " :"), field, 0);
        grid->addWidget(list, field, 1);
        side.lists[size_t(field)] = list;
        connect(list, QOverload<int>::of(&QComboBox::currentIndexChanged), this, [&side] { ShowCount(side); });
    }
    if (&side == &target) {
        side.fixtureCount = new QLabel;
        grid->addWidget(side.fixtureCount, int(side.lists.size()), 0, 1, 2);
    }
    Content().addWidget(box);
}

void COffsetSceneDlg::FillTarget() {
    const QVector<CFixture *> &selected = GetShow()->selection.Fixtures();
    Show(target, QVector<const CFixture *>(selected.begin(), selected.end()));
}

void COffsetSceneDlg::Show(Side &side, const QVector<const CFixture *> &fixtures) {
    side.fixtures.clear();
    for (const CFixture *fixture : fixtures) {
        const int universe = fixture->Universe(), address = fixture->Address();
        side.fixtures.push_back({universe, address, universe, address + fixture->ChannelCount() - 1});
    }
    // Sorted by first channel, so that front and back give the span. Fixtures with 8 channels at
    // address 20 and 4 at address 0, both in universe 0, become 0-3 and 20-27, and the lists show
    // 0 to 27.
    std::sort(side.fixtures.begin(), side.fixtures.end(), [](const ChannelRange &a, const ChannelRange &b) {
        return std::pair(a.startUniverse, a.startAddress) < std::pair(b.startUniverse, b.startAddress);
    });
    // Without fixtures the lists show nothing.
    side.shown = {-1, -1, -1, -1};
    if (!side.fixtures.empty()) {
        const ChannelRange &first = side.fixtures.front(), &last = side.fixtures.back();
        side.shown = {first.startUniverse, first.startAddress, last.endUniverse, last.endAddress};
    }
    side.lists[StartUniverse]->setCurrentIndex(side.shown.startUniverse);
    side.lists[StartAddress]->setCurrentIndex(side.shown.startAddress);
    side.lists[EndUniverse]->setCurrentIndex(side.shown.endUniverse);
    side.lists[EndAddress]->setCurrentIndex(side.shown.endAddress);
    // Needed although the lists call it when they change: another selection with the same span
    // changes no index, yet its count may differ.
    ShowCount(side);
}

/// What lies between the fixtures is left alone as long as the user gives no range of his own.
void COffsetSceneDlg::ShowCount(const Side &side) {
    if (side.fixtureCount) {
        side.fixtureCount->setText(
            side.IsOfFixtures() ? Translate(Text::SelectedFixturesCount).arg(side.fixtures.size()) : QString());
    }
}

ChannelRange COffsetSceneDlg::Side::Range() const {
    return {lists[StartUniverse]->currentIndex(), lists[StartAddress]->currentIndex(),
            lists[EndUniverse]->currentIndex(), lists[EndAddress]->currentIndex()};
}

// An unset list has index -1 and fails here. Universe and address compare as a pair, so universe
// 1, address 500 to universe 2, address 3 is valid, and so is a single channel.
bool COffsetSceneDlg::Side::IsValid() const {
    const ChannelRange range = Range();
    return std::all_of(lists.begin(), lists.end(), [](const QComboBox *list) { return list->currentIndex() >= 0; }) &&
           std::make_pair(range.startUniverse, range.startAddress) <=
               std::make_pair(range.endUniverse, range.endAddress);
}

void COffsetSceneDlg::accept() {
    if (!source.IsValid() || !target.IsValid()) {
        ShowError(this, Translate(Text::Error), Translate(Text::InvalidParameters));
        return;
    }
    CEntryDlg::accept();
}
