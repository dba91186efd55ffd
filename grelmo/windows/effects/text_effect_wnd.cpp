/*
 * Builds the controls for a text effect and writes each change straight into the working effect.
 * After a new text, font, colour or mode, PrepareText brings the effect up to date; colours alone
 * pass false, the others true. Bold, italic, family and size all go through SetFont, so the font
 * is stored, prepared and shown in one order. ShowStyle then makes the text field and the two
 * style buttons match the effect.
 */
#include "grelmo/windows/effects/text_effect_wnd.h"

#include <QFontComboBox>
#include <QLineEdit>

#include "common/effects/pixel_font.h"
#include "common/widgets/numbers/live_number_box.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/color_cells.h"
#include "grelmo/windows/effects/parts/direction_ctrl.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kFieldHeight = 48, kFieldPoints = 30;
constexpr int kMostPoints = 100;
constexpr int kLargestOffset = 100;

}  // namespace

CTextEffectWnd::CTextEffectWnd(const CEffect *source, QWidget *parent) : CEffectWnd(EffectType::Text, source, parent) {
    // The picker below has a margin of its own. On a small screen its wheel is just in view.
    SetContent(Editor::Column({CreateTextRows(), {CreateLookRow(), 1}}, 0, Editor::kAboveButtons));
    // Comes after the rows are built, because it uses the text field and both style buttons.
    ShowStyle();
    Restart();
}

QLayout *CTextEffectWnd::CreateTextRows() {
    textEdit = new QLineEdit(effect.text, this);
    textEdit->setObjectName("words");
    textEdit->setAlignment(Qt::AlignCenter);
    textEdit->setFixedHeight(kFieldHeight);
    // textEdited comes from the user's typing only, not from text set by the program.
    connect(textEdit, &QLineEdit::textEdited, this, [this](const QString &text) {
        effect.text = text;
        effect.PrepareText(true);
    });

    // Takes a setter of QFont and its value. It is applied to a copy of the effect's font, so one
    // property changes and the others stay.
    const auto change = [this](auto set, auto value) {
        QFont font = effect.font;
        (font.*set)(value);
        SetFont(font);
    };
    boldButton = Editor::Button(Icon48::BoldOff, Text::Bold, [=] { change(&QFont::setBold, !effect.font.bold()); });
    italicButton =
        Editor::Button(Icon48::ItalicOff, Text::Italic, [=] { change(&QFont::setItalic, !effect.font.italic()); });
    auto *families = new QFontComboBox(this);
    families->setCurrentFont(effect.font);
    // Only the family is taken from the box: its font has a size and style of its own, which would
    // replace those chosen here.
    connect(families, &QFontComboBox::currentFontChanged, this,
            [=](const QFont &font) { change(&QFont::setFamily, font.family()); });
    auto *points = new CLiveNumberBox(this);
    points->setRange(kSmallestPixelFont, kMostPoints);
    // Filled in before the signal is connected, so that showing the effect's own size does not
    // count as a change.
    points->setValue(effect.font.pointSize());
    connect(points, qOverload<int>(&QSpinBox::valueChanged), this,
            [=](int size) { change(&QFont::setPointSize, size); });

    auto *grid = new QGridLayout;
    grid->setHorizontalSpacing(Editor::kGap);
    grid->setVerticalSpacing(Editor::kGap / 2);
    grid->addWidget(Editor::KeyboardButton(*textEdit, true), 0, 0);
    grid->addWidget(textEdit, 0, 1);
    grid->addWidget(boldButton, 0, 2);
    grid->addWidget(italicButton, 0, 3);
    grid->addWidget(families, 1, 0, 1, 2);
    grid->addWidget(points, 1, 2, 1, 2);
    return grid;
}

QLayout *CTextEffectWnd::CreateLookRow() {
    using namespace Editor;
    const ColorCells colors(
        {&effect.textColor, &effect.backColor}, 2, false,
        [this](int) {
            // The letters stay the same when a colour changes, but the field has to show the new
            // colours too.
            effect.PrepareText(false);
            ShowStyle();
        },
        this);
    // TextMode and Direction have the same numbers.
    auto *direction = new CDirectionCtrl(true, Direction(effect.mode), this);
    direction->SetToggle(true);
    connect(direction, &CDirectionPad::valuePicked, this, [this](int mode) {
        effect.mode = TextMode(mode);
        effect.PrepareText(true);
    });
    const bool runsAcross = effect.mode == TextMode::Left || effect.mode == TextMode::Right;
    return Row(
        {kStretch,
         Column({kStretch, {colors.chooser, 0, Qt::AlignHCenter}, kStretch, direction, kStretch, BeatBox(effect)}),
         kStretch,
         Slider(Text::Speed, Icon24::Speed, {0, C2DEffect::kHighestSpeed}, effect.speed,
                [this](int speed) { effect.speed = speed; }),
         Slider(Text::Offset, Icon24::Offset, {-kLargestOffset, kLargestOffset},
                runsAcross ? -effect.offset : effect.offset, [this](int value) { OnOffsetValueChanged(value); }),
         kStretch, colors.picker});
}

void CTextEffectWnd::OnOffsetValueChanged(int value) {
    // The slider goes up where rows count downwards.
    effect.offset = effect.mode == TextMode::Up || effect.mode == TextMode::Down ? value : -value;
    // Only a still text is prepared again for a new offset; in the other modes storing the value
    // is all that happens here.
    if (effect.mode == TextMode::Still) {
        effect.PrepareText(true);
    }
}

void CTextEffectWnd::SetFont(const QFont &font) {
    effect.font = font;
    effect.PrepareText(true);
    ShowStyle();
}

void CTextEffectWnd::ShowStyle() {
    boldButton->SetSkinPixmap(effect.font.bold() ? Icon48::BoldOn : Icon48::BoldOff);
    italicButton->SetSkinPixmap(effect.font.italic() ? Icon48::ItalicOn : Icon48::ItalicOff);
    QFont font = effect.font;
    // The field shows the family and style but not the size: the box allows up to 100 points, far
    // too tall for the field's fixed height of 48.
    font.setPointSize(kFieldPoints);
    textEdit->setFont(font);
    // QColor::name gives the form #rrggbb, which style sheets understand.
    textEdit->setStyleSheet(QStringLiteral("QLineEdit { background: %1; color: %2; }")
                                .arg(effect.backColor.name(), effect.textColor.name()));
}
