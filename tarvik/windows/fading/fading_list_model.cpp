/*
 * Answers a table view's questions about the scenes of one fade side: texts, colours, checks,
 * headings and which cells can be edited. A row holds only pointers to a scene and its page, which
 * data() follows on each call; a changed value therefore needs no more than a repaint. Only checks
 * are written through the model, and sceneChecked() reports them. Rows are replaced as a whole by
 * SetRows.
 */
#include "tarvik/windows/fading/fading_list_model.h"

#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/readable_color.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// The highlight takes precedence over the scene's own colour. If that one is invalid, data() gives
// no colours and the view uses its defaults.
QColor GroundOf(const CFadingButton::Entry &entry) {
    return entry.page->FindEntry(entry.scene) ? CSkinManager::Color(SkinColor::SelectedLight)
                                              : entry.scene->button.color;
}

}  // namespace

QString FadeSideName(const FadeSide &side) {
    return Translate(&side == &kFadeOut ? Text::FadeOut : Text::FadeIn);
}

void CFadingListModel::SetRows(std::vector<CFadingButton::Entry> next) {
    // The page counts too, because the name and the ground of a row depend on it. std::equal with
    // four iterators also finds lists of different length unequal.
    const auto isSame = [](const auto &a, const auto &b) { return a.scene == b.scene && a.page == b.page; };
    if (std::equal(rows.begin(), rows.end(), next.begin(), next.end(), isSame)) {
        return;  // the selection stays
    }
    beginResetModel();
    rows = std::move(next);
    endResetModel();
}

QString CFadingListModel::CellText(const CFadingButton::Entry &entry, int column) const {
    const CScene &scene = *entry.scene;
    switch (column) {
        case kNameColumn:
            return entry.page->name + QLatin1String(" - ") + scene.name;
        case kDelayColumn:
            return FormatDuration(scene.*side.delay, true);
        case kTimeColumn:
            return FormatDuration(scene.*side.time, true);
        case kTypeColumn:
            return FadeTypeText(scene.*side.dynamic);
        default:
            return {};
    }
}

QVariant CFadingListModel::data(const QModelIndex &index, int role) const {
    const CFadingButton::Entry &entry = rows[size_t(index.row())];
    // Other roles get an empty value here, so the check column has neither text nor ground.
    if (index.column() == kCheckColumn) {
        return role == Qt::CheckStateRole ? QVariant(entry.scene->*side.checked ? Qt::Checked : Qt::Unchecked)
                                          : QVariant();
    }
    if (role == Qt::DisplayRole || role == Qt::EditRole) {
        return CellText(entry, index.column());
    }
    // An invalid colour stands for "none": outside the name column both colour roles fall through
    // to the empty value.
    const QColor ground = index.column() == kNameColumn ? GroundOf(entry) : QColor();
    if (ground.isValid() && role == Qt::BackgroundRole) {
        return ground;
    }
    if (ground.isValid() && role == Qt::ForegroundRole) {
        return ReadableOn(ground, CSkinManager::Color(SkinColor::Text));
    }
    return {};
}

/// Times and types reach the scene by the signals of their delegates.
bool CFadingListModel::setData(const QModelIndex &index, const QVariant &value, int role) {
    // Other roles are accepted without storing anything. For checks, side.Check does the work and
    // is not replaced by a plain assignment to the member.
    if (role == Qt::CheckStateRole) {
        side.Check(*SceneAt(index.row()), value.toInt() == Qt::Checked);
        emit sceneChecked();
    }
    return true;
}

QVariant CFadingListModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole) {
        return {};
    }
    // The order has to match the enum Column, since the section is used as the index.
    const QString names[kColumns] = {
        {}, Translate(Text::Name), Translate(Text::Delay), FadeSideName(side), Translate(Text::Type)};
    return names[section];
}

Qt::ItemFlags CFadingListModel::flags(const QModelIndex &index) const {
    Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsEnabled | Qt::ItemIsDragEnabled;
    flags.setFlag(Qt::ItemIsUserCheckable, index.column() == kCheckColumn);
    // This relies on the order of the enum: delay, time and type are columns 2 to 4, behind the
    // check and the name.
    return flags.setFlag(Qt::ItemIsEditable, index.column() >= kDelayColumn);
}
