#pragma once

#include <QRect>
#include <vector>

#include "tarvik/model/forward.h"

struct ButtonLook;
class CTriggerSet;

/// A button on a page of the desk. It names its object by the place in the show's lists, so it never dangles: what is
/// gone gives null until the buttons are laid out again.
struct PageButton {
    enum Kind { Scene, Effect, Command };

    Kind kind = Scene;
    int page = 0;  // whose scene or trigger button it is
    int index = -1;
    QRect rect;
    // As it was painted last.
    bool active = false;  // plays or is on
    bool paused = false, dark = false;

    bool Is(const PageButton &other) const { return kind == other.kind && page == other.page && index == other.index; }
    CPage *GetPage() const;
    CScene *GetScene() const;         // also an effect scene; null for a trigger button
    CEffectScene *GetEffect() const;  // null unless it is an effect scene
    CTriggerButtonData *GetCommand() const;
    CTriggerSet *Triggers() const;
    ButtonLook *Look() const;
    QString Name() const;
    /// What an effect's slider moves; null when it has none.
    CPresetEffect *SliderEffect() const;

    /// Its corner opens the live options of its scene.
    bool HasOptions() const;

    /// Plays or waits for the next beat, or for an effect: plays on the selected fixtures. A trigger button: is on.
    bool IsRunning() const;

    // Parts of the button.
    QRect TitleRect() const { return {rect.left() + 6, rect.top() + 6, rect.width() - 12, 16}; }
    QRect BottomRect() const { return {rect.left() + 7, rect.bottom() - 21, rect.width() - 12, 16}; }
    QRect CornerRect() const { return {rect.right() - 31, rect.bottom() - 31, 26, 26}; }  // opens the scene's options
    QRect TimeRect() const { return {rect.right() - 64, rect.top() + 6, 56, 16}; }
    QRect StopRect() const { return {rect.right() - 31, rect.top(), 32, 32}; }  // a start/stop button stops there
    QRect SliderRect() const { return BottomRect().adjusted(0, -9, -1, 14); }
    QRect SliderRange() const;  // where the slider's value is measured
};

/// A size that the user can choose for a button.
struct ButtonSize {
    QString name;  // "2x1"
    int size;      // as files store it
};
/// In the order in which they are offered.
std::vector<ButtonSize> ButtonSizes();

/// The buttons of the shown page, or those of all effect scenes, on a grid of cells.
class CPageButtons {
public:
    static constexpr int kCellWidth = 140, kCellHeight = 60;

    /// Gives a place to buttons without one. Returns that one if it is alone: somebody has just added it.
    const PageButton *Layout(bool effects, int columns);
    void Clear() { all.clear(); }

    std::vector<PageButton> &All() { return all; }
    const std::vector<PageButton> &All() const { return all; }
    const PageButton *At(const QPoint &point) const;  // null beside all buttons
    QSize Size() const;

    /// The button got another size: moves on those that it covers now. Needs a new layout then.
    void MakeRoom(const PageButton &changed, int columns);

    /// Puts the button where `target` begins. It changes places with one of exactly that rectangle. False when it would
    /// cover others.
    bool Move(const PageButton &button, const QRect &target);
    bool CanMove(const PageButton &button, const QRect &target) const;

    /// The edge of another button of this size, where the button can be inserted. Null beside all such edges.
    QRect EdgeAt(const PageButton &button, const QPoint &point) const;
    /// Those of its size between its old and its new place move on by one, so it needs no free cell. A scene gets its
    /// place in the page's list too: before the next one behind the edge, or else after the last one. The buttons need
    /// a new layout then.
    void Insert(const PageButton &button, const QRect &edge);

private:
    const PageButton *FindOverlap(const PageButton &button, const QRect &target) const;

    std::vector<PageButton> all;
};
