/*
 * Collects which other channels get the trigger and how it counts on for them: not at all, by
 * value or by channel. The box only holds the choice, and the list is handed out as it was typed.
 */
#include "common/windows/triggers/following_box.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLineEdit>
#include <QToolButton>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme_icon.h"

// The list starts with the channel counted from 1, so channel 0 gives "1".
CFollowingBox::CFollowingBox(int channel, bool withValues)
    : list(new QLineEdit(QString::number(channel + 1))), channels(new QCheckBox(Translate(Text::FollowingChannels))) {
    auto *help = new QToolButton;
    help->setAutoRaise(true);
    help->setFocusPolicy(Qt::NoFocus);
    ShowIcon(help, Pic::Help, {24, 24});
    connect(help, &QToolButton::clicked, this, &CFollowingBox::ShowHelp);

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(list, 0, 0, 1, 2);
    grid->addWidget(help, 0, 2);
    grid->addWidget(channels, 1, 1, 1, 2);
    if (withValues) {
        values = new QCheckBox(Translate(Text::FollowingValues));
        grid->addWidget(values, 1, 0);
        // Ticking one box clears the other. That sends toggled(false), which does nothing here, so
        // the two can't chase each other, and both may be off.
        const auto excludes = [](QCheckBox *one, QCheckBox *other) {
            connect(one, &QCheckBox::toggled, other, [other](bool on) {
                if (on) {
                    other->setChecked(false);
                }
            });
        };
        excludes(values, channels);
        excludes(channels, values);
    }
}

void CFollowingBox::SetEditable(bool on) {
    list->setEnabled(on);
    channels->setEnabled(on);
    if (values) {
        values->setEnabled(on);
    }
}

QString CFollowingBox::ChannelList() const {
    return list->text();
}

bool CFollowingBox::HasFollowingValues() const {
    // Without the values box, as for DMX, the answer is no.
    return values && values->isChecked();
}

bool CFollowingBox::HasFollowingChannels() const {
    return channels->isChecked();
}

void CFollowingBox::ShowHelp() {
    ShowInformation(this, Translate(Text::Help),
                    Translate(Text::TypeChannelNumbers) + " :\n- " + Translate(Text::SingleChannelsHint) + ".\n- " +
                        Translate(Text::ChannelRangeHint) + ".\n");
}
