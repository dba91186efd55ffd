#pragma once

#include "common/windows/profiles/channels/profile_channel_ctrl.h"

/// A channel's card as the mapper lays it out.
class CMapperChannelCtrl : public CProfileChannelCtrl {
public:
    explicit CMapperChannelCtrl(CProfileChannelsWnd &strip);
};
