/*
 * Paints the usual cell and then a row of icons over it, one for each distinct channel type of the
 * mask, in the order in which its channels first bring them up. The mask is looked up in the show
 * at each paint by the row number, so the cells need no data of their own, but the table's rows
 * must run in the order of the show's masks.
 */
#include "tarvik/windows/masks/mask_channels_delegate.h"

#include <QPainter>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/pictures/file_pictures.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kIconSize = 24, kIconStep = 28, kMargin = 2;

}  // namespace

void CMaskChannelsDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                  const QModelIndex &index) const {
    QStyledItemDelegate::paint(painter, option, index);
    const ShowContent &content = GetShow()->Content();
    const Mask *mask = content.masks.At(index.row());
    if (!mask) {
        return;
    }
    painter->save();
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    QRect place(option.rect.topLeft() + QPoint(kMargin, kMargin), QSize(kIconSize, kIconSize));
    QVector<int> drawn;
    // Icons are 24 pixels wide and 28 apart: in a cell that begins at x = 0 they start at 2, 30
    // and 58. Channels of types A, A and B give two icons.
    for (const Mask::Channel &entry : mask->channels) {
        // The address is checked before it indexes the table. A null entry is skipped just like an
        // address that fails the check.
        const CProfileChannel *channel = content.IsChannel(entry.universe, entry.address)
                                             ? content.addressChannels[size_t(entry.universe)][size_t(entry.address)]
                                             : nullptr;
        if (channel && !drawn.contains(channel->type)) {
            drawn += channel->type;
            painter->drawPixmap(place, GetFilePicture(GetChannelTypeIcon(channel->type, CSkinManager::ChannelsFolder(),
                                                                         kDeskProfiles)));
            place.translate(kIconStep, 0);
        }
    }
    painter->restore();
}
