/*
 * Shows one matrix, or the whole layout, in a window of its own whose settings live in the options
 * store. Switch, Maximize and StepAside note place and state, then call ApplyParams, which ends in
 * ShowInPlace, where flags, limits and geometry are set. When screens come or go, FollowScreens
 * moves a filling window to its screen or lets it stand in elsewhere. paintEvent takes the newest
 * picture and notes its size, and the next Refresh fits a fixed window to it.
 */
#include "grelmo/windows/output/video_output.h"

#include <QGuiApplication>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>

#include "common/base/texts.h"
#include "common/media/picture_place.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr QSize kFirstSize(400, 300);
constexpr QSize kLargestCanvas(8192, 8192);

/// The matrices lie on it as they do in the view, one pixel for each cell.
QImage ComposeMatrices(const CProject &project) {
    const CMatrixLayout &layout = project.Layout();
    const MatrixImages &images = project.frames.Output();
    const QPointF origin = layout.Origin();
    std::vector<QPoint> places;
    QSize size(0, 0);
    for (const auto &matrix : layout.matrices) {
        // Offsets become cells counted from the layout's origin, and y is turned round because
        // image rows run downwards. A matrix of 16 x 8 cells at column 20, row 4 makes the canvas
        // at least 36 x 12.
        places.emplace_back(layout.cells.Columns(matrix->viewOffsetX - origin.x()),
                            layout.cells.Rows(-matrix->viewOffsetY - origin.y()));
        size = size.expandedTo(matrix->Size() + QSize(places.back().x(), places.back().y()));
    }
    // At least one pixel, as an empty layout would give a null image, on which nothing can be
    // painted.
    QImage canvas(size.boundedTo(kLargestCanvas).expandedTo({1, 1}), QImage::Format_RGB32);
    canvas.fill(Qt::black);
    QPainter painter(&canvas);
    for (size_t i = 0; i < std::min(places.size(), images.size()); ++i) {
        painter.drawImage(places[i], images[i]);
    }
    return canvas;
}

}  // namespace

CVideoOutput::CVideoOutput(int number) : number(number), showsAll(!GetProject()->Layout().matrices.IsValid(number)) {}

QString CVideoOutput::Title(int number) {
    return GetProject()->Layout().matrices.IsValid(number)
               ? Translate(Text::Output) + QStringLiteral(" #%1").arg(number + 1)
               : Translate(Text::DisplayAll);
}

VideoOutputParams &CVideoOutput::Params() const {
    return showsAll ? GetOptions()->WholeOutput(number) : GetOptions()->VideoOutput(number);
}

QImage CVideoOutput::Picture() const {
    const MatrixImages &images = GetProject()->frames.Output();
    return showsAll || size_t(number) >= images.size() ? ComposeMatrices(*GetProject()) : images[size_t(number)];
}

void CVideoOutput::ShowOutput() {
    // Ctrl held while opening drops the stored place and modes, a way back from a window that
    // cannot be reached.
    if (QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier)) {
        Params() = {};
    }
    setWindowTitle(Title(number));
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_QuitOnClose, false);
    if (const CWindowPlaces *places = CWindowPlaces::Shared()) {
        connect(places, &CWindowPlaces::changed, this, &CVideoOutput::FollowScreens);
    }
    ApplyParams();
}

void CVideoOutput::ApplyParams() {
    const VideoOutputParams &params = Params();
    if (params.rect.isValid()) {
        CWindowPlaces::Keep(*this, {params.rect.topLeft(), FramedSize()},
                            params.maximized ? Qt::WindowFullScreen : Qt::WindowNoState);
    }
    ShowInPlace();
}

QSize CVideoOutput::FramedSize() const {
    // DVI follows the picture, one pixel for each cell; otherwise the stored size counts, or 400 x
    // 300 before there is one.
    return Params().dvi ? Picture().size() : Params().rect.isValid() ? Params().rect.size() : kFirstSize;
}

void CVideoOutput::ShowInPlace() {
    const VideoOutputParams params = Params();
    const bool hasScreen = CWindowPlaces::ScreenOf(*this);
    // Without its screen the window is shown unfilled, while maximized stays set for when the
    // screen returns.
    const bool fills = params.maximized && hasScreen;
    const Qt::WindowFlags frame =
        params.dvi || fills ? Qt::FramelessWindowHint : Qt::WindowTitleHint | Qt::WindowCloseButtonHint;
    setWindowState(Qt::WindowNoState);
    // A window that stands in for a missing screen does not stay on top: maximized is true and
    // fills false. Qt::Widget is zero and adds nothing.
    const Qt::WindowFlags flags =
        Qt::Window | Qt::CustomizeWindowHint | frame |
        (params.stayOnTop && !isAside && fills == params.maximized ? Qt::WindowStaysOnTopHint : Qt::Widget);
    if (flags != windowFlags()) {
        // Used again with another frame, the system's window would report the screen's corner as its place.
        hide();
        destroy();
    }
    setWindowFlags(flags);
    setCursor(params.dvi ? Qt::BlankCursor : Qt::ArrowCursor);
    const QSize size = FramedSize();
    const bool isFixed = params.dvi && !fills;
    pictureSize = size;
    // Equal limits are also the mark by which Refresh knows a fixed window.
    setMinimumSize(isFixed ? size : QSize(0, 0));
    setMaximumSize(isFixed ? size : QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX));
    // In the screen's corner it would lie on the menus, and on top.
    const QPoint centred = screen()->availableGeometry().center() - QRect({}, size).center();
    setGeometry({params.rect.isValid() && hasScreen ? params.rect.topLeft() : centred, size});
    if (fills) {
        showMaximized();
    } else {
        showNormal();
    }
}

