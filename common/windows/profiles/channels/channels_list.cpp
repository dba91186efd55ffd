/*
 * Fills a one-row palette with draggable entries, each of which keeps its type as item data. The
 * constructor makes the entries without icons, and ShowIcons sets them, again whenever the look
 * changes. A drag carries the type as decimal text, which the receiver turns back into a type with
 * FromDragData.
 */
#include "common/windows/profiles/channels/channels_list.h"

#include "common/profiles/editing/mode_editor.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/tables/delegates.h"
#include "common/windows/profiles/card_list.h"
#include "common/windows/profiles/profile_host.h"

namespace {

using namespace ChannelType;

// This is the order on screen, and also the full set of types that FromDragData accepts.
constexpr int kTypes[] = {Dimmer,       Shutter,       Red,        White,      Cyan,
                          Hue,          ColorDimmer,   Speed,      Pan,        Iris,
                          Focus,        Zoom,          Frost,      GoboWheel,  GoboWheelRotation,
                          GoboRotation, GoboIndex,     GoboShake,  ColorWheel, ColorWheelRotation,
                          Prism,        PrismRotation, PrismIndex, Undefined};
constexpr int kHeight = 39, kSpacing = 5;
constexpr QSize kIconSize(24, 24), kDragSize(48, 48);
constexpr int kTypeRole = Qt::UserRole + 1;

}  // namespace

CChannelsList::CChannelsList(const ChannelsLook &look, QWidget *parent)
    : QListWidget(parent), dragFormat(look.dragFormat) {
    setViewMode(IconMode);
    setIconSize(kIconSize);
    setResizeMode(Adjust);
    setItemDelegate(new CFrameDelegate(this));
    setSpacing(kSpacing);
    setDragDropMode(DragOnly);
    setFixedHeight(kHeight);
    for (const int type : kTypes) {
        if (std::count(look.lackingTypes.begin(), look.lackingTypes.end(), type) > 0) {
            continue;
        }
        const ChannelGroupType *group = FindChannelGroup(type);
        auto *entry = new QListWidgetItem(this);
        // Rows can't be matched with kTypes by number, since lacking types are skipped, so the
        // type is stored with the entry.
        entry->setData(kTypeRole, type);
        entry->setSizeHint(kIconSize + QSize(kSpacing, 2));
        entry->setToolTip(group ? QLatin1String(group->name) : GetChannelTypeName(type, *look.policy));
        entry->setFlags(Qt::ItemIsSelectable | Qt::ItemIsDragEnabled | Qt::ItemIsEnabled);
    }
}

void CChannelsList::ShowIcons(const ChannelsLook &look) {
    for (int row = 0; row < count(); ++row) {
        const int type = item(row)->data(kTypeRole).toInt();
        const ChannelGroupType *group = FindChannelGroup(type);
        item(row)->setIcon(group ? GetFilePicture(look.iconFolder + QLatin1String(group->icon)) : look.Icon(type));
    }
}

std::optional<int> CChannelsList::CurrentType() const {
    return currentItem() ? std::optional(currentItem()->data(kTypeRole).toInt()) : std::nullopt;
}

QByteArray CChannelsList::ToDragData(int type) {
    return QByteArray::number(type);
}

std::optional<int> CChannelsList::FromDragData(const QByteArray &data) {
    // Comparing texts, rather than parsing a number, turns away empty, malformed and unlisted data
    // alike.
    const auto found =
        std::find_if(std::begin(kTypes), std::end(kTypes), [&data](int type) { return ToDragData(type) == data; });
    return found == std::end(kTypes) ? std::nullopt : std::optional(*found);
}

void CChannelsList::startDrag(Qt::DropActions) {
    if (const std::optional<int> type = CurrentType()) {
        // The drag returns only after the drop, so the selection is cleared before it. That leaves
        // the current item as it is, and its icon can still be read on the next line.
        clearSelection();
        DragWithPicture(this, dragFormat, ToDragData(*type), currentItem()->icon().pixmap(kDragSize));
    }
}
