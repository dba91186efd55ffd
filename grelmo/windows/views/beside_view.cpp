/*
 * Places an editor's window next to the matrix view and tells the view what the window hides.
 * PlaceBesideView leaves a watch on the editor and computes a place; the watch reports the editor
 * that covers the largest area through SetCover. PartBeside finds the part still free, and
 * PlaceBeside uses it too, to judge a place before the window takes it.
 */
#include "grelmo/windows/views/beside_view.h"

#include <QEvent>
#include <QScreen>

#include "common/widgets/program/window_places.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/views/matrix_view.h"

namespace {

constexpr int kLeastShare = 3;  // of the view's shorter side, as a divisor
constexpr QMargins kFrame(2, 30, 2, 6);

int ShorterSide(const QRect &rect) {
    return std::min(rect.width(), rect.height());
}

/// Tells the view where the editor lies, for as long as it shows. Of several, the one that hides most of it counts.
class CCoverWatch : public QObject {
public:
    // A child of the editor, so Qt deletes it with the editor; the destructor then takes it off
    // the shared list.
    explicit CCoverWatch(QWidget *watched) : QObject(watched), editor(*watched) { editor.installEventFilter(this); }
    ~CCoverWatch() override { shown.removeAll(this); }

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        const QEvent::Type type = event->type();
        if (type == QEvent::Show || type == QEvent::Hide) {
            // Taken off before it is added, so a repeated Show leaves one entry. After Hide the
            // editor no longer counts below.
            shown.removeAll(this);
        }
        if (type == QEvent::Show) {
            shown += this;
        }
        CMatrixView *view = GetMainWnd().matrixView;
        if (view && (type == QEvent::Show || type == QEvent::Move || type == QEvent::Resize || type == QEvent::Hide)) {
            view->SetCover(LargestOn({view->mapToGlobal(QPoint()), view->size()}));
        }
        return false;
    }

private:
    static QRect LargestOn(const QRect &view) {
        const auto hidden = [&view](const QRect &place) {
            const QSize part = (view & place).size();
            return part.width() * part.height();
        };
        QRect largest;
        for (const CCoverWatch *one : qAsConst(shown)) {
            const QRect place = one->editor.frameGeometry();
            // An editor beside the view hides 0 pixels and does not beat the null rectangle, so
            // the cover is null when none overlaps.
            largest = hidden(place) > hidden(largest) ? place : largest;
        }
        return largest;
    }

    static inline QList<CCoverWatch *> shown;
    QWidget &editor;
};

// Starts at the lower left of the screen and moves to a side with room. On a 1920 x 1080 screen
// with an 800 x 600 view at (600, 100), a 500 x 400 editor needs 504 pixels. The left side has
// 600, so it goes to x = 600 - 2 - 500 = 98 and up to y = 100.
QRect PlaceBeside(const QRect &view, const QRect &screen, const QSize &size) {
    const QRect room = screen - kFrame;
    QRect place(room.topLeft(), size.boundedTo(room.size()));
    place.moveBottom(room.bottom());
    const int left = view.left() - screen.left(), right = screen.right() - view.right();
    const int width = place.width() + kFrame.left() + kFrame.right();
    if (width <= std::max(left, right)) {
        place.moveLeft(left >= width ? view.left() - kFrame.right() - place.width() : view.right() + 1 + kFrame.left());
        place.moveTop(std::min(place.top(), view.top()));
    } else if (ShorterSide(PartBeside(view, place + kFrame)) < ShorterSide(view) / 2) {
        // setTop keeps the bottom, so the editor gets shorter, and its frame starts no higher than
        // the view's middle.
        place.setTop(std::max(place.top(), view.center().y() + kFrame.top()));
    }
    return place;
}

}  // namespace

QRect PartBeside(const QRect &view, const QRect &cover) {
    if (!view.intersects(cover)) {
        return {};
    }
    QRect best;
    // Left, right, above, below; on a tie the earlier one stays. QRect edges are inclusive, hence
    // the 1. A side that the cover reaches past has no positive size and loses. If a 900 x 600
    // view is covered from x = 500 to its right edge, the left part is 500 wide, which passes the
    // limit of 600 / 3 = 200.
    for (const QRect &part : {QRect(view.topLeft(), QPoint(cover.left() - 1, view.bottom())),
                              QRect(QPoint(cover.right() + 1, view.top()), view.bottomRight()),
                              QRect(view.topLeft(), QPoint(view.right(), cover.top() - 1)),
                              QRect(QPoint(view.left(), cover.bottom() + 1), view.bottomRight())}) {
        best = ShorterSide(part) > ShorterSide(best) ? part : best;
    }
    return ShorterSide(best) >= ShorterSide(view) / kLeastShare ? best : QRect();
}

void PlaceBesideView(QWidget &editor, const QRect &lastPlace) {
    new CCoverWatch(&editor);
    if (const CMatrixView *view = GetMainWnd().matrixView; view && view->isVisible()) {
        // The size hint depends on the style, which a window not yet shown may still lack.
        editor.ensurePolished();
        editor.setGeometry(PlaceBeside(
            QRect(view->mapToGlobal(QPoint()), view->size()), view->screen()->availableGeometry(),
            editor.testAttribute(Qt::WA_Resized) ? editor.size() : editor.sizeHint().expandedTo(editor.minimumSize())));
    }
    // Last, so that the place where the user left the window wins over the computed one.
    CWindowPlaces::Restore(editor, lastPlace);
}
