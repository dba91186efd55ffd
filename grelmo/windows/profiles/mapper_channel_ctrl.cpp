/*
 * Arranges the widgets that the base class provides into one card: the delete button beside the
 * name on top, then the icon area, the 16-bit box and the index area.
 */
#include "grelmo/windows/profiles/mapper_channel_ctrl.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLineEdit>
#include <QPushButton>

namespace {

constexpr QSize kDeleteSize(20, 20);
constexpr int kIndexHeight = 24;

}  // namespace

CMapperChannelCtrl::CMapperChannelCtrl(CProfileChannelsWnd &owner) : CProfileChannelCtrl(owner) {
    deleteButton->setFlat(true);
    deleteButton->setFixedSize(kDeleteSize);
    deleteButton->setIconSize(kDeleteSize);
    indexArea->setFixedHeight(kIndexHeight);

    auto *head = new QHBoxLayout;
    head->setSpacing(6);
    head->addWidget(deleteButton);
    head->addWidget(nameEdit);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(6, 6, 6, 6);
    column->setSpacing(2);
    column->addLayout(head);
    // Only this area has a stretch factor, so it takes the height left over.
    column->addWidget(iconArea, 1);
    column->addWidget(sixteenBitBox);
    column->addWidget(indexArea);
}
