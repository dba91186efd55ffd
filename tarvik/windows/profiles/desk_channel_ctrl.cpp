/*
 * Lays out the card of a channel and opens the dialogs that edit it. Load sets the icons and
 * decides which buttons can be pressed, while paintEvent draws the footer's texts over the space
 * that footerArea reserves. The edit methods share one pattern: they note the channel's index, run
 * a dialog, and on acceptance write to the channel at that index in the profile that ForChange
 * returns. A cancelled dialog thus never asks for the profile to change.
 */
#include "tarvik/windows/profiles/desk_channel_ctrl.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/frame.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/lists/color_dimmer_dlg.h"
#include "tarvik/windows/profiles/presets/edit_channel_dlg.h"
#include "tarvik/windows/profiles/target_dlg.h"

namespace {

constexpr QSize kButtonSize(32, 32), kButtonIcon(24, 24), kTargetSize(20, 20), kIndexSize(32, 20);
constexpr int kFooterRow = 24;

QString BeamsText(const CProfileChannel &channel) {
    QStringList numbers;
    for (const int beam : channel.beams) {
        // Beams count from 0 in the profile and from 1 on the card: {0, 2} reads "1,3". An empty
        // list means all beams.
        numbers.append(QString::number(beam + 1));
    }
    return numbers.isEmpty() ? Translate(Text::All) : numbers.join(',');
}

}  // namespace

// The base class has already made the name field, the boxes and the delete button that are laid
// out here. footerArea must be initialised before targetButton, which is its child.
CDeskChannelCtrl::CDeskChannelCtrl(CProfileChannelsWnd &owner)
    : CProfileChannelCtrl(owner),
      editButton(new QPushButton(this)),
      footerArea(new QWidget(this)),
      targetButton(new QPushButton(footerArea)) {
    // Otherwise Enter in the name field could press one of these buttons when the card stands in a
    // dialog.
    editButton->setAutoDefault(false);
    targetButton->setAutoDefault(false);
    targetButton->setFixedSize(kTargetSize);
    targetButton->setToolTip(Translate(Text::Target));
    indexArea->setFixedSize(kIndexSize);
    // Two rows, which paintEvent divides again: the target above, the beams and the number of
    // presets below.
    footerArea->setFixedHeight(2 * kFooterRow);

    auto *head = new QHBoxLayout;
    head->setSpacing(0);
    head->addWidget(indexArea);
    head->addWidget(nameEdit);
    auto *buttons = new QHBoxLayout;
    for (QPushButton *button : {editButton, deleteButton}) {
        button->setFixedSize(kButtonSize);
        button->setIconSize(kButtonIcon);
        buttons->addWidget(button);
    }
    auto *footer = new QHBoxLayout(footerArea);
    footer->setContentsMargins(2, 2, 2, 2);
    footer->addWidget(targetButton, 0, Qt::AlignTop | Qt::AlignRight);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(6, 6, 6, 6);
    column->setSpacing(2);
    column->addLayout(head);
    column->addWidget(sixteenBitBox);
    column->addSpacing(2);
    column->addLayout(buttons);
    // The icon takes all spare height, which keeps the footer at the bottom.
    column->addWidget(iconArea, 1);
    column->addWidget(footerArea);

    connect(editButton, &QPushButton::clicked, this, [this] {
        if (TakesPresses()) {
            Channel().IsColorDimmer() ? EditColors() : EditPresets();
        }
    });
    connect(targetButton, &QPushButton::clicked, this, &CDeskChannelCtrl::EditTarget);
}

void CDeskChannelCtrl::Load() {
    CProfileChannelCtrl::Load();
    const CProfileChannel &channel = Channel();
    editButton->setIcon(CSkinManager::Picture(Icon32::EditChannel));
    editButton->setToolTip(Translate(Text::Edit));
    // EditColors and EditPresets do not check the channel's kind themselves; the disabled button
    // is what keeps them from being opened for these channels.
    editButton->setEnabled(!channel.lsb && channel.type != ChannelType::RollerX &&
                           !channel.IsColorComponent(kDeskProfiles));
    targetButton->setIcon(CSkinManager::Picture(Icon32::Target));
    targetButton->setEnabled(!channel.lsb && channel.HasParameters());
}

