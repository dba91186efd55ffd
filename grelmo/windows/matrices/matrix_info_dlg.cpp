/*
 * Shows what a matrix is and which DMX addresses it takes up: name, size and profile on top, with
 * pictures of the wiring for a grid, and below them a scrolling list with a row for each universe.
 * The rows are collected once, when the list is constructed, and painting only reads them. They
 * are a snapshot: later changes of the patch or the nodes don't show until the dialog is opened
 * again.
 */
#include "grelmo/windows/matrices/matrix_info_dlg.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPaintEvent>
#include <QPainter>
#include <QPushButton>
#include <QScrollArea>

#include "common/base/texts.h"
#include "common/network/artnet_node.h"
#include "common/profiles/profile.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/readable_color.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

// Also the left edge of the texts, which leaves room for the coloured box of 40 pixels at 10.
constexpr int kRowHeight = 60;

// Compares universes as they are stored and counts ports from 1 for display. If several ports send
// the universe, the last one found is named; if none does, the text stays empty, which the
// painting takes as its sign for a missing node.
QString NodeOf(int universe, const QVector<CArtNetNode> &nodes) {
    QString text;
    for (const CArtNetNode &node : nodes) {
        for (int port = 0; port < node.GetNbPorts(); ++port) {
            if (node.GetPort(port).universe == universe) {
                // All four texts go into one arg() call, so a percent sign in a node's name isn't
                // taken for a placeholder.
                text = QStringLiteral("%1 ( IP = %2 - SubNet = %3 ) / Port #%4")
                           .arg(node.ShortName(), node.address.toString(), node.subnetText, QString::number(port + 1));
            }
        }
    }
    return text;
}

// The map keeps the rows sorted by universe and gives each universe one row, however many entries
// or matrices share it.
std::vector<CMatrixInfoWnd::Row> CollectRows(const CMatrixLayout &layout, int index,
                                             const QVector<CArtNetNode> &nodes) {
    std::map<int, std::pair<int, int>> ranges;  // first and last channel of each universe, from 1
    for (const auto &matrix : layout.matrices) {
        // In a flat layout only the chosen matrix counts; in 3D all matrices together form the
        // volume.
        if (!layout.is3D && matrix.get() != layout.matrices.At(index)) {
            continue;
        }
        for (const PatchEntry &entry : matrix->patch) {
            // A new universe starts with INT_MAX and 0, so its first entry sets both ends; a known
            // one keeps its range. With 3 channels per entry, address 0 gives 1 to 3, and address
            // 3 then widens it to 1 to 6. Gaps aren't shown: addresses 0 and 30 give 1 to 33.
            auto &[first, last] = ranges.try_emplace(entry.universe, INT_MAX, 0).first->second;
            first = std::min(first, entry.address + 1);
            last = std::max(last, entry.address + matrix->GetChannelCount());
        }
    }
    std::vector<CMatrixInfoWnd::Row> rows;
    for (const auto &[universe, range] : ranges) {
        rows.push_back(
            {universe, Translate(Text::DmxAddressRange).arg(range.first).arg(range.second), NodeOf(universe, nodes)});
    }
    return rows;
}

}  // namespace

CMatrixInfoWnd::CMatrixInfoWnd(const CMatrixLayout &layout, int matrix, const QVector<CArtNetNode> &nodes,
                               QWidget *parent)
    : QWidget(parent), rows(CollectRows(layout, matrix, nodes)) {
    // The scroll area stretches this widget but respects its minimum, so a bar appears once the
    // rows need more room: 10 rows take 600 pixels.
    setMinimumHeight(int(rows.size()) * kRowHeight);
}

void CMatrixInfoWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    // Done once, before the loop: the line under a row lies on the first pixel of the next one,
    // and filling row by row would wipe it out.
    painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::Panel));
    for (size_t i = 0; i < rows.size(); ++i) {
        const Row &row = rows[i];
        const int top = int(i) * kRowHeight;
        const QRect box(10, top + 10, 40, 40), lines(kRowHeight, top + 10, width() - kRowHeight, 40);
        painter.fillRect(box, UniverseColor(row.universe));
        // Font and pen are set anew for each row, since the row before leaves the smaller font and
        // perhaps the red pen behind.
        painter.setFont(QFont("Arial", 11, QFont::Bold));
        painter.setPen(ReadableOn(UniverseColor(row.universe), Qt::black));
        painter.drawText(box, Qt::AlignCenter, QStringLiteral("#%1").arg(row.universe + 1));
        painter.setPen(CSkinManager::Color(SkinColor::Text));
        painter.drawText(lines, Qt::AlignHCenter | Qt::AlignTop, row.addresses);
        painter.setFont(QFont("Arial", 10, QFont::Bold));
        if (row.node.isEmpty()) {
            painter.setPen(QColor(255, 100, 100));
        }
        painter.drawText(lines, Qt::AlignHCenter | Qt::AlignBottom,
                         row.node.isEmpty() ? Translate(Text::NoNodeLinked) : row.node);
        painter.fillRect(0, top + kRowHeight, width(), 1, CSkinManager::Color(SkinColor::Hover));
    }
}

CMatrixInfoDlg::CMatrixInfoDlg(const CMatrixLayout &layout, int index, const QVector<CArtNetNode> &nodes,
                               QWidget *parent)
    : QDialog(parent, Qt::Tool) {
    setWindowTitle(Translate(Text::Information));
    setMinimumSize(600, 500);
    // The index must be valid in 3D too: name, width, height and profile come from this one
    // matrix. The number of matrices is the depth, so 8 matrices of 16 x 16 read "16 x 16 x 8".
    const CMatrix &matrix = *layout.matrices.At(index);
    const QString depth = layout.is3D ? QStringLiteral(" x %1").arg(layout.matrices.Count()) : QString();
    auto *head = new QHBoxLayout;
    auto *facts = new QVBoxLayout;
    head->addLayout(facts, 1);
    for (const QString &fact :
         {(layout.is3D ? "3D " : "2D ") + Translate(Text::Matrix) + " : " + matrix.name,
          QStringLiteral("%1 : %2 x %3").arg(Translate(Text::Size)).arg(matrix.width).arg(matrix.height) + depth,
          Translate(Text::Profile) + " : " + CProfile::GetProfileName(matrix.profile->fixtPath)}) {
        auto *label = new QLabel(fact, this);
        // The name may contain characters that a label would otherwise take for rich text.
        label->setTextFormat(Qt::PlainText);
        label->setFont(QFont("Arial", 16, QFont::Bold));
        facts->addWidget(label);
    }
    // Only a grid has a wiring way to show. A volume has two, one within its layers and one across
    // them.
    if (matrix.patchKind == PatchKind::Grid) {
        for (const int way : layout.is3D ? QVector{layout.xyWay, layout.zWay} : QVector{matrix.wiringWay}) {
            auto *picture = new QLabel(this);
            picture->setPixmap(WayPicture(way));
            head->addWidget(picture, 0, Qt::AlignTop);
        }
    }
    auto *scroll = new QScrollArea(this);
    scroll->setWidgetResizable(true);
    scroll->setWidget(new CMatrixInfoWnd(layout, index, nodes, scroll));
    auto *buttons = new CCustomButtonBox(kOkButton, {}, this);
    connect(buttons->okButton, &QPushButton::clicked, this, &QDialog::accept);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(20, 20, 20, 10);
    column->setSpacing(20);
    column->addLayout(head);
    column->addWidget(scroll, 1);
    column->addWidget(buttons);
}
