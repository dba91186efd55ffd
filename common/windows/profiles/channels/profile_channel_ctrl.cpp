/*
 * Shows one channel of the strip and passes the user's changes on. The card stores no channel: it
 * looks it up through its current index at each use, because the list gives the same widget to
 * other items as it scrolls. Names are written straight into the profile, while 16 bits and
 * removal go through the strip, since they change the list of channels.
 */
#include "common/windows/profiles/channels/profile_channel_ctrl.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/profiles/profile.h"
#include "common/widgets/frame.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"

namespace {

constexpr int kIconSize = 96;
constexpr int kCountPoints = 22;

}  // namespace

CProfileChannelCtrl::CProfileChannelCtrl(CProfileChannelsWnd &owner)
    : strip(owner),
      nameEdit(new QLineEdit(this)),
      sixteenBitBox(new QCheckBox(this)),
      deleteButton(new QPushButton(this)),
      indexArea(new QWidget(this)),
      iconArea(new QWidget(this)) {
    // Otherwise Enter could press this button when the card is in a dialog.
    deleteButton->setAutoDefault(false);
    // The edit would swallow drops that are meant for the list around it.
    nameEdit->setAcceptDrops(false);
    // Unlike textChanged, this signal stays silent when Load sets the text, so loading never
    // changes the profile. The same holds for clicked below.
    connect(nameEdit, &QLineEdit::textEdited, this, [this](const QString &name) { ChannelForChange().name = name; });
    connect(sixteenBitBox, &QCheckBox::clicked, this, [this](bool on) { strip.SetSixteenBit(ChannelIndex(), on); });
    connect(deleteButton, &QPushButton::clicked, this, [this] {
        if (TakesPresses()) {
            strip.Remove(ChannelIndex());
        }
    });
}

int CProfileChannelCtrl::ChannelIndex() const {
    // Card and channel numbers differ once channels are grouped: with cards for the channels 0, 1,
    // 2 and 6, card 3 shows channel 6.
    return strip.ChannelOf(Index());
}

const CProfileChannel &CProfileChannelCtrl::Channel() const {
    return *strip.host.Profile().GetChannel(ChannelIndex());
}

CProfileChannel &CProfileChannelCtrl::ChannelForChange() {
    return *strip.host.ForChange().GetChannel(ChannelIndex());
}

void CProfileChannelCtrl::Load() {
    const CProfileChannel &channel = Channel();
    // Setting the same text again would move the cursor while the user is typing.
    if (nameEdit->text() != channel.name) {
        nameEdit->setText(channel.name);
        nameEdit->setCursorPosition(0);
    }
    setToolTip(channel.name);
    sixteenBitBox->setText(channel.lsb ? QStringLiteral("u Channel") : QStringLiteral("16 Bits"));
    sixteenBitBox->setChecked(channel.msb || channel.lsb);
    // Both halves of a pair show the tick, but the fine one can't change it.
    sixteenBitBox->setEnabled(!channel.lsb);
    deleteButton->setToolTip(Translate(Text::Remove));
    deleteButton->setIcon(strip.look.commandIcons[ChannelsLook::Remove]);
}

void CProfileChannelCtrl::paintEvent(QPaintEvent *) {
    const ChannelsLook &look = strip.look;
    QPainter painter(this);
    painter.fillRect(rect(), strip.IsCurrent(ChannelIndex()) ? look.selectedCard : look.card);
    painter.fillRect(width() - 1, 0, 1, height(), look.cardFrame);
    painter.drawText(indexArea->geometry(), Qt::AlignCenter, QStringLiteral("#%1").arg(ChannelIndex() + 1));
    DrawFrame(painter, indexArea->geometry(), look.fieldFrame);
    PaintIcon(painter);
}

void CProfileChannelCtrl::PaintIcon(QPainter &painter) const {
    // The icon shrinks with a low card, and stays square: a height of 60 gives 60 by 60.
    const int side = std::min(kIconSize, iconArea->height());
    QRect square(0, 0, side, side);
    square.moveCenter(iconArea->geometry().center());
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(square, strip.look.Icon(Channel().type));
    if (Channel().lsb) {
        painter.drawPixmap(square, strip.look.fineMark);
    } else if (strip.IsGrouped(ChannelIndex())) {
        painter.setFont(QFont(font().family(), kCountPoints, QFont::Bold));
        painter.drawText(iconArea->geometry(), Qt::AlignCenter,
                         QStringLiteral("x%1").arg(strip.host.Profile().GetBeamCount()));
    }
}
