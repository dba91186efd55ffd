#pragma once

#include <QBoxLayout>
#include <functional>

#include "common/widgets/form.h"
#include "grelmo/widgets/skin_pictures.h"

class CEffect;
class CIconButton;
class CMatrixCheckBox;
class CVSliderCtrl;
class QAbstractButton;
class QAction;
class QLabel;
class QLineEdit;
class QScrollArea;
class QTabWidget;
class QToolBar;

/// What the editors of scenes and effects are put together from. Controls follow the language by themselves, and get
/// their parent from the layout that they are put into.
namespace Editor {

constexpr int kGap = 20;
constexpr QMargins kAllAround(kGap, kGap, kGap, kGap);
/// For what stands above the button bar, which brings its own margins.
constexpr QMargins kAboveButtons(kGap, kGap, kGap, 0);

/// A widget, a layout or free room, with its share of the room that is left over.
struct Item {
    constexpr Item() = default;
    Item(QWidget *widget, int stretch = 0, Qt::Alignment alignment = {})
        : widget(widget), stretch(stretch), alignment(alignment) {}
    Item(QLayout *layout, int stretch = 0) : layout(layout), stretch(stretch) {}

    QWidget *widget = nullptr;
    QLayout *layout = nullptr;
    int stretch = 1;
    Qt::Alignment alignment;
};
constexpr Item kStretch;

QBoxLayout *Row(std::initializer_list<Item> items, int spacing = kGap, const QMargins &margins = {});
QBoxLayout *Column(std::initializer_list<Item> items, int spacing = kGap, const QMargins &margins = {});
/// The content is as wide as the area, and scrolls up and down.
QScrollArea *Scrolled(QWidget *content);
void FillBackground(QWidget &widget, const QColor &color);

struct Range {
    int minimum, maximum;
};
CVSliderCtrl *Slider(const Form::CCaption &caption, SkinPicture icon, Range range, int value,
                     const std::function<void(int value)> &moved);
/// Without a signal.
void ShowValue(CVSliderCtrl &slider, Range range, int value);

CIconButton *Button(SkinPicture icon, const Form::CCaption &tip, const std::function<void()> &pressed);
void OnPress(QAbstractButton &button, const Form::CCaption &tip, const std::function<void()> &pressed);
/// Brings the keyboard onto the screen, to replace the field's text.
CIconButton *KeyboardButton(QLineEdit &field, bool large);
/// Switches the effect between time and beats.
CMatrixCheckBox *BeatBox(CEffect &effect);

void AddTab(QTabWidget &tabs, QWidget *page, const Form::CCaption &title);

QToolBar *ToolBar();
QAction *AddAction(QToolBar &bar, SkinPicture icon, const Form::CCaption &text, const std::function<void()> &run);
/// Fills the rest of the bar. A long text doesn't widen the window.
QLabel *AddLabel(QToolBar &bar);

}  // namespace Editor
