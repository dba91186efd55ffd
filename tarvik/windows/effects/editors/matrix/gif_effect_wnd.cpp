/*
 * Lets the user pick one of the bundled GIF animations from tabbed grids, one tab for each folder
 * in the table below. The constructor puts three sliders beside the cursor and the grids in the
 * second pane. A pick goes from a grid's signal into the effect's file field, and is then
 * announced through Changed.
 */
#include "tarvik/windows/effects/editors/matrix/gif_effect_wnd.h"

#include <QScrollArea>
#include <QTabWidget>

#include "common/widgets/pictures/file_grid.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kFastest = 10;

constexpr std::pair<Text, const char *> kLibraries[] = {{Text::Particles, "System/Effects/Particles"},
                                                        {Text::Spirals, "System/Effects/Spirals"},
                                                        {Text::Anim, "System/Effects/Anim"},
                                                        {Text::Neon, "System/Effects/Neon"},
                                                        {Text::Other, "System/Effects/Others"}};

}  // namespace

CGifEffectWnd::CGifEffectWnd(std::unique_ptr<CEffect> effect) : CColorEffectWnd(std::move(effect)) {
    QWidget *parameters = NewEffectBox(
        Text::Parameters,
        NewEffectRow({nullptr, NewSpeedSlider(kFastest), NewIntensitySlider(), NewSaturationSlider(), nullptr}));
    SetPanes(NewEffectPane(NewEffectRow({parameters, Cursor()}, 0)), NewLibraries());
}

QWidget *CGifEffectWnd::NewLibraries() {
    auto *tabs = new QTabWidget(this);
    for (const auto &[title, folder] : kLibraries) {
        auto *area = new QScrollArea(tabs);
        auto *grid = new CFileGrid(QLatin1String(folder), QStringLiteral("*.gif"), {}, area);
        area->setWidgetResizable(true);
        area->setWidget(grid);
        // The tab starts without a title, because the function given to Follow writes it by index.
        // That index holds only while no tab is inserted before this one or removed.
        const int tab = tabs->addTab(area, {});
        Form::Follow(tabs, [tabs, tab, title = title] { tabs->setTabText(tab, Translate(title)); });

        connect(grid, &CFileGrid::selChanged, this, [this, grid](const QString &file) {
            // Each grid keeps its own selection, so the others are cleared here; otherwise several
            // tabs could show a pick while the effect holds one file.
            for (CFileGrid *other : findChildren<CFileGrid *>()) {
                if (other != grid) {
                    other->ClearSelection();
                }
            }
            // The window must have been built with a CMatrixGifEffect, since a static_cast does
            // not test it.
            static_cast<CMatrixGifEffect &>(Effect()).file = file;
            Changed(true);
        });
    }
    return tabs;
}
