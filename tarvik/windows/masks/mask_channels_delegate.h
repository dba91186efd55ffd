#pragma once

#include <QStyledItemDelegate>

/// Shows what the mask of a row sets: an icon for each type of channel.
class CMaskChannelsDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
};
