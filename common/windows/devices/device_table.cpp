#include "common/windows/devices/device_table.h"

#include <QHeaderView>
#include <algorithm>

#include "common/base/texts.h"
#include "common/devices/models/device_catalogue.h"
#include "common/widgets/tables/delegates.h"
#include "common/widgets/tables/table_cells.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kRowHeight = 20;
constexpr QRgb kNewFirmware = 0xFF00FF64;
constexpr QRgb kNewProgram = 0xFFFF6400;

const QString kUnknown = QStringLiteral("...");

QString ModeText(int mode) {
    return mode == kPortInput || mode == kPortOutput ? InOutItems()[mode - 1] : kUnknown;
}

}  // namespace

CDeviceTable::CDeviceTable(int universeCount, std::function<QIcon(int kind)> pictureOfKind, QWidget *parent)
    : QTableWidget(0, kColumns, parent), picture(std::move(pictureOfKind)) {
    setSelectionMode(NoSelection);
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    QHeaderView *header = horizontalHeader();
    header->setHighlightSections(false);
    for (const int universe : {UniverseA, UniverseB}) {
        header->setSectionResizeMode(universe, QHeaderView::Stretch);
    }
    setTextElideMode(Qt::ElideMiddle);  // their numbers stand at the end
    header->setMinimumSectionSize(21);
    header->setDefaultSectionSize(80);
    ShowHeaders();
    connect(this, &QTableWidget::cellClicked, this, &CDeviceTable::OnCellClicked);

    for (const int port : {0, 1}) {
        auto *modes = new CComboDelegate(InOutItems, this);
        connect(modes, &CComboDelegate::comboChanged, this,
                [this, port](int index) { OnModeChosen(port, index == 0 ? kPortInput : kPortOutput); });
        setItemDelegateForColumn(port == 0 ? ModeA : ModeB, modes);
        auto *universes = new CComboDelegate([universeCount] { return UniverseItems(universeCount); }, this);
        connect(universes, &CComboDelegate::comboChanged, this,
                [this, port](int index) { OnUniverseChosen(port, index); });
        setItemDelegateForColumn(port == 0 ? UniverseA : UniverseB, universes);
    }
}

void CDeviceTable::ShowHeaders() {
    const QString universe = Translate(Text::DmxUniverse);
    setHorizontalHeaderLabels({QString(), QString(), QStringLiteral("Ref."), Translate(Text::Serial),
                               Translate(Text::Firmware), Translate(Text::Update), QStringLiteral("A"), universe + " A",
                               QStringLiteral("B"), universe + " B"});
}

void CDeviceTable::Fill(const QList<DeviceRef> &newRecords, const std::function<bool(const QString &)> &isKept) {
    records = newRecords;
    setRowCount(0);
    setRowCount(records.size());
    for (int row = 0; row < records.size(); ++row) {
        FillRow(row, !records[row]->wasTaken && isKept(records[row]->serialText));
    }
    FitColumns();
}

/// The texts are longer in some languages; a mode needs room for its list.
void CDeviceTable::FitColumns() {
    resizeColumnsToContents();
    setColumnWidth(Kept, 21);
    setColumnWidth(Kind, 23);
    for (const int column : {ModeA, ModeB}) {
        setColumnWidth(column, std::max(columnWidth(column), 50));
    }
}

bool CDeviceTable::IsKept(int row) const {
    const auto *cell = static_cast<CTableCheckBox *>(cellWidget(row, Kept));
    return cell && cell->CheckBox()->isChecked();
}

QTableWidgetItem *CDeviceTable::SetCell(int row, int column, const QString &text, bool editable) {
    auto *cell = new QTableWidgetItem(text);
    if (!editable) {
        cell->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled);
    }
    if (column != Model && column != UniverseA && column != UniverseB) {
        cell->setTextAlignment(Qt::AlignCenter);
    }
    setItem(row, column, cell);
    return cell;
}

