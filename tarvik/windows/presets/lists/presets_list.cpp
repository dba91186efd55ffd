/*
 * Keeps a complete PresetEntry in each list item, under Qt::UserRole, and gives it to callers or
 * to a drag. A drag turns the entry into bytes with ToDragData, and the receiving side rebuilds it
 * with FromDragData; the two must stream the same fields in the same order. Items come from single
 * entries, from the pictures of a folder, or from ShowOnly, which keeps the list at one item.
 */
#include "tarvik/windows/presets/lists/presets_list.h"

#include <QCollator>
#include <QCoreApplication>
#include <QDir>
#include <QDrag>
#include <QMimeData>
#include <algorithm>

#include "common/widgets/tables/delegates.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kDragSize = 48;
constexpr int kSpacing = 5;
constexpr QSize kSingleSize(80, 80);

// Sets all that an item shows, so it serves for new items and for replacing the entry of an old
// one.
void ShowEntry(QListWidgetItem &item, const PresetEntry &entry) {
    item.setData(Qt::UserRole, QVariant::fromValue(entry));
    item.setIcon(entry.picture);
    item.setToolTip(entry.name);
    item.setFlags(Qt::ItemIsSelectable | Qt::ItemIsDragEnabled | Qt::ItemIsEnabled);
}

}  // namespace

std::optional<PresetEntry> PresetEntry::FromDragData(const QMimeData &data) {
    // Other data has no bytes under this format. Reading past the end then sets an error status
    // that later reads do not clear, so one check after the last field is enough.
    QDataStream stream(data.data(QLatin1String(kDragFormat)));
    PresetEntry entry;
    stream >> entry.picture >> entry.type >> entry.name >> entry.path >> entry.variant;
    for (QRgb &color : entry.colors) {
        stream >> color;
    }
    return stream.status() == QDataStream::Ok ? std::optional(entry) : std::nullopt;
}

std::unique_ptr<QMimeData> PresetEntry::ToDragData() const {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream << picture << type << name << path << variant;
    // The colours are written without a count, so both sides depend on the array's fixed size.
    for (const QRgb color : colors) {
        stream << color;
    }
    auto data = std::make_unique<QMimeData>();
    data->setData(QLatin1String(kDragFormat), bytes);
    return data;
}

CPresetsList::CPresetsList(int iconSize, QWidget *parent) : QListWidget(parent) {
    setViewMode(IconMode);
    setIconSize({iconSize, iconSize});
    setResizeMode(Adjust);
    setItemDelegate(new CFrameDelegate(this));
    setSpacing(kSpacing);
    // Must follow setViewMode, which switches drag and drop itself when it enters icon mode.
    setDragDropMode(DragOnly);
}

void CPresetsList::AddItem(const PresetEntry &entry) {
    ShowEntry(*new QListWidgetItem(this), entry);
}

void CPresetsList::AddPreset(int type, const QString &name, const QString &path, int variant) {
    AddItem({GetFilePicture(path), type, name, path, variant});
}

void CPresetsList::LoadImages(int type, const QString &folder) {
    const QDir dir(QDir(QCoreApplication::applicationDirPath()).filePath(folder));
    QStringList files = dir.entryList({QStringLiteral("*.png")}, QDir::Files | QDir::NoSymLinks, QDir::NoSort);
    QCollator collator(QLocale::English);
    // Compares digits as numbers, so "2.png" comes before "10.png". The folder is read unsorted
    // because this order replaces any other.
    collator.setNumericMode(true);
    std::sort(files.begin(), files.end(), collator);
    for (const QString &file : qAsConst(files)) {
        // Profiles name their pictures from the program folder, wherever that lies.
        const QString path = dir.filePath(file);
        // A path ending in "/System/Gobos/1.png" is kept as "System/Gobos/1.png". Without such a
        // folder lastIndexOf gives -1, the start becomes 0 and the whole path is kept.
        const int start = path.lastIndexOf(QLatin1String("/System/")) + 1;
        AddItem({GetFilePicture(path), type, QFileInfo(file).completeBaseName(), path.mid(start)});
    }
}

std::optional<PresetEntry> CPresetsList::GetSelectedPreset() const {
    // Goes by the current item, not the highlighted one, so it still finds an entry after
    // startDrag has cleared the selection.
    if (!currentItem()) {
        return std::nullopt;
    }
    return currentItem()->data(Qt::UserRole).value<PresetEntry>();
}

void CPresetsList::ShowOnly(const PresetEntry &entry, const QString &toolTip) {
    // The first call adds the item and styles the list; later calls just rewrite item 0.
    if (count() == 0) {
        AddItem(entry);
        setFrameShape(NoFrame);
        setFixedSize(kSingleSize);
        QPalette colors = palette();
        colors.setColor(QPalette::Base, CSkinManager::Color(SkinColor::PanelLight));
        setPalette(colors);
    }
    ShowEntry(*item(0), entry);
    // Comes after ShowEntry, which has set the entry's name as the tip.
    item(0)->setToolTip(toolTip);
}

void CPresetsList::startDrag(Qt::DropActions) {
    const std::optional<PresetEntry> entry = GetSelectedPreset();
    if (!entry) {
        return;
    }
    clearSelection();
    auto *drag = new QDrag(this);  // Qt deletes it after the drop
    // The drag takes ownership of the data, hence the release.
    drag->setMimeData(entry->ToDragData().release());
    drag->setPixmap(entry->picture.scaled(kDragSize, kDragSize));
    // Half of 48 puts the pointer at the picture's centre.
    drag->setHotSpot({kDragSize / 2, kDragSize / 2});
    drag->exec(Qt::MoveAction);
}
