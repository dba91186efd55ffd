/*
 * Builds a tab for each shader category and a grid of buttons for each page in it. FillPages loads
 * the grids from the shader table, with or without the sound filter, and keeps each page's shader
 * list in step with its buttons. A press goes through Choose, which turns the button's index back
 * into a shader number and emits it. The arrow buttons depend on the current tab and page, so
 * UpdatePageButtons has to follow a change of either.
 */
#include "grelmo/windows/effects/drawn/shader_pages.h"

#include <QCheckBox>
#include <QStackedWidget>
#include <QTabWidget>

#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ButtonGridLook kStillLook{{58, 58}, 8, 8, 5};
constexpr int kColumns = 5;
constexpr int kSpacing = 8;

Form::CCaption TitleOf(const ShaderCategory &category) {
    const std::pair<const char *, Text> titles[] = {{"B and W", Text::BlackWhiteShaders},
                                                    {"Curves", Text::Curves},
                                                    {"Colors", Text::Colors},
                                                    {"Textures", Text::Textures},
                                                    {"Other", Text::Other}};
    for (const auto &[name, title] : titles) {
        if (category.name == name) {
            return title;
        }
    }
    // A category without an entry above keeps its own name, untranslated.
    return category.name;
}

}  // namespace

CShaderPages::CShaderPages(int shader, QWidget *parent) : QWidget(parent), tabs(new QTabWidget(this)) {
    using namespace Editor;
    tabs->setUsesScrollButtons(false);
    for (const ShaderCategory &source : ShaderCategories()) {
        auto *category = new QStackedWidget(tabs);
        AddTab(*tabs, category, TitleOf(source));
        for (size_t i = 0; i < source.pages.size(); ++i) {
            auto *grid = new CWidgetButtonsWnd(kStillLook, category);
            grid->layout()->setAlignment(grid->buttons, Qt::AlignHCenter);
            category->addWidget(grid);
            // The lambda holds an index, since push_back may move the pages and leave a pointer
            // dangling. size() is read before the push, so it is this page's index.
            connect(grid->buttons, &OLButtonsWnd::selChanged, this,
                    [this, page = pages.size()](int button) { Choose(pages[page], button); });
            pages.push_back({category, grid->buttons, {}});
        }
    }
    QCheckBox *soundOnly = Form::CheckBox(Text::ShowSoundEffectsOnly);
    left = Button(Icon32::PreviousPage, Text::Previous, [this] { TurnPage(-1); });
    right = Button(Icon32::NextPage, Text::Next, [this] { TurnPage(1); });
    soundOnly->setMinimumHeight(left->height());
    setLayout(Column({{tabs, 1}, Row({soundOnly, kStretch, left, right}, kSpacing)}, kSpacing));

    // Show searches the lists that FillPages fills, so the order matters.
    FillPages(false);
    Show(shader);
    UpdatePageButtons();
    connect(tabs, &QTabWidget::currentChanged, this, &CShaderPages::UpdatePageButtons);
    connect(soundOnly, &QCheckBox::toggled, this, [this](bool on) {
        FillPages(on);
        const auto page = std::find_if(pages.begin(), pages.end(), [](auto &each) { return !each.shaders.empty(); });
        tabs->setCurrentWidget(page->category);
        page->category->setCurrentWidget(page->buttons->parentWidget());
        UpdatePageButtons();
    });
}

void CShaderPages::FillPages(bool soundOnly) {
    // Walks the table in the order in which the constructor added the pages, so one iterator is
    // enough to match them.
    auto page = pages.begin();
    for (const ShaderCategory &category : ShaderCategories()) {
        for (const ShaderPage &source : category.pages) {
            page->shaders.clear();
            page->buttons->Clear();
            for (const int shader : source.shaders) {
                if (!soundOnly || GetShaderTraits(shader).usesSound) {
                    // List and button are added together, so that button n stands for shaders[n],
                    // which Choose and Show rely on.
                    page->shaders.push_back(shader);
                    page->buttons->AddButton(CSkinManager::Picture(CShaderEffect::ShaderIcon(shader)),
                                             source.Label(shader));
                }
            }
            // Rounds up to whole rows: 12 buttons give (12 + 4) / 5 = 3 rows.
            page->buttons->SetGrid((page->buttons->Count() + kColumns - 1) / kColumns, kColumns);
            page->buttons->SetSelected(-1);
            page->category->setCurrentIndex(0);
            ++page;
        }
    }
}

// If the shader isn't on a page, the tab and the page stay as they are.
void CShaderPages::Show(int shader) {
    for (const Page &page : pages) {
        const auto found = std::find(page.shaders.begin(), page.shaders.end(), shader);
        if (found != page.shaders.end()) {
            tabs->setCurrentWidget(page.category);
            page.category->setCurrentWidget(page.buttons->parentWidget());
            page.buttons->SetSelected(int(found - page.shaders.begin()));
            return;
        }
    }
}

void CShaderPages::Choose(const Page &page, int button) {
    // Each grid keeps its own selection, so the others are cleared to leave a single still marked
    // across the pages.
    for (const Page &other : pages) {
        other.buttons->SetSelected(&other == &page ? button : -1);
    }
    emit shaderChosen(page.shaders[size_t(button)]);
}

QStackedWidget &CShaderPages::Category() const {
    return *static_cast<QStackedWidget *>(tabs->currentWidget());
}

void CShaderPages::TurnPage(int by) {
    // The arrow that would lead past either end is hidden, so the index stays in range.
    Category().setCurrentIndex(Category().currentIndex() + by);
    UpdatePageButtons();
}

void CShaderPages::UpdatePageButtons() {
    left->setVisible(Category().currentIndex() > 0);
    right->setVisible(Category().currentIndex() < Category().count() - 1);
}
