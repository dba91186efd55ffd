/*
 * Paints the buttons of a stand-alone interface and handles the clicks on them. An interface with
 * more than ten buttons, or none chosen, gets pages with colours, modes and keys to turn them, and
 * others get a plain grid. ShowDevice makes that choice, and the places of cells, colours and keys
 * follow from it, for painting and clicks alike. Turning a page changes the page number at once,
 * and an animation then only moves the picture after it.
 */
#include "tarvik/windows/standalone/sa_buttons.h"

#include <QMouseEvent>

#include "common/devices/standalone/sa_codec.h"
#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_modes.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/sa_color_dlg.h"

namespace {

constexpr QSize kSize(680, 126);
constexpr int kPlainButtons = 10, kPlainColumns = 5;
constexpr int kPageTop = 60;
constexpr int kModeSize = 48;
constexpr QPoint kModesPlace(6, 6);
constexpr QRect kBack(401, 10, 40, 40), kDigit(446, 16, 40, 28), kForward(491, 10, 40, 40);
constexpr QSize kDigitPiece(80, 60), kButtonSize(40, 40), kColorSize(20, 20);
constexpr QPoint kButtonInPageCell(8, 5), kButtonInPlainCell(48, 5), kColorInCell(54, 15);
constexpr int kNameHeight = 22, kNameMargin = 4;
constexpr int kListPitch = 13, kListHeadWidth = 17;
constexpr int kSlideMs = 500;

QFont Arial(int size, QFont::Weight weight = QFont::Normal) {
    return {QStringLiteral("Arial"), size, weight};
}

QBrush Raised(const QRect &place, SkinColor bottom = SkinColor::ButtonBottom) {
    QLinearGradient gradient(place.topLeft(), place.bottomRight());
    gradient.setColorAt(0, CSkinManager::Color(SkinColor::ButtonTop));
    gradient.setColorAt(1, CSkinManager::Color(bottom));
    return gradient;
}

// Without an interface the buttons are shown. More than ten buttons are enough on their own, while
// a smaller number counts only if the model is not one of the two named here.
bool HasButtons(const DeviceRef &record) {
    return !record || (SaButtonCount(record->typeCode) > kPlainButtons) ||
           (SaButtonCount(record->typeCode) > 0 && record->modelName != QLatin1String("VNSA TRIG") &&
            record->modelName != QLatin1String("KELDA 1024"));
}

// Draws the modes as raised squares numbered from 1, where a marked one gets a flat colour instead
// of the gradient.
class CModeSquares : public CSaModes {
public:
    CModeSquares(SaHost &host, QWidget *parent) : CSaModes(host, kModeSize, 0, parent) {}

private:
    void PaintSlot(QPainter &painter, int slot, const QRect &place, const QPixmap &picture,
                   bool isMarked) const override {
        constexpr QPoint kPictureInSlot(8, 8);
        DrawBox(painter, place, isMarked ? CSkinManager::Color(SkinColor::DropTarget) : Raised(place),
                CSkinManager::Color(SkinColor::Frame));
        painter.drawPixmap(place.topLeft() + kPictureInSlot, picture);
        painter.setFont(Arial(8));
        painter.setPen(Theme().Color(Col::Text));
        painter.drawText(place.adjusted(0, 0, -3, 0), Qt::AlignRight | Qt::AlignBottom, QString::number(slot + 1));
    }
};

}  // namespace

