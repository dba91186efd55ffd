/*
 * Runs the editor of an effect that is one of several numbered patterns, with one set of tiles of
 * which only those the chosen pattern uses are visible. A derived class describes the patterns by
 * names, flags and pointers into the effect, and the tiles write straight through to its fields.
 * ShowValues carries the fields back into the tiles, and PlaceTiles arranges the grid anew. A new
 * pattern must therefore be in the fields before these two are called.
 */
#include "tarvik/windows/effects/editors/matrix/pattern_effect_wnd.h"

#include "common/widgets/entries/choice_list.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kLeastColors = 2, kMostColors = 20;
constexpr int kFastest = 20, kLargestStep = 10, kMostFadeSteps = 10;
constexpr int kTilesInRow = 4;  // before the rest goes to both rows in turn
constexpr int kMostTilesInRow = 5, kTileWidth = 80;

/// The lower row is filled first.
QPoint PlaceInTwoRows(int tile) {
    // The first eight tiles fill one row after the other: tile 2 goes to column 2 of row 1, and
    // tile 6 to column 2 of row 0.
    if (tile < 2 * kTilesInRow) {
        return {tile % kTilesInRow, 1 - tile / kTilesInRow};
    }
    // From the ninth tile on, a column is filled before the next begins: tile 8 goes to column 4
    // of row 1, and tile 9 to column 4 of row 0.
    return {tile / 2, 1 - tile % 2};
}

}  // namespace

// `setup` can be filled only after the base class has taken the effect, as it holds a reference
// and pointers into it. `fields` is bound from `setup` and must stay declared after it.
CPatternEffectWnd::CPatternEffectWnd(std::unique_ptr<CEffect> effect, Setup (*describe)(CEffect &))
    : CColorEffectWnd(std::move(effect)), setup(describe(Effect())) {
    FillDefaultEffectColors(fields.colors);
    // The chooser writes into them, and a copy of the effect may be at work on another thread.
    fields.colors.setSharable(false);
    // The chooser gets the addresses of all 20 colours, however many are in use, so the vector
    // must hold that many and must not be resized afterwards.
    QVector<Rgbw *> places;
    for (int i = 0; i < kMostColors; ++i) {
        places += &fields.colors[i];
    }
    colors = NewChooser(places, fields.number);
    // The order matters: BuildTiles connects the number tile to `colors`, and PlaceTiles needs the
    // grid that NewParametersBox creates.
    BuildTiles();
    SetPanes(NewEffectPane(NewEffectRow({NewParametersBox(), Cursor()}, 0)), NewPreviewBox());
    PlaceTiles();
}

CEffectSlider *CPatternEffectWnd::NewField(Text label, Icon32 icon, std::pair<int, int> range, int &field) {
    // The tile keeps a reference to `field` beyond this call, so it must be part of the effect and
    // not a local variable.
    return NewSlider(label, icon, range, field, [this, &field](int value) {
        field = value;
        Changed();
    });
}

CEffectCheckBox *CPatternEffectWnd::NewSwitch(Text label, Icon32 icon, const std::function<void(bool)> &change) {
    auto *tile = new CEffectCheckBox(label, icon, this);
    connect(tile, &CEffectCheckBox::checked, this, change);
    return tile;
}

void CPatternEffectWnd::BuildTiles() {
    number = NewField(Text::Number, Icon32::Number, {kLeastColors, kMostColors}, fields.number);
    connect(number, &CEffectSlider::valueChanged, colors, &CColorChooser::SetNbColors);
    // This range is provisional; ShowValues sets the real one when a matrix is given or a pattern
    // is chosen.
    sizeTile = NewSlider(Text::Size, Icon32::Size, {1, 1}, 1, [this](int cells) { SetSize(cells); });
    // Without spacing in the setup the tile stays null, which ShowValues and PlaceTiles allow for.
    if (setup.space) {
        space = NewField(Text::Space, Icon32::Size, {1, 1}, *setup.space);
    }
    // This slider and the switch below write the same two fields and keep them in step: a width of
    // 0 means no fade, and the switch sets a width of 1 or 0.
    fadeWidth = NewSlider(Text::Color, Icon32::ColorRamp, {0, 1}, 0, [this](int cells) {
        fields.fadeSize = cells;
        fields.hasFade = cells > 0;
        Changed();
    });
    step = NewField(Text::Step, Icon32::Step, {1, kLargestStep}, fields.step);
    speed = NewSpeedSlider(kFastest);
    intensity = NewIntensitySlider();

    loop = NewSwitch(Text::Loop, Icon32::Loop, [this](bool on) {
        fields.comeBack = on;
        Changed();
    });
    // The pattern is looked up at each click, so one tile serves whichever is chosen. PlaceTiles
    // hides it where `option` is null, so a click finds a flag to write to.
    option = NewSwitch(Text::Static, Icon32::Switch, [this](bool on) {
        *Pattern().option = on;
        Changed();
    });
    fadeSwitch = NewSwitch(Text::Color, Icon32::ColorRamp, [this](bool on) {
        fields.hasFade = on;
        fields.fadeSize = on ? 1 : 0;
        Changed();
    });
    // Sets the modified flag itself, where the other switches call Changed.
    timeFade = NewSwitch(Text::Time, Icon32::FadeTime, [this](bool on) {
        static_cast<CColorEffect &>(Effect()).blendsFrames = on;
        Effect().modified = true;
    });
    direction = new CEffectDirection(this);
    connect(direction, &CEffectDirection::dirChanged, this, &CPatternEffectWnd::SetDirection);
}

