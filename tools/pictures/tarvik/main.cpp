// Draws the pictures of the lighting desk.
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/program.h"
#include "tools/pictures/drawing/strip.h"
#include "tools/pictures/tarvik/overview.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// The folder must end with "/", since each path is simply appended to it. What depends on the skin
// goes to "embedded/Images/Skin1/" to "Skin4/", what all skins share is drawn once after the loop.
void Draw(const QString &folder) {
    // Read once, then used for eight rounds: four skins at two scales.
    const std::vector<Strip> strips = ReadStrips(kIconTable);
    for (int skin = 1; skin <= 4; ++skin) {
        const QString own = folder + QString("embedded/Images/Skin%1/").arg(skin);
        for (const int scale : {1, 2}) {
            for (const Strip &strip : strips) {
                DrawStrip(strip, SkinInks(skin), scale, own);
            }
            DrawButtons(skin, scale, own);
            DrawSliders(skin, scale, own);
        }
        // From here on the pictures of a skin take no scale, so they stay outside the loop over
        // scales.
        DrawDirections(skin, own);
        DrawFixtures(skin, own);
        DrawSkinPictures(skin, own);
    }
    DrawCommonPictures(folder + "embedded/Images/Common/");
    DrawPlugAnimations(folder + "embedded/Images/Common/");
    DrawBranding(folder + "embedded/Images/");
    DrawHelp(folder + "embedded/Images/Help/");
    DrawPresets(folder + "beside/System/Presets/");
    DrawGobos(folder + "beside/System/");
    DrawObjects(folder + "beside/System/3D/");
    DrawGifLibrary(folder + "beside/System/Effects/");
    DrawMedia(folder + "beside/Media/");
}

}  // namespace

// Hands over both drawing functions without calling them; the result of DrawProgramPictures
// becomes the exit code.
int main(int argc, char **argv) {
    return DrawProgramPictures(argc, argv, {"Tarvik", Draw, DrawOverviews});
}
