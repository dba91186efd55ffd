// Draws the pictures of the pixel mapper.
#include "tools/pictures/drawing/program.h"
#include "tools/pictures/grelmo/content.h"
#include "tools/pictures/grelmo/skin.h"

namespace {

// The folder is joined to the names by plain concatenation, so it has to arrive ending with "/".
// The paths handed on end with one as well, except that of the broadcast icon, which is a whole
// file name.
void Draw(const QString &folder) {
    const QString common = folder + "embedded/Images/Common/";
    DrawSkin(folder + "embedded/Images/Skin1/");
    DrawCommonPictures(common);
    DrawBranding(folder + "embedded/Images/Brand/");
    DrawHelp(folder + "embedded/Images/Help/");
    DrawShapes(common + "Shapes/");
    DrawSprites(common + "Particles/");
    DrawBroadcastIcon(common + "ChromaBroadcast.png");
    DrawAnimations(folder + "beside/System/Tavron/Anim/");
}

}  // namespace

int main(int argc, char **argv) {
    return DrawProgramPictures(argc, argv, {"Grelmo", Draw, nullptr});
}
