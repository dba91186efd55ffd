#include "common/windows/profiles/profile_host.h"

#include "common/profiles/channel_types.h"
#include "common/widgets/pictures/file_pictures.h"

QPixmap ChannelsLook::Icon(int channelType) const {
    return GetFilePicture(GetChannelTypeIcon(channelType, iconFolder, *policy));
}