CSaButtons::CSaButtons(CSaSession &shown) : CSaDeviceCtrl(shown), modes(new CModeSquares(shown.host, this)) {
    setFixedSize(kSize);
    modes->move(kModesPlace);
    // The value is the share of the width that the new page still has to travel, so it runs down
    // to 0.
    slide.setStartValue(1.0);
    slide.setEndValue(0.0);
    slide.setDuration(kSlideMs);
    // The value is not passed on: paintEvent reads it from the animation when the repaint comes.
    connect(&slide, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
    // A way of 0 means rest, where just one page is painted and no key is lit.
    connect(&slide, &QVariantAnimation::finished, this, [this] { slideWay = 0; });
    session.Follow(this, [this] { ShowDevice(); });
}

void CSaButtons::ShowDevice() {
    const DeviceRef &device = session.devices.Current();
    hasPages = !device || SaButtonCount(device->typeCode) > kPlainButtons;
    hasAreas = session.devices.HasAreasMode(device);
    // A plain grid has no pages, and a page left over from another interface would shift its
    // button numbers.
    page = hasPages ? page : 0;
    modes->SetOffered(hasAreas, false);
    modes->setVisible(hasPages);
    // Without a parent, making the widget visible would open it as a window of its own.
    if (parentWidget()) {
        setVisible(HasButtons(device));
    }
}

// Places

QRect CSaButtons::Cell(int position) const {
    if (hasPages) {
        const int cellWidth = width() / kButtonsOfPage;
        return {position * cellWidth, kPageTop, cellWidth, height() - kPageTop};
    }
    // A plain cell is 680 / 5 = 136 wide and 126 / 2 = 63 high, so position 7 lies in the third
    // column of the second row, at (272, 63).
    const QSize size(width() / kPlainColumns, height() / 2);
    return {{position % kPlainColumns * size.width(), position / kPlainColumns * size.height()}, size};
}

QRect CSaButtons::ColorSquare(int position) const {
    return {Cell(position).topLeft() + kColorInCell, kColorSize};
}

/// The keys for the pages make room for the sixth mode.
QRect CSaButtons::PagerRect(const QRect &plain) const {
    return plain.translated(hasAreas ? kModeSize / 2 : 0, 0);
}

int CSaButtons::ButtonAt(const QPoint &point) const {
    for (int position = 0; position < (hasPages ? kButtonsOfPage : kPlainButtons); ++position) {
        if (Cell(position).contains(point)) {
            // The number counts across all pages, so callers that need the place on the page must
            // take the remainder.
            return page * kButtonsOfPage + position;
        }
    }
    return -1;
}

// The mouse

void CSaButtons::mousePressEvent(QMouseEvent *event) {
    // A plain grid has neither keys nor colours, so a press has nothing to do there.
    if (event->button() != Qt::LeftButton || !hasPages) {
        return;
    }
    const int button = ButtonAt(event->pos());
    if (PagerRect(kForward).contains(event->pos())) {
        Slide(1);
    } else if (PagerRect(kBack).contains(event->pos())) {
        Slide(-1);
    } else if (button >= 0 && !showsLists && ColorSquare(button % kButtonsOfPage).contains(event->pos())) {
        EditColor(button % kButtonsOfPage);
    }
}

void CSaButtons::Slide(int way) {
    // From here on the page is the new one, and the slide only has to show it coming in.
    TurnPage(way);
    slide.stop();
    // Set after the stop, so that the end of a slide still running cannot reset the new way to 0.
    slideWay = way;
    slide.start();
}

void CSaButtons::EditColor(int position) {
    CSaColorDlg dialog(ButtonColor(position), this);
    if (SaForm::Run(dialog)) {
        SetButtonColor(position, dialog.Color());
    }
}

// Painting

void CSaButtons::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (hasPages) {
        // Going forward, the new page comes in from the right: at a value of 0.25 it stands at 170
        // of 680 pixels, and the old page at 170 - 680 = -510.
        const int offset = slideWay == 0 ? 0 : int(slideWay * slide.currentValue().toDouble() * width());
        PaintPage(painter, page, offset);
        if (slideWay != 0) {
            // The old page lies one step against the way. Adding kPages keeps the remainder from
            // going negative: at page 0 after a step forward, the old page is the last one.
            PaintPage(painter, (page - slideWay + kPages) % kPages, offset - slideWay * width());
        }
        PaintPager(painter);
    } else {
        for (int button = 0; button < kPlainButtons; ++button) {
            PaintButton(painter, button, Cell(button));
        }
    }
    // Drawn last, so that the cells do not cover the outer frame.
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame));
}

void CSaButtons::PaintCell(QPainter &painter, const QRect &cell, bool isMarked) const {
    DrawBox(painter, cell, Raised(cell, isMarked ? SkinColor::Selected : SkinColor::ButtonBottom),
            CSkinManager::Color(SkinColor::Frame));
}

