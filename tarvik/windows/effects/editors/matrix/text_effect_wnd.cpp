/*
 * Edits a text on a matrix, with its font, two colours, offsets and direction. The controls write
 * into the effect and report the change. The direction decides which offset is free: SetDirection
 * clears the one along the way, and ShowOffsets brings both sliders in line with the effect and
 * the matrix.
 */
#include "tarvik/windows/effects/editors/matrix/text_effect_wnd.h"

#include <QFontDialog>

#include "common/widgets/modal_boxes.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/values/direction_ctrl.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kFastest = 10;
constexpr int kFontButton = 32, kFontIcon = 24;

// A value other than the four named directions is neither sideways nor up or down, which leaves
// both offsets free.
bool RunsSideways(int direction) {
    return direction == CEffectDirection::Left || direction == CEffectDirection::Right;
}

bool RunsUpOrDown(int direction) {
    return direction == CEffectDirection::Up || direction == CEffectDirection::Down;
}

}  // namespace

CTextEffectWnd::CTextEffectWnd(std::unique_ptr<CEffect> edited)
    : CColorEffectWnd(std::move(edited)), effect(static_cast<CMatrixTextEffect &>(Effect())) {
    QBoxLayout *settings = NewEffectColumn({NewTextBox(), NewParametersBox()}, 0);
    settings->setStretch(1, 1);
    SetPanes(NewEffectPane(NewEffectRow({NewEffectPane(settings), Cursor()}, 0)), NewPreviewBox());
    // Must follow NewParametersBox, which creates the two sliders.
    ShowOffsets();
}

QWidget *CTextEffectWnd::NewTextBox() {
    auto *words = new QLineEdit(effect.text, this);
    words->setAlignment(Qt::AlignCenter);
    // Unlike textChanged, textEdited is not emitted for a text set by the program.
    connect(words, &QLineEdit::textEdited, this, [this](const QString &text) {
        effect.text = text;
        Changed();
    });
    auto *font = new CSkinButton(
        Icon32::Font, [this] { return effect.font.family(); }, kFontButton, kFontIcon);
    connect(font, &QToolButton::clicked, this, [this, font] {
        ChooseFont();
        // Right after a cancel too, since ChooseFont has then put the former font back.
        font->setToolTip(effect.font.family());
    });
    return NewEffectBox(Text::Text, NewEffectRow({words, font}));
}

QWidget *CTextEffectWnd::NewParametersBox() {
    const auto newOffset = [this](Text label, Icon32 icon, int &offset) {
        // The range holds just the stored offset, say -5 to -5, until ShowOffsets widens it. The
        // reference is kept by the slider's function, so `offset` must be a field of the effect.
        return NewSlider(label, icon, {offset, offset}, offset, [this, &offset](int cells) {
            offset = cells;
            Changed();
        });
    };
    horizontal = newOffset(Text::Horizontal, Icon32::Horizontal, effect.horizontalOffset);
    vertical = newOffset(Text::Vertical, Icon32::Vertical, effect.verticalOffset);
    auto *pad = new CDirectionCtrl(effect.direction, this);
    connect(pad, &CDirectionPad::valuePicked, this, &CTextEffectWnd::SetDirection);

    auto *grid = new QGridLayout;
    grid->addWidget(NewSpeedSlider(kFastest), 0, 0);
    grid->addWidget(NewIntensitySlider(), 1, 0);
    grid->addWidget(horizontal, 0, 1);
    grid->addWidget(vertical, 1, 1);
    grid->addWidget(NewChooser({&effect.textColor, &effect.backColor}, 2), 0, 2, Qt::AlignCenter);
    grid->addWidget(pad, 1, 2);
    QBoxLayout *column = NewEffectColumn({nullptr, nullptr});
    // Index 1 puts the grid between the two entries of the column.
    column->insertLayout(1, grid);
    return NewEffectBox(Text::Parameters, column);
}

void CTextEffectWnd::SetTarget(CMatrix *matrix) {
    CColorEffectWnd::SetTarget(matrix);
    Cursor()->Reset();
    ShowOffsets();
}

/// A text that runs has no offset along its way.
void CTextEffectWnd::ShowOffsets() {
    const auto show = [](CEffectSlider *tile, int cells, int offset, bool isFree) {
        // The range is symmetric and takes in an offset beyond the matrix: 16 columns with an
        // offset of -20 give -20 to 20, and with 3 they give -16 to 16.
        const int most = std::max(cells, std::abs(offset));
        tile->SetRange(-most, most);
        tile->SetValue(offset, false);
        tile->setEnabled(isFree);
    };
    show(horizontal, effect.columns, effect.horizontalOffset, !RunsSideways(effect.direction));
    show(vertical, effect.rows, effect.verticalOffset, !RunsUpOrDown(effect.direction));
}

void CTextEffectWnd::SetDirection(int direction) {
    effect.direction = direction;
    // Only the offset along the new way is cleared. From Left to Up the vertical one becomes 0,
    // while the horizontal one, cleared earlier, can be set again.
    if (RunsSideways(direction)) {
        effect.horizontalOffset = 0;
    } else if (RunsUpOrDown(direction)) {
        effect.verticalOffset = 0;
    }
    Cursor()->Reset();
    ShowOffsets();
    Changed(true);
}

void CTextEffectWnd::ChooseFont() {
    // Both are kept because trying fonts in the dialog writes each one into the effect at once, so
    // that the user sees it on the matrix.
    const QFont former = effect.font;
    const bool wasModified = effect.modified;
    const CModalGuard guard;
    QFontDialog dialog(former, this);
    connect(&dialog, &QFontDialog::currentFontChanged, this, [this](const QFont &font) {
        effect.font = font;
        Changed();
    });
    // After OK nothing is left to do, as the effect already has the font. Otherwise the font must
    // be back before Recompute uses it, and the flag is restored so that merely trying fonts does
    // not mark the effect as modified.
    if (dialog.exec() != QDialog::Accepted) {
        effect.font = former;
        effect.modified = wasModified;
        Recompute();
    }
}
