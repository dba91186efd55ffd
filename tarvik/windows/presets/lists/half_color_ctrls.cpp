/*
 * Builds panels around a list that holds a single preset. The automatic variant fills its entry
 * once. The multi-colour one keeps its colours in the squares, and after each change of colour or
 * count ShowEntry makes a new entry from them, draws its picture and replaces the one in the list.
 */
#include "tarvik/windows/presets/lists/half_color_ctrls.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QPainter>

#include "common/base/texts.h"
#include "common/profiles/preset_types.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/lists/multi_color_select.h"

namespace {

constexpr int kPictureSize = 48;
constexpr int kFewestColors = 2;
const QString kName = QStringLiteral("Half color");  // stored in profiles

}  // namespace

CHalfColorCtrl::CHalfColorCtrl(QWidget *parent) : QWidget(parent), list(new CPresetsList(kPictureSize, this)) {
    auto *column = new QVBoxLayout(this);
    column->setAlignment(Qt::AlignTop);
    column->setSpacing(6);
    AddBelow(list);
}

// Needs the layout that the constructor creates; widgets stand in the order of the calls. The
// alignment comes second because the layout finds only widgets it already contains.
void CHalfColorCtrl::AddBelow(QWidget *widget) {
    layout()->addWidget(widget);
    layout()->setAlignment(widget, Qt::AlignHCenter);
}

void CHalfColorCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), CSkinManager::Color(SkinColor::PanelLight), CSkinManager::Color(SkinColor::Frame));
}

CHalfColorAutoCtrl::CHalfColorAutoCtrl(QWidget *parent) : CHalfColorCtrl(parent) {
    // The negative variant keeps this preset apart from the multi-colour ones, whose variant is a
    // count from 2 to 4.
    PresetEntry entry{CSkinManager::Picture(Icon48::HalfColorAuto), PresetType::HalfColor, kName, {}, kVariant};
    entry.colors.fill(qRgb(255, 255, 255));
    List().ShowOnly(entry, Translate(Text::HalfColorAuto));
}

CMultiColorCtrl::CMultiColorCtrl(QWidget *parent) : CHalfColorCtrl(parent), squares(new CMultiColorSelect(this)) {
    auto *countBox = new QComboBox(this);
    countBox->addItems({QStringLiteral("2"), QStringLiteral("3"), QStringLiteral("4")});
    // The squares fix their size in their own constructor, so the width is valid before any layout
    // has run.
    countBox->setFixedWidth(squares->width());
    AddBelow(countBox);
    AddBelow(squares);
    // Index 0 means two colours and index 2 means four, which is as many as the colour arrays
    // hold.
    connect(countBox, QOverload<int>::of(&QComboBox::currentIndexChanged), this, [this](int index) {
        squares->SetCount(kFewestColors + index);
        ShowEntry();
    });
    // The box chose its first item while it was filled, before the connection existed, so the
    // first entry is made here.
    ShowEntry();
}

void CMultiColorCtrl::SetCurrentColor(const QColor &color) {
    squares->SetCurrentColor(color);
    ShowEntry();
}

void CMultiColorCtrl::ShowEntry() {
    // All four colours are copied; the variant says how many of them count.
    PresetEntry entry{QPixmap(kPictureSize, kPictureSize), PresetType::HalfColor, kName, {}, squares->Count()};
    for (size_t i = 0; i < entry.colors.size(); ++i) {
        entry.colors[i] = squares->Colors()[i].rgb();
    }
    // A new pixmap has undefined content, so it is cleared before anything is drawn.
    entry.picture.fill(Qt::transparent);
    QPainter painter(&entry.picture);
    DrawColorPreset(painter, entry.picture.rect(), CSkinManager::Color(SkinColor::Frame), squares->Count(),
                    squares->Colors(), false);
    // Painting must end before the pixmap is copied into the list's item.
    painter.end();
    List().ShowOnly(entry, Translate(Text::HalfColor));
}
