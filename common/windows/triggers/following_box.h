#pragma once

#include <QString>
#include <QWidget>

class QCheckBox;
class QLineEdit;

/// For the trigger of a channel's fader: the other channels that get the same one, each with the next value or on the
/// next channel of the device if the user wants that.
class CFollowingBox : public QWidget {
    Q_OBJECT

public:
    /// Starts with the channel itself, counted from 0. DMX triggers have no following values.
    CFollowingBox(int channel, bool withValues);

    void SetEditable(bool on);

    /// "1-8+12", from 1 to 512.
    QString ChannelList() const;
    bool HasFollowingValues() const;
    bool HasFollowingChannels() const;

private:
    void ShowHelp();

    QLineEdit *list;
    QCheckBox *values = nullptr;
    QCheckBox *channels;
};
