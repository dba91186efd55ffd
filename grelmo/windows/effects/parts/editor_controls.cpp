/*
 * Builds and wires the small pieces that an editor window is composed of: nested box layouts,
 * captioned sliders, buttons, tabs and tool bars. Captions arrive as functions and are handed to
 * Form::Follow together with the control that they belong to, so text is set by a callback and not
 * at creation. Controls get their starting value before their signal is connected, so that
 * building a window doesn't report a change. Callbacks that take a reference rely on the caller to
 * keep its target alive.
 */
#include "grelmo/windows/effects/parts/editor_controls.h"

#include <QAction>
#include <QLabel>
#include <QLineEdit>
#include <QScrollArea>
#include <QTabWidget>
#include <QToolBar>

#include "common/widgets/bars/tool_button_style.h"
#include "grelmo/effects/effect.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"

namespace Editor {

namespace {

constexpr QSize kToolIconSize(32, 32);

QBoxLayout *Box(QBoxLayout::Direction direction, std::initializer_list<Item> items, int spacing,
                const QMargins &margins) {
    auto *box = new QBoxLayout(direction);
    box->setContentsMargins(margins);
    box->setSpacing(spacing);
    for (const Item &item : items) {
        if (item.widget) {
            box->addWidget(item.widget, item.stretch, item.alignment);
        } else if (item.layout) {
            box->addLayout(item.layout, item.stretch);
        } else {
            // An item with neither pointer, such as kStretch, becomes free room.
            box->addStretch();
        }
    }
    return box;
}

}  // namespace

QBoxLayout *Row(std::initializer_list<Item> items, int spacing, const QMargins &margins) {
    return Box(QBoxLayout::LeftToRight, items, spacing, margins);
}

QBoxLayout *Column(std::initializer_list<Item> items, int spacing, const QMargins &margins) {
    return Box(QBoxLayout::TopToBottom, items, spacing, margins);
}

QScrollArea *Scrolled(QWidget *content) {
    auto *area = new QScrollArea;
    // Without this the content would keep its own width, and with the horizontal bar off its right
    // part could be out of reach.
    area->setWidgetResizable(true);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setWidget(content);
    return area;
}

void FillBackground(QWidget &widget, const QColor &color) {
    QPalette palette = widget.palette();
    palette.setColor(QPalette::Window, color);
    widget.setPalette(palette);
    // A plain child widget doesn't paint its palette's Window colour unless this is on.
    widget.setAutoFillBackground(true);
}

CVSliderCtrl *Slider(const Form::CCaption &caption, SkinPicture icon, Range range, int value,
                     const std::function<void(int)> &moved) {
    auto *slider = new CVSliderCtrl({}, icon);
    Form::Follow(slider, [slider, caption] { slider->SetText(caption()); });
    // Comes before the connection, so `moved` isn't called for the first value.
    ShowValue(*slider, range, value);
    QObject::connect(slider, &CVSliderCtrl::valueChanged, slider, moved);
    return slider;
}

void ShowValue(CVSliderCtrl &slider, Range range, int value) {
    // Editors call this while they refresh their controls. A signal from here would run the
    // handler and write the shown value back into the effect.
    const QSignalBlocker silent(slider);
    slider.SetRange(range.minimum, range.maximum);
    slider.SetValue(value, false);
    // The same value has another place in a new range.
    slider.Slider().SetValue(value, false);
}

CIconButton *Button(SkinPicture icon, const Form::CCaption &tip, const std::function<void()> &pressed) {
    auto *button = new CIconButton(icon);
    OnPress(*button, tip, pressed);
    return button;
}

void OnPress(QAbstractButton &button, const Form::CCaption &tip, const std::function<void()> &pressed) {
    Form::Follow(&button, [&button, tip] { button.setToolTip(tip()); });
    // Reacts when the button goes down, not when it is released.
    QObject::connect(&button, &QAbstractButton::pressed, &button, pressed);
}

CIconButton *KeyboardButton(QLineEdit &field, bool large) {
    auto *button = new CKeyBoardButton(large);
    // With everything selected, the first key typed replaces the old text. The field is the
    // context of the connection, which therefore ends with it.
    QObject::connect(button, &QPushButton::pressed, &field, [&field] {
        field.selectAll();
        field.setFocus();
    });
    return button;
}

CMatrixCheckBox *BeatBox(CEffect &effect) {
    auto *box = new CMatrixCheckBox(CSkinManager::Picture(Icon32::Beat), QStringLiteral("BPM"));
    box->SetChecked(effect.IsBeatDriven());
    // Writes straight into the effect, which must outlive the box.
    QObject::connect(box, &CMatrixCheckBox::checked, box,
                     [&effect](bool on) { effect.beatMode = on ? BeatMode::Beat : BeatMode::Time; });
    return box;
}

void AddTab(QTabWidget &tabs, QWidget *page, const Form::CCaption &title) {
    // The tab is added with an empty title while the lambda is being made, which then finds it by
    // its index. Inserting or removing a tab before it would send the title to the wrong one.
    Form::Follow(&tabs, [&tabs, index = tabs.addTab(page, {}), title] { tabs.setTabText(index, title()); });
}

QToolBar *ToolBar() {
    auto *bar = new QToolBar;
    bar->setIconSize(kToolIconSize);
    bar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    bar->setStyleSheet(QStringLiteral("QToolBar { background: transparent; border: none }"));
    UseToolButtonStyle(bar);
    return bar;
}

QAction *AddAction(QToolBar &bar, SkinPicture icon, const Form::CCaption &text, const std::function<void()> &run) {
    // The bar shows icons only, so the text set below appears as the tool tip, which Qt takes from
    // it.
    QAction *action = bar.addAction(CSkinManager::Picture(icon), {}, &bar, run);
    Form::Follow(action, [action, text] { action->setText(text()); });
    return action;
}

QLabel *AddLabel(QToolBar &bar) {
    auto *label = new QLabel(&bar);
    // Keeps a text that looks like markup from being interpreted.
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(Qt::AlignCenter);
    label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    label->setWordWrap(true);
    // An explicit minimum replaces the one that the label would ask for by its longest word.
    label->setMinimumWidth(1);
    label->setFixedHeight(kToolIconSize.height());  // left to itself, it keeps room for a much narrower label
    bar.addWidget(label);
    return label;
}

}  // namespace Editor