void CVideoOutput::FollowScreens() {
    const QScreen *const own = CWindowPlaces::ScreenOf(*this);
    // In its right place means filling its own screen, or not filling another one while its own is
    // missing.
    const bool isThere = own ? isMaximized() && own->geometry().contains(geometry().center()) : !isMaximized();
    if (QRect &place = Params().rect; own && Params().maximized && place.isValid()) {
        place.moveTopLeft(CWindowPlaces::OnScreen(*own, {place.topLeft(), FramedSize()}).topLeft());
    }
    if (Params().maximized && !isThere) {
        setAttribute(Qt::WA_ShowWithoutActivating);
        ShowInPlace();
    }
}

void CVideoOutput::StoreGeometry() {
    if (!Params().maximized && !isAside) {
        SetPlace(CWindowPlaces::PlaceOf(*this));
    }
}

void CVideoOutput::SetPlace(const QRect &place) {
    // In DVI mode the window's size is the picture's, so the first size is stored and used once
    // DVI is switched off.
    Params().rect = {place.topLeft(), Params().dvi ? kFirstSize : place.size()};
}

void CVideoOutput::Switch(bool VideoOutputParams::*flag) {
    // Before the flag turns, since SetPlace asks for dvi: on the way into DVI it keeps the
    // window's size, on the way out it stores 400 x 300.
    StoreGeometry();
    Params().*flag = !(Params().*flag);
    ApplyParams();
}

void CVideoOutput::Maximize() {
    // Goes by the window and not by the stored flag, so one that stands in for a missing screen
    // can be made to fill this one.
    Params().maximized = !isMaximized();
    if (Params().maximized) {
        SetPlace(geometry());  // also of one that stands in: he wants this screen
    }
    ApplyParams();
}

void CVideoOutput::StepAside(const QRect &area) {
    if (Params().stayOnTop && frameGeometry().contains(area.center())) {
        // Has to come before isAside is set, which keeps StoreGeometry from storing.
        StoreGeometry();
        isAside = true;
        ApplyParams();
    }
}

void CVideoOutput::StepBack() {
    // Cleared before ApplyParams, because ShowInPlace reads it to choose the flags.
    if (std::exchange(isAside, false)) {
        ApplyParams();
    }
}

void CVideoOutput::Refresh() {
    // Its frame fits a picture of one pixel for each cell.
    if (minimumSize() == maximumSize() && pictureSize != size()) {
        setFixedSize(pictureSize);
    }
    update();
}

void CVideoOutput::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.setOpacity(double(GetProject()->masterDimmer) / kFullIntensity);
    const QImage picture = Picture();
    pictureSize = picture.size();
    painter.drawImage(Params().dvi ? picture.rect() : PlacePicture(rect(), picture.size(), Params().displayMode),
                      picture);
}

void CVideoOutput::mousePressEvent(QMouseEvent *event) {
    // Distance from the window's corner to the pointer. Pressed at (130, 110) on a window at (100,
    // 100) it is (30, 10); dragged to (200, 150), the window moves to (170, 140).
    grip = event->globalPos() - pos();
    if (event->button() == Qt::RightButton) {
        ShowMenu(event->globalPos());
    }
}

void CVideoOutput::mouseMoveEvent(QMouseEvent *event) {
    if (!isMaximized() && !event->buttons().testFlag(Qt::RightButton)) {
        move(event->globalPos() - grip);
    }
}

void CVideoOutput::mouseDoubleClickEvent(QMouseEvent *) {
    Maximize();
}

void CVideoOutput::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Escape) {
        close();
    } else {
        event->ignore();
    }
}

void CVideoOutput::closeEvent(QCloseEvent *) {
    emit closed();
}

void CVideoOutput::ShowMenu(const QPoint &globalPos) {
    QMenu &menu = *NewPopupMenu(this);
    const auto add = [&](SkinPicture icon, const QString &text, bool on, const std::function<void()> &run) {
        QAction *entry = menu.addAction(CSkinManager::Picture(icon), text);
        entry->setCheckable(true);
        entry->setChecked(on);
        // New window flags take the menu's window with them.
        connect(entry, &QAction::triggered, this, run, Qt::QueuedConnection);
    };
    add({}, QStringLiteral("DVI"), Params().dvi, [this] { Switch(&VideoOutputParams::dvi); });
    add(Icon16::OnTop, Translate(Text::AlwaysOnTop), Params().stayOnTop,
        [this] { Switch(&VideoOutputParams::stayOnTop); });
    add(Icon16::Maximize, Translate(Text::Maximize), isMaximized(), [this] { Maximize(); });
    menu.addSeparator();
    constexpr Icon16 kIcons[] = {Icon16::Stretch, Icon16::Adjust, Icon16::Center};
    constexpr Text kTexts[] = {Text::Stretch, Text::Adjust, Text::Center};
    // The mode is the index of both arrays, so their order has to follow the enumeration. With DVI
    // the picture is not scaled, so the modes are left out.
    for (int mode = kStretch; mode <= kOwnSize && !Params().dvi; ++mode) {
        add(kIcons[mode], Translate(kTexts[mode]), Params().displayMode == mode,
            [this, mode] { Params().displayMode = mode; });
    }
    PopUpBeside(menu, globalPos);
}