void CSaButtons::PaintButton(QPainter &painter, int button, const QRect &cell) const {
    PaintCell(painter, cell, false);
    const SaEntry *scene = SceneOn(button);
    const QRect face(cell.topLeft() + (hasPages ? kButtonInPageCell : kButtonInPlainCell), kButtonSize);
    // The drop target comes before the scene, so a button lights up during a drag whether it is
    // taken or not.
    painter.drawPixmap(face.topLeft(), CSkinManager::Picture(button == dropTarget ? CommonPicture::DeviceButtonSelected
                                                             : scene              ? CommonPicture::DeviceButton
                                                                                  : CommonPicture::DeviceButtonEmpty));
    painter.setPen(button == dropTarget ? Qt::black : Qt::white);
    painter.setFont(Arial(12));
    painter.drawText(face, Qt::AlignCenter, QString::number(button + 1));
    if (scene) {
        const QRect strip = cell.adjusted(kNameMargin, cell.height() - kNameHeight, -kNameMargin, 0);
        painter.setPen(Theme().Color(Col::Text));
        painter.setFont(Arial(8, QFont::Bold));
        // A long name is cut with dots to stay within the strip at the foot of the cell.
        painter.drawText(strip, hasPages ? Qt::AlignVCenter : Qt::AlignCenter,
                         painter.fontMetrics().elidedText(scene->name, Qt::ElideRight, strip.width()));
    }
}

void CSaButtons::PaintLists(QPainter &painter, int button, const QRect &cell) const {
    PaintCell(painter, cell, button == dropTarget);
    painter.setFont(Arial(8));
    painter.setPen(Theme().Color(Col::Text));
    for (int area = 0; area < kSaAreas; ++area) {
        // Each row is one pixel higher than the pitch, so that neighbouring frames share a line.
        // Five rows take 5 * 13 + 1 = 66 pixels, just the height of a cell below kPageTop.
        const QRect row(cell.left(), cell.top() + area * kListPitch, cell.width(), kListPitch + 1);
        const QRect head(row.topLeft(), QSize(kListHeadWidth, row.height()));
        DrawFrame(painter, head, CSkinManager::Color(SkinColor::Frame));
        painter.drawText(head, Qt::AlignCenter, QStringLiteral("Z%1").arg(area + 1));
        // An area without a scene on this button keeps its heading and an empty row.
        if (const SaEntry *scene = session.scenes.OnButton(area, button)) {
            painter.drawText(row.adjusted(kListHeadWidth + 2, 0, -1, 0), Qt::AlignVCenter, scene->name);
        }
    }
}

void CSaButtons::PaintPage(QPainter &painter, int shownPage, int offset) const {
    for (int position = 0; position < kButtonsOfPage; ++position) {
        const int button = shownPage * kButtonsOfPage + position;
        const QRect cell = Cell(position).translated(offset, 0);
        if (showsLists) {
            PaintLists(painter, button, cell);
            // The lists fill the whole cell, so there is no colour square, and mousePressEvent
            // ignores its place too.
            continue;
        }
        PaintButton(painter, button, cell);
        DrawBox(painter, ColorSquare(position).translated(offset, 0), DisplayColor(ButtonColor(position), true),
                CSkinManager::Color(SkinColor::Frame));
    }
}

void CSaButtons::PaintPager(QPainter &painter) const {
    const QColor kDisplayGround(50, 50, 50);
    const QRect digit = PagerRect(kDigit);
    DrawBox(painter, digit, kDisplayGround, CSkinManager::Color(SkinColor::Frame));
    // The digit is scaled down from 80 x 60 to 38 x 26 pixels and would look ragged without
    // smoothing.
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // The picture holds the digits side by side, one for each page: page 2 is cut out from x =
    // 160.
    painter.drawPixmap(digit.adjusted(1, 1, -1, -1), QPixmap(QStringLiteral(":/Tarvik/Images/Common/Digits.png")),
                       QRect(QPoint(page * kDigitPiece.width(), 0), kDigitPiece));
    painter.setPen(Qt::white);
    painter.setFont(Arial(20, QFont::Bold));
    for (const int way : {-1, 1}) {
        const QRect key = PagerRect(way < 0 ? kBack : kForward);
        // The key of the current way stays lit until the slide ends.
        painter.drawPixmap(key.topLeft(), CSkinManager::Picture(way == slideWay ? CommonPicture::DeviceButton
                                                                                : CommonPicture::DeviceButtonEmpty));
        painter.drawText(key.translated(0, way < 0 ? -2 : 0), Qt::AlignCenter, way < 0 ? "-" : "+");
    }
}
