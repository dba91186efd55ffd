/*
 * Offers a slider for each channel of the selected matrices that doesn't carry pixels, in one
 * block per matrix. Rebuild starts from the current selection, and AddSomeBlocks then makes the
 * blocks in batches, with a timer between them so that the window stays responsive. Levels are
 * read and written through the two functions given to the constructor; the entries tie each slider
 * to its matrix and channel.
 */
#include "grelmo/windows/effects/parts/channel_sliders.h"

#include <QPushButton>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kIconSize = 46, kIconSpacing = 10;
constexpr int kHighestLevel = 255;
/// So many take a few milliseconds to make and to show.
constexpr size_t kSlidersAtOnce = 12;

// Red, green and blue always count as pixels, a dimmer only where the matrix puts out its picture
// through dimmers. Elsewhere the dimmer gets a slider.
bool CarriesPixels(const CProfileChannel &channel, const CMatrix &matrix) {
    return channel.type == ChannelType::Red || channel.type == ChannelType::Green ||
           channel.type == ChannelType::Blue || (channel.IsDimmer() && matrix.outputKind == OutputKind::Dimmer);
}

void Highlight(int matrix) {
    GetMainWnd().Windows().ForEach(&CMapperWindow::HighlightMatrix, matrix);
}

}  // namespace

CVSliderCtrl *NewChannelSlider(const QString &name, int type) {
    const QPixmap icon(GetChannelTypeIcon(type, CSkinManager::ChannelsFolder(), kMapperProfiles));
    auto *slider = new CVSliderCtrl(name, icon, kIconSize, kIconSpacing);
    slider->SetRange(0, kHighestLevel);
    return slider;
}

CChannelSliders::CChannelSliders(LevelOf levelOf, SetLevel setLevel, QWidget *parent)
    : QScrollArea(parent), levelOf(std::move(levelOf)), setLevel(std::move(setLevel)) {
    setWidgetResizable(true);
    builder.setSingleShot(true);
    connect(&builder, &QTimer::timeout, this, &CChannelSliders::AddSomeBlocks);
}

void CChannelSliders::Rebuild() {
    matrices.clear();
    GetProject()->choices.GetSelectionMatrices(matrices);
    nextMatrix = 0;
    // The entries point to sliders in the old content, which setWidget deletes below, so they go
    // first. A timer still running from an earlier build does no harm: it goes on with the new
    // list.
    entries.clear();
    blocks = Editor::Row({}, 0);
    auto *content = new QWidget(this);
    content->setLayout(Editor::Row({blocks, Editor::kStretch}, 0));
    setWidget(content);
    AddSomeBlocks();
}

bool CChannelSliders::AreOffered() {
    QVector<int> matrices;
    GetProject()->choices.GetSelectionMatrices(matrices);
    return std::any_of(matrices.begin(), matrices.end(), [](int index) {
        const CMatrix *matrix = GetProject()->Layout().matrices.At(index);
        for (int channel = 0; matrix && channel < matrix->GetChannelCount(); ++channel) {
            // The same test as in AddBlock, so the answer is true just when at least one slider
            // would be made.
            if (!CarriesPixels(*matrix->profile->GetChannel(channel), *matrix)) {
                return true;
            }
        }
        return false;
    });
}

void CChannelSliders::AddSomeBlocks() {
    // The limit is checked between matrices, so a block is never split: with 5 sliders each, three
    // matrices make 15 before the timer takes over.
    const size_t enough = entries.size() + kSlidersAtOnce;
    while (nextMatrix < matrices.size() && entries.size() < enough) {
        const int index = matrices[nextMatrix++];
        if (const CMatrix *matrix = GetProject()->Layout().matrices.At(index)) {
            AddBlock(index, *matrix);
        }
    }
    if (nextMatrix < matrices.size()) {
        builder.start();
    }
}

void CChannelSliders::AddBlock(int index, const CMatrix &matrix) {
    // Owned here until a block takes it, so that a matrix without sliders leaves nothing behind.
    std::unique_ptr<QBoxLayout> row(Editor::Row({}, Editor::kGap, Editor::kAllAround));
    for (int channel = 0; channel < matrix.GetChannelCount(); ++channel) {
        const CProfileChannel &source = *matrix.profile->GetChannel(channel);
        if (CarriesPixels(source, matrix)) {
            continue;
        }
        CVSliderCtrl *slider = NewChannelSlider(source.name, source.type);
        slider->SetValue(levelOf(index, channel), false);
        // Keeps the numbers rather than the matrix, which is looked up by index again. The
        // slider's range ends at 255, so the level fits into a byte.
        connect(slider, &CVSliderCtrl::valueChanged, this,
                [this, index, channel](int level) { setLevel(index, channel, quint8(level)); });
        row->addWidget(slider);
        entries.push_back({index, channel, slider});
    }
    if (row->count() == 0) {
        return;
    }
    auto *block = new QWidget(widget());
    // A button takes a single ampersand as the mark of a shortcut key, so "A&B" has to be given as
    // "A&&B".
    auto *name = new QPushButton(QString(matrix.name).replace('&', QLatin1String("&&")), block);
    name->setAutoDefault(false);
    name->setFocusPolicy(Qt::NoFocus);
    // The matrix is highlighted while its name is held down; -1 is no index and ends that.
    connect(name, &QPushButton::pressed, this, [index] { Highlight(index); });
    connect(name, &QPushButton::released, this, [] { Highlight(-1); });
    // Counts the blocks made so far, not the matrices, so the two colors alternate even where a
    // matrix was skipped.
    Editor::FillBackground(*block, CSkinManager::Color(blocks->count() % 2 ? SkinColor::Dialog : SkinColor::Panel));
    // The column takes over the row, and with the layout the sliders get the block as their
    // parent.
    block->setLayout(Editor::Column({{row.release(), 1}, name}, 0));
    blocks->addWidget(block);
}

// Reaches only the sliders made so far; later ones read their level when AddBlock makes them.
void CChannelSliders::ShowLevels() {
    for (const Entry &entry : entries) {
        entry.slider->SetValue(levelOf(entry.matrix, entry.channel), false);
    }
}
