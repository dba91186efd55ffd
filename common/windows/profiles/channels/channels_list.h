#pragma once

#include <QListWidget>
#include <optional>

struct ChannelsLook;

/// The palette of channel types and groups, which are dragged onto the strip of channels.
class CChannelsList : public QListWidget {
public:
    CChannelsList(const ChannelsLook &look, QWidget *parent);

    std::optional<int> CurrentType() const;
    void ShowIcons(const ChannelsLook &look);

    /// What a drag of an entry carries.
    static QByteArray ToDragData(int type);
    static std::optional<int> FromDragData(const QByteArray &data);

protected:
    void startDrag(Qt::DropActions actions) override;

private:
    const QString dragFormat;
};
