/*
 * Builds small widgets and pictures for the patch pages, and the fields for a channel. Those split
 * one absolute channel, counted from 0, into an address and a universe, both counted from 1, and
 * join them again in Channel(). An edit recolours the marker and then emits the joined channel;
 * SetChannel() emits nothing and so has to recolour the marker itself.
 */
#include "grelmo/windows/patch/parts/patch_controls.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QSpinBox>
#include <QToolBar>

#include "common/base/nth.h"
#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme_icon.h"
#include "grelmo/patch/address_range.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"

QLabel *NewIconLabel(SkinPicture icon) {
    auto *label = new QLabel;
    label->setPixmap(CSkinManager::Picture(icon));
    label->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return label;
}

QLabel *NewTimesLabel() {
    auto *label = new QLabel("x");
    label->setFont(QFont("Arial", 16, QFont::Bold));
    label->setAlignment(Qt::AlignCenter);
    return label;
}

CSpinButtonCtrl *NewAxisSpin(Axis axis, int maximum, bool reportOnLeave) {
    constexpr QRgb kGrounds[] = {0xFF6464, 0x64FF64, 0x6464FF};
    constexpr const char *kNames[] = {"columns", "rows", "stages"};
    auto *spin = new CSpinButtonCtrl(1, maximum, reportOnLeave);
    // Both tables follow the order of Axis: X is red, Y green, Z blue. QColor ignores the alpha of
    // a QRgb, so six digits are enough.
    ColorSpin(*spin, kGrounds[size_t(axis)]);
    spin->setObjectName(kNames[size_t(axis)]);
    return spin;
}

void ColorSpin(CSpinButtonCtrl &spin, const QColor &ground, const QColor &text) {
    // Bound to :enabled, so that a disabled box keeps its usual look.
    spin.Box()->setStyleSheet(QStringLiteral("QSpinBox:enabled { background: %1; color: %2; }")
                                  .arg(ground.name(), ReadableOn(ground, text).name()));
}

QToolBar *NewPatchToolBar(Qt::Orientation orientation) {
    auto *bar = new QToolBar;
    bar->setOrientation(orientation);
    bar->setIconSize({32, 32});
    UseToolButtonStyle(bar);
    return bar;
}

QPixmap WayPicture(int way) {
    // kByColumns is both a flag and the number of ways in each direction. Were it 8, way 9 would
    // have the flag set and leave 1: the second vertical picture, named V2 below.
    return CSkinManager::Picture(Nth(way & kByColumns ? Icon48::OrderV1 : Icon48::OrderH1, way % kByColumns));
}

OLButtonsWnd *NewWayButtons(int buttonSize) {
    auto *buttons = new OLButtonsWnd({{buttonSize, buttonSize}, 10, 10});
    // Added from 0 up without a gap, since the index of the chosen button is stored as the way
    // itself.
    for (int way = 0; way < kWiringWays; ++way) {
        buttons->AddButton(WayPicture(way), QString(way & kByColumns ? "V%1" : "H%1").arg(way % kByColumns + 1));
    }
    buttons->SetGrid(4, 4);
    return buttons;
}

void SetTabOrderOf(const QVector<QWidget *> &parts) {
    QWidget *last = nullptr;
    for (QWidget *part : parts) {
        // The focus chain is a ring: the walk goes once round it from the part and collects the
        // stops inside. A null part skips the loop and adds none.
        QVector<QWidget *> stops;
        QWidget *next = part;
        while (next) {
            const bool isInside = next == part || part->isAncestorOf(next);
            // A widget with a focus proxy hands its focus on, so it is no stop of its own.
            if (isInside && (next->focusPolicy() & Qt::TabFocus) && !next->focusProxy()) {
                stops << next;
            }
            next = next->nextInFocusChain() == part ? nullptr : next->nextInFocusChain();
        }
        // Linked after the walk, because setTabOrder() changes the chain that the walk follows.
        // `last` is kept from part to part, which ties the end of one to the start of the next.
        for (QWidget *stop : qAsConst(stops)) {
            if (last) {
                QWidget::setTabOrder(last, stop);
            }
            last = stop;
        }
    }
}

void WarnOfNoFreeAddress(QWidget *parent) {
    ShowWarning(parent, Translate(Text::Warning), Translate(Text::NoFreeAddress));
}

void WarnOfTooManyPixels(QWidget *parent) {
    ShowWarning(parent, Translate(Text::Warning), Translate(Text::TooManyPixels));
}

QString AskBackgroundPicture(QWidget *parent, QString &folder) {
    return AskOpenFile(parent, Translate(Text::OpenPicture), folder,
                       Translate(Text::Pictures) + " (*.jpg *.jpeg *.bmp *.png *.gif *.tif *.tiff)");
}

CChannelFields::CChannelFields(int channel, int firstUniverse)
    : address(new CSpinButtonCtrl(1, kUniverseChannels, true, this)),
      universe(new CSpinButtonCtrl(firstUniverse + 1, kUniverses, true, this)),
      marker(NewIconLabel(Icon32::UniverseMark)) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(10);
    row->addWidget(NewIconLabel(Icon32::Address));
    row->addWidget(address);
    row->addWidget(marker);
    row->addWidget(universe);
    SetChannel(channel);
    address->setObjectName("address");
    universe->setObjectName("universe");
    OfferTip(address, Text::FirstDmxChannel);
    OfferTip(universe, Text::DmxUniverse);
    for (CSpinButtonCtrl *spin : {address, universe}) {
        connect(spin, &CSpinButtonCtrl::valueChanged, this, [this] {
            ShowUniverseColor();
            emit changed(Channel());
        });
    }
}

int CChannelFields::Channel() const {
    // With 512 channels to a universe, address 4 in universe 2 gives 1 * 512 + 4 - 1 = 515.
    return (universe->GetValue() - 1) * kUniverseChannels + address->GetValue() - 1;
}

void CChannelFields::SetChannel(int channel) {
    address->SetValue(channel % kUniverseChannels + 1);
    // A universe below the minimum is raised to it while the address stays, so Channel() can
    // differ from what was set: with 512 channels each and a minimum of 3, 515 becomes address 4
    // in universe 3, which is 1027.
    universe->SetValue(qBound(universe->Box()->minimum(), channel / kUniverseChannels + 1, kUniverses));
    ShowUniverseColor();
}

void CChannelFields::SetFirstUniverse(int first) {
    universe->SetRange(first + 1, kUniverses);
}

void CChannelFields::SetStep(int channels) {
    address->Box()->setSingleStep(channels);
}

void CChannelFields::ShowUniverseColor() {
    QPixmap mark = CSkinManager::Picture(Icon32::UniverseMark);
    QPainter painter(&mark);
    // SourceIn takes the new colour but keeps the alpha of the picture, so the mark keeps its
    // shape.
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(mark.rect(), UniverseColor(universe->GetValue() - 1));
    painter.end();
    marker->setPixmap(mark);
}