void CDeviceTable::FillRow(int row, bool isKept) {
    const CDeviceRecord &record = *records[row];
    auto *box = new QCheckBox;
    box->setChecked(isKept);
    connect(box, &QCheckBox::toggled, this, &CDeviceTable::keptChanged);
    setCellWidget(row, Kept, new CTableCheckBox(box));
    SetCell(row, Kind, {})->setIcon(picture(record.kind));

    SetCell(row, Model, record.lost ? Translate(Text::NotResponding) : record.modelName);
    SetCell(row, Serial, record.lost ? kUnknown : record.serialText);
    SetCell(row, Firmware, record.lost ? kUnknown : record.versionText);
    FillUpdateCell(row);
    FillPorts(row);
}

void CDeviceTable::FillUpdateCell(int row) {
    const CDeviceRecord &record = *records[row];
    const int comparison = record.lost ? 1 : CompareFirmwareVersion(record);
    QTableWidgetItem *cell = SetCell(row, Update, comparison == 0 ? QStringLiteral(" - ") : Translate(Text::Update));
    if (comparison == 0) {
        cell->setBackground(palette().window());
        return;
    }
    cell->setBackground(QColor(comparison == 1 ? kNewFirmware : kNewProgram));
    cell->setForeground(Qt::black);
}

void CDeviceTable::FillPorts(int row) {
    const CDeviceRecord &record = *records[row];
    const bool follows = record.mergeOnly;
    for (const int port : {0, 1}) {
        const std::optional<PortMode> fixed = FixedPortMode(record, port);
        SetCell(row, port == 0 ? ModeA : ModeB, ModeText(fixed ? *fixed : int(record.ports[size_t(port)].mode)),
                !fixed);
    }
    SetCell(row, UniverseA, {}, true);
    ShowUniverse(row, 0);

    const bool hasPortB = record.portCount > 1;
    QTableWidgetItem *universeB = SetCell(row, UniverseB, kUnknown, hasPortB && !follows);
    if (follows) {
        FollowPortA(row);
    } else if (hasPortB) {
        ShowUniverse(row, 1);
    } else {
        item(row, ModeB)->setBackground(palette().window());
    }
    if (follows || !hasPortB) {
        universeB->setBackground(palette().window());
        universeB->setTextAlignment(Qt::AlignCenter);
    }
}

void CDeviceTable::ShowUniverse(int row, int port) {
    item(row, port == 0 ? UniverseA : UniverseB)
        ->setText(QStringLiteral("%1 %2")
                      .arg(Translate(Text::DmxUniverse))
                      .arg(records[row]->ports[size_t(port)].universe + 1));
}

/// Port B can only repeat what port A sends, or be an input.
void CDeviceTable::FollowPortA(int row) {
    std::array<DevicePort, 4> &ports = records[row]->ports;
    if (ports[1].mode == kPortInput) {
        ports[1].universe = 0;
    } else if (ports[1].mode == kPortOutput) {
        ports[1].universe = int(ports[0].universe);
    }
    ShowUniverse(row, 1);
}

void CDeviceTable::OnModeChosen(int port, int mode) {
    const int row = currentRow();
    if (row < 0 || row >= records.size()) {
        return;
    }
    records[row]->ports[size_t(port)].mode = mode;
    if (port == 1 && records[row]->mergeOnly) {
        FollowPortA(row);
    }
}

void CDeviceTable::OnUniverseChosen(int port, int universe) {
    const int row = currentRow();
    if (row < 0 || row >= records.size() || universe < 0) {
        return;
    }
    records[row]->ports[size_t(port)].universe = universe;
    if (port == 0 && records[row]->mergeOnly) {
        FollowPortA(row);
    }
}

void CDeviceTable::OnCellClicked(int row, int column) {
    if (column == Update && row < records.size()) {
        emit updateWanted(records[row]);
    }
}
