/*
 * Lets the user choose an animation from the library tabs or a file of his own on the last tab,
 * and hands the choice to the effect. Library tabs begin as empty scroll areas and get their grid
 * when they are first shown. A choice in one grid clears the others, and one on the file tab
 * clears them all, so at most one place shows the current file.
 */
#include "grelmo/windows/effects/media/gif_effect_wnd.h"

#include <QLabel>
#include <QScrollArea>
#include <QTabWidget>
#include <QToolBar>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/file_grid.h"
#include "common/widgets/pictures/picture_viewer.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/media/media_files.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr std::pair<const char *, Text> kLibrary[] = {
    {"Colors", Text::Anim},     {"BlackAndWhite", Text::BlackAndWhite},
    {"Spirals", Text::Spirals}, {"Particles", Text::Particles},
    {"Shapes", Text::Shapes},   {"Other", Text::Other}};
// The file tab comes right after the six folders, so its index is 6; another row in the table
// moves it along.
constexpr int kFileTab = int(std::size(kLibrary));
constexpr ThumbLook kThumbs{{122, 122}, 5, 8};
constexpr int kTabsWidth = 676;
constexpr int kTabMargin = 10;
constexpr int kLowestSpeed = 10;

}  // namespace

CGifEffectWnd::CGifEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Gif, source, parent), tabs(new QTabWidget(this)) {
    using namespace Editor;
    tabs->setFixedWidth(kTabsWidth);
    // The tabs keep the order of the table, because FillLibraryTab uses the tab's index to find
    // its folder.
    for (const auto &folder : kLibrary) {
        AddTab(*tabs, Scrolled(nullptr), folder.second);
    }
    tabs->addTab(CreateFileTab(), QStringLiteral("..."));
    speed = Slider(Text::Speed, Icon24::Speed, {kLowestSpeed, C2DEffect::kHighestSpeed}, effect.speed,
                   [this](int value) { effect.speed = value; });
    SetContent(Row({tabs, kStretch, speed, kStretch, Column({BeatBox(effect), kStretch})}, kGap, kAboveButtons));

    if (effect.file.isEmpty()) {
        // The first tab is current already and its signal isn't connected yet, so it has to be
        // filled by hand.
        FillLibraryTab(0);
    } else {
        // An effect that has a file opens on the last tab, even when the file came from the
        // library.
        ShowFile(LocateMedia(effect.file));
        tabs->setCurrentIndex(kFileTab);
    }
    // Connected only now, so that switching to the file tab above doesn't set the effect's file
    // again.
    connect(tabs, &QTabWidget::currentChanged, this, &CGifEffectWnd::OnTabChanged);
    Restart();
}

QWidget *CGifEffectWnd::CreateFileTab() {
    auto *page = new QWidget(this);
    QToolBar *bar = Editor::ToolBar();
    Editor::AddAction(*bar, Icon32::Open, Text::Open, [this] { Open(); });
    fileLabel = Editor::AddLabel(*bar);
    viewer = new CGifViewer(page);
    page->setLayout(Editor::Column({bar, {viewer, 1}}, kTabMargin, QMargins() + kTabMargin));
    return page;
}

void CGifEffectWnd::OnTabChanged(int tab) {
    if (tab != kFileTab) {
        FillLibraryTab(tab);
    } else if (!viewer->File().isEmpty()) {
        // Coming back to this tab chooses its file again, whatever was picked in the library
        // meanwhile. While the viewer has no file, the effect keeps the one it has.
        TakeOwnFile(viewer->File());
    }
}

/// Each picture opens its file, so a folder waits until it is looked at.
void CGifEffectWnd::FillLibraryTab(int tab) {
    // The cast holds for library tabs only: the last tab is a plain widget and must not be passed
    // here.
    auto *page = static_cast<QScrollArea *>(tabs->widget(tab));
    if (page->widget()) {
        return;
    }
    auto *grid = new CFileGrid(QStringLiteral("System/Tavron/Anim/") + kLibrary[tab].first, QStringLiteral("*.gif"),
                               kThumbs, page);
    connect(grid, &CFileGrid::selChanged, this, [this, grid](const QString &file) { OnSelChanged(grid, file); });
    connect(grid, &CFileGrid::dblClicked, this, &CGifEffectWnd::OkClose);
    page->setWidget(grid);
    grids.push_back(grid);
}

/// The one that was chosen in the library can be chosen again.
void CGifEffectWnd::TakeOwnFile(const QString &file) {
    ClearOthers(nullptr);
    effect.SetFile(file);
}

// Null matches no grid, so it clears the selection in all of them.
void CGifEffectWnd::ClearOthers(const CFileGrid *grid) {
    for (CFileGrid *other : grids) {
        if (other != grid) {
            other->ClearSelection();
        }
    }
}

void CGifEffectWnd::OnSelChanged(const CFileGrid *grid, const QString &file) {
    ClearOthers(grid);
    // An animation from the library starts at normal speed, and the slider has to follow. A file
    // opened by the user keeps the speed that is set.
    effect.speed = C2DEffect::kNormalSpeed;
    effect.SetFile(file);
    speed->SetValue(effect.speed, false);
}

void CGifEffectWnd::Open() {
    // Static, so the folder outlives this editor and is shared by later ones.
    static QString folder = kMediaFolder;
    const QString file =
        AskOpenFile(this, Translate(Text::OpenGif), folder, Translate(Text::GifFiles) + QStringLiteral(" (*.gif)"));
    if (!file.isEmpty()) {
        ShowFile(file);
        TakeOwnFile(file);
    }
}

void CGifEffectWnd::ShowFile(const QString &file) {
    fileLabel->setText(file);
    viewer->Play(file);
}