void CDeskChannelCtrl::paintEvent(QPaintEvent *event) {
    CProfileChannelCtrl::paintEvent(event);
    const CProfileChannel &channel = Channel();
    const QRect footer = footerArea->geometry();
    // The parts overlap by one pixel, so that their frames share a line. In a footer 100 wide and
    // 48 high, the upper part ends at y 24, where the lower ones begin; the left one covers x 0 to
    // 50 and the right one 50 to 99.
    const QRect upper = footer.adjusted(0, 0, 0, 1 - kFooterRow);
    const QRect left(footer.left(), upper.bottom(), footer.width() / 2 + 1, kFooterRow);
    const QRect right(left.topRight(), footer.bottomRight());

    QPainter painter(this);
    const auto write = [&](const QRect &area, Qt::Alignment alignment, const QString &text) {
        painter.drawText(area, int(alignment), fontMetrics().elidedText(text, Qt::ElideRight, area.width()));
    };
    // Keeps the text clear of the target button, which is a real widget in the same row.
    write(upper.adjusted(1, 0, -kTargetSize.width() - 2, 0), Qt::AlignCenter,
          channel.target ? Translate(Text::Target) + QStringLiteral(" : #%1").arg(channel.targetIndex + 1)
                         : Translate(Text::NoTarget));
    // An lsb channel shows the beams of its pair. Without a pair the field stays empty, though it
    // still gets its frame.
    if (const CProfileChannel *driver = channel.lsb ? channel.pair : &channel) {
        painter.drawPixmap(left.topLeft(), CSkinManager::Picture(Icon24::Beam));
        write(left.adjusted(kFooterRow + 1, 0, 0, 0), Qt::AlignVCenter, BeamsText(*driver));
    }
    write(right, Qt::AlignCenter, QStringLiteral("%1 Pr.").arg(channel.presets.Count()));
    for (const QRect &part : {upper, left, right}) {
        DrawFrame(painter, part, strip.look.fieldFrame);
    }
}

// The card may show another channel by the time that a dialog ends, and a program that ends may never come back from
// it.

void CDeskChannelCtrl::EditColors() {
    const int index = ChannelIndex();
    CColorDimmerDlg dialog(Channel().colorMin, Channel().colorMax, this);
    // The handler may hold locals by reference, because the connection goes with the dialog before
    // they do.
    connect(&dialog, &QDialog::accepted, [&] {
        CProfileChannel &channel = *strip.host.ForChange().GetChannel(index);
        channel.colorMin = dialog.ColorMin();
        channel.colorMax = dialog.ColorMax();
    });
    dialog.exec();
}

void CDeskChannelCtrl::EditPresets() {
    const int index = ChannelIndex();
    CEditChannelDlg dialog(strip.host.Profile(), Channel(), this);
    connect(&dialog, &QDialog::accepted, [&] {
        CProfile &profile = strip.host.ForChange();
        // Only the presets are taken over; other differences in the dialog's copy are dropped. The
        // links are resolved once the new list is in place, and before the strip refreshes.
        profile.GetChannel(index)->presets = dialog.Channel().presets;
        profile.ResolveLinks();
        strip.Refresh();
    });
    dialog.exec();
}

void CDeskChannelCtrl::EditTarget() {
    const int index = ChannelIndex();
    CTargetDlg dialog(strip.host.Profile(), Channel(), this);
    connect(&dialog, &QDialog::accepted, [&] {
        // Accepting without a change leaves the profile alone.
        if (dialog.HasChanges()) {
            CProfile &profile = strip.host.ForChange();
            dialog.Apply(*profile.GetChannel(index));
            profile.ResolveLinks();
            strip.Refresh();
        }
    });
    dialog.exec();
}
