// Draws the pictures of the pixel mapper.
#include "tools/pictures/drawing/program.h"
#include "tools/pictures/grelmo/content.h"

namespace {

void Draw(const QString &folder) {
    const QString common = folder + "embedded/Images/Common/";
    DrawShapes(common + "Shapes/");
    DrawSprites(common + "Particles/");
    DrawBroadcastIcon(common + "ChromaBroadcast.png");
    DrawAnimations(folder + "beside/System/Tavron/Anim/");
}

}  // namespace

int main(int argc, char **argv) {
    return DrawProgramPictures(argc, argv, {"Grelmo", Draw, nullptr});
}