QWidget *CPatternEffectWnd::NewParametersBox() {
    const auto names = [this] {
        QStringList words;
        for (const EffectPattern &pattern : setup.patterns) {
            words += pattern.name();
        }
        return words;
    };
    QComboBox *list = NewChoiceList(names, fields.pattern);
    list->setMaxVisibleItems(list->count());
    connect(list, qOverload<int>(&QComboBox::currentIndexChanged), this, &CPatternEffectWnd::ChoosePattern);

    warning = new QLabel(this);
    warning->setAlignment(Qt::AlignCenter);
    warning->hide();
    Form::Follow(warning, [this] {
        warning->setText(Translate(Text::TooManySteps));
        warning->setStyleSheet(
            QStringLiteral("QLabel { background: %1 }").arg(CSkinManager::Color(SkinColor::Alarm).name()));
    });

    QBoxLayout *column = NewEffectColumn({list, warning, nullptr});
    column->addWidget(colors, 0, Qt::AlignHCenter);
    column->addStretch();
    tileGrid = new QGridLayout;
    tileGrid->setAlignment(Qt::AlignHCenter);
    column->addLayout(tileGrid);
    return NewEffectBox(Text::Parameters, column);
}

// --- Following the effect

const EffectPattern &CPatternEffectWnd::Pattern() const {
    static const EffectPattern unknown{"", 0};  // a file can name any
    // As size_t a negative number becomes huge, so one comparison rejects both -1 and, among 17
    // patterns, 17. The fallback has no flags, which leaves number, speed, intensity and fading in
    // time on view.
    return size_t(fields.pattern) < setup.patterns.size() ? setup.patterns[size_t(fields.pattern)] : unknown;
}

void CPatternEffectWnd::SetTarget(CMatrix *matrix) {
    // The matrix is set first, because ShowValues asks for LargestSize, which may depend on it.
    CColorEffectWnd::SetTarget(matrix);
    Cursor()->Reset();
    ShowValues();
}

void CPatternEffectWnd::Computed(CEffectRuntime &computed) {
    // Decided anew at each computation, so the warning goes away once the frames fit again.
    warning->setVisible(HasOverflow(computed));
    CColorEffectWnd::Computed(computed);
}

void CPatternEffectWnd::ShowValues() {
    const EffectPattern &pattern = Pattern();
    const auto show = [](CEffectSlider *tile, int least, int most, int value) {
        // With a limit of 16 and a stored size of 40 the range becomes 1 to 40. Including `least`
        // keeps the range from being reversed when the limit is 0.
        tile->SetRange(least, std::max({most, value, least}));  // a value for more fixtures is still the effect's
        tile->SetValue(value, false);
    };
    number->SetValue(fields.number, false);
    show(sizeTile, 1, LargestSize(), fields.size);
    if (space) {
        show(space, 1, LargestSize(), *setup.space);
    }
    // The same tile counts steps for some patterns and cells for others. In cells it runs up to
    // half the size: 9 gives 0 to 4, while 1 still gives 0 to 1.
    if (pattern.parameters & EffectPattern::FadeSteps) {
        show(fadeWidth, 1, kMostFadeSteps, fields.fadeSize);
    } else {
        show(fadeWidth, 0, std::max(fields.size / 2, 1), fields.fadeSize);
    }
    loop->SetChecked(fields.comeBack);
    fadeSwitch->SetChecked(fields.hasFade);
    timeFade->SetChecked(static_cast<const CColorEffect &>(Effect()).blendsFrames);
    if (pattern.option) {
        option->SetLabel(*pattern.optionName);
        option->SetChecked(*pattern.option);
    }
    const bool hasFourWays = pattern.parameters & EffectPattern::FourWays;
    // The flag is read only for patterns with four ways, so a setup without such patterns may
    // leave the pointer null.
    if (hasFourWays && *setup.vertical) {
        direction->ShowDirection(true, fields.reverse ? CEffectDirection::Up : CEffectDirection::Down);
    } else {
        direction->ShowDirection(hasFourWays, fields.reverse ? CEffectDirection::Left : CEffectDirection::Right);
    }
}

