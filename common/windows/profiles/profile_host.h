#pragma once

#include <QColor>
#include <QPixmap>
#include <array>

class CProfile;
class CProfileChannelCtrl;
class CProfileChannelsWnd;
struct ProfilePolicy;

/// What a program offers in its editor of channels, and how that looks in its skin.
struct ChannelsLook {
    enum Command { Add, Remove, Update, Copy, Paste, kCommands };

    const ProfilePolicy *policy = nullptr;
    QString dragFormat;
    QString iconFolder;
    std::vector<int> lackingTypes;  ///< that its palette leaves out
    std::vector<int> plainTypes;    ///< that only differ in their icon
    std::array<QPixmap, kCommands> commandIcons;
    int toolSize = 0;
    QString toolBarSheet;
    QColor card, selectedCard, cardFrame, fieldFrame, dropMark;
    QPixmap fineMark;

    QPixmap Icon(int channelType) const;
};

/// A program's profile editor, as its parts see it. They keep no pointer into the profile.
class CProfileHost {
public:
    static constexpr int kMostBeams = 255;

    virtual const CProfile &Profile() const = 0;
    /// Only for a real change: the profile counts as modified, and may be another object from now on.
    virtual CProfile &ForChange() = 0;
    /// The channels were edited, and want at least so many beams.
    virtual void ChannelsChanged(int beams) = 0;

    virtual ChannelsLook GetChannelsLook() const = 0;
    virtual CProfileChannelCtrl *NewChannelCtrl(CProfileChannelsWnd &strip) = 0;

protected:
    ~CProfileHost() = default;
};
