/*
 * Presents the session's scenes, filtered by whether they are in the memory, as table rows.
 * `Refresh` collects pointers to the session's entries, not copies, and `data` reads through them,
 * so it has to run again when the list of scenes changes. Ticking a box doesn't alter the rows
 * here: `setData` passes it on to the session's scenes.
 */
#include "common/windows/standalone/scenes/sa_scene_model.h"

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kDarkRowPercent = 200;
constexpr Text kTitles[] = {Text::Name, Text::Duration, Text::Properties, Text::Triggers, Text::Zone};

}  // namespace

CSaSceneModel::CSaSceneModel(CSaSession &shown, Kind shownKind, QObject *parent)
    : QAbstractTableModel(parent), kind(shownKind), session(shown) {}

// Rows come and go at the end and all are painted anew, so the table stays scrolled as it is.
void CSaSceneModel::Refresh() {
    SaList next;
    for (const SaEntry &scene : session.scenes.All()) {
        if (kind == All || *scene.isInMemory == (kind == Memory)) {
            next.push_back(&scene);
        }
    }
    const int before = int(rows.size()), after = int(next.size());
    // Qt expects the row count to change only between the begin and end calls. Going from 3 scenes
    // to 5, the new list is first cut to 3, then rows 3 to 4 are inserted. Going from 5 to 3, it
    // is padded with two null entries, for which `data` returns nothing, until rows 3 to 4 are
    // removed.
    rows = next;
    rows.resize(size_t(before));
    if (after > before) {
        beginInsertRows({}, before, after - 1);
        rows = next;
        endInsertRows();
    } else if (after < before) {
        beginRemoveRows({}, after, before - 1);
        rows = next;
        endRemoveRows();
    }
    // Rows that stayed may hold other scenes now, so all are announced. An empty table has no
    // valid index to announce.
    if (after > 0) {
        emit dataChanged(index(0, 0), index(after - 1, columnCount() - 1));
    }
    // A change of language leads here as well, and the titles are translated.
    emit headerDataChanged(Qt::Horizontal, 0, columnCount() - 1);
}

int CSaSceneModel::RowOf(const SaEntry *scene) const {
    const auto found = std::find(rows.begin(), rows.end(), scene);
    return found == rows.end() ? -1 : int(found - rows.begin());
}

int CSaSceneModel::columnCount(const QModelIndex &parent) const {
    // The area comes last, so leaving it out moves no other column: there are 6 with areas and 5
    // without.
    return parent.isValid() ? 0 : session.host.UsesAreas() ? kArea + 1 : kArea;
}

QVariant CSaSceneModel::data(const QModelIndex &index, int role) const {
    const SaEntry *scene = At(index.row());
    if (!scene) {
        return {};
    }
    if (role == Qt::BackgroundRole || role == Qt::ForegroundRole) {
        // The pictures of a dark skin are light.
        const bool isDark = Theme().Color(Col::Text).lightness() > Theme().Color(Col::Panel).lightness();
        // `darker(200)` halves the brightness for a dark skin, while `darker(100)` leaves the
        // colour as it is.
        return role == Qt::BackgroundRole ? SaSceneColor(scene->index).darker(isDark ? kDarkRowPercent : 100)
                                          : QColor(isDark ? Qt::white : Qt::black);
    }
    if (role == Qt::CheckStateRole && index.column() == kTick) {
        return *scene->isInMemory ? Qt::Checked : Qt::Unchecked;
    }
    if (role == Qt::TextAlignmentRole && index.column() == kArea) {
        return Qt::AlignCenter;
    }
    if (role != Qt::DisplayRole) {
        return {};
    }
    switch (index.column()) {
        case kName:
            return scene->name;
        case kDuration:
            return session.host.DurationText(scene->lengthMs, true);
        case kArea:
            return SaAreaName(scene->area);
        default:
            return {};
    }
}

bool CSaSceneModel::setData(const QModelIndex &index, const QVariant &value, int role) {
    const SaEntry *scene = At(index.row());
    if (!scene || role != Qt::CheckStateRole) {
        return false;
    }
    CSaScenes &scenes = session.scenes;
    // The scene must be chosen first, because the two calls below take no scene.
    scenes.Choose(scene->id);
    value == Qt::Checked ? scenes.PutIntoMemory() : scenes.TakeOutOfMemory();
    return true;
}

QVariant CSaSceneModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation == Qt::Horizontal && role == Qt::DisplayRole) {
        // The titles start with the name, so column 1 reads `kTitles[0]`.
        return section == kTick ? QString() : Translate(kTitles[section - kName]);
    }
    return QAbstractTableModel::headerData(section, orientation, role);
}

Qt::ItemFlags CSaSceneModel::flags(const QModelIndex &index) const {
    const Qt::ItemFlags all = Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsDragEnabled;
    return index.column() == kTick ? all | Qt::ItemIsUserCheckable : all;
}