void CPatternEffectWnd::PlaceTiles() {
    const EffectPattern &pattern = Pattern();
    const auto has = [&pattern](int parameters) { return (pattern.parameters & parameters) != 0; };
    // The order here is the order of placing, and unused tiles leave no gap. For a pattern with
    // just a size and an option, number, size, speed and intensity fill the lower row, and option
    // and time fading begin the upper one.
    const std::pair<QWidget *, bool> tiles[] = {{number, pattern.colors == 0},
                                                {sizeTile, has(EffectPattern::Size)},
                                                {space, has(EffectPattern::Space)},
                                                {fadeWidth, has(EffectPattern::FadeWidth | EffectPattern::FadeSteps)},
                                                {fadeSwitch, has(EffectPattern::FadeSwitch)},
                                                {step, has(EffectPattern::Step)},
                                                {speed, true},
                                                {intensity, true},
                                                {loop, has(EffectPattern::Loop)},
                                                {option, pattern.option != nullptr},
                                                {timeFade, true},
                                                {direction, has(EffectPattern::TwoWays | EffectPattern::FourWays)}};
    // The editor keeps its width from pattern to pattern.
    const int mostInRow = IsNarrow() ? kTilesInNarrowRow : kMostTilesInRow;
    tileGrid->parentWidget()->setMinimumWidth(mostInRow * (kTileWidth + tileGrid->horizontalSpacing()));
    int placed = 0;
    for (const auto &[tile, isUsed] : tiles) {
        if (!tile) {
            continue;
        }
        // Unused tiles are taken out as well, so that they hold no cell.
        tileGrid->removeWidget(tile);
        if (isUsed) {
            const QPoint place =
                IsNarrow() ? QPoint(placed % kTilesInNarrowRow, placed / kTilesInNarrowRow) : PlaceInTwoRows(placed);
            tileGrid->addWidget(tile, place.y(), place.x());
            ++placed;
        }
        tile->setVisible(isUsed);
    }
}

// --- The user's changes

void CPatternEffectWnd::PatternChosen(const EffectPattern &) {}

// Pattern() means the former pattern until the index is stored, and the new one after that. With 7
// colours chosen, a pattern of 2 sets the number to 2 and keeps 7 in `wished`; a later pattern
// without a number of its own brings the 7 back.
void CPatternEffectWnd::ChoosePattern(int index) {
    // A pattern with a number of its own is perhaps only looked at.
    if (Pattern().colors == 0) {
        fields.wished = fields.number;
    }
    fields.pattern = index;
    if (Pattern().colors > 0 || fields.wished > 0) {
        fields.number = Pattern().colors > 0 ? Pattern().colors : fields.wished;
        colors->SetNbColors(fields.number);
    }
    PatternChosen(Pattern());
    Cursor()->Reset();
    ShowValues();
    PlaceTiles();
    Changed(true);
}

void CPatternEffectWnd::SetSize(int cells) {
    fields.size = cells;
    if (Pattern().parameters & EffectPattern::FadeWidth) {
        fields.fadeSize = std::max(cells / 2, 1);
        // The range comes first, so that the new value lies within it: from size 4 to 10 it grows
        // from 0 to 2 to 0 to 5 before 5 is set.
        fadeWidth->SetRange(0, fields.fadeSize);
        fadeWidth->SetValue(fields.fadeSize, false);
    }
    Changed();
}

void CPatternEffectWnd::SetDirection(int way) {
    // One flag serves both axes: Left and Up are reversed, Right and Down are not. ShowValues
    // reads it back the same way.
    fields.reverse = way == CEffectDirection::Left || way == CEffectDirection::Up;
    // A pattern with two ways may lend `vertical` to its own switch, so the direction must not
    // overwrite it there.
    if (Pattern().parameters & EffectPattern::FourWays) {
        *setup.vertical = way == CEffectDirection::Up || way == CEffectDirection::Down;
    }
    Changed();
}
