/*
 * Lets the user turn a picture into a shape mask. Load reads the file and clears the colour, a
 * click in the left view or a new tolerance changes the mask's arguments, and both ways end in
 * UpdatePreview, which masks the picture anew for the right view. The pane only emits ok or
 * cancel; its owner then reads path, colour and tolerance.
 */
#include "grelmo/windows/selections/picture_color_wnd.h"

#include <QComboBox>
#include <QLabel>

#include "common/media/read_picture.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "grelmo/project/layout/shapes.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/pictures/picture_wnd.h"
#include "grelmo/windows/effects/media/media_files.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kToleranceStep = 5, kHighestTolerance = 50;  // percent
constexpr int kRowHeight = 48, kSpacing = 10;
constexpr int kLowestPicture = 120;  // or nobody could pick a colour in a low dock
/// Of the copy that is shown and masked at each pick.
constexpr QSize kLargestShown(800, 800);

}  // namespace

CPictureColorWnd::CPictureColorWnd(const QString &path, QWidget *parent)
    : QWidget(parent),
      swatch(new CColorViewer(this)),
      tolerances(new QComboBox(this)),
      pictureView(new CPictureWnd(true, this)),
      preview(new CPictureWnd(false, this)) {
    using namespace Editor;
    CIconButton *open = Button(Icon32::Open, Text::Open, [this] { Open(); });
    open->setFixedSize(kRowHeight, kRowHeight);
    auto *prompt = new QLabel(Translate(Text::PickTransparentColor) + QStringLiteral(" :"), this);
    prompt->setWordWrap(true);
    // The position in the list stands for the value: GetTolerance turns index 3 into 3 * 5 = 15
    // percent. The entries therefore have to start at 0 and keep even steps.
    for (int percent = 0; percent <= kHighestTolerance; percent += kToleranceStep) {
        tolerances->addItem(QStringLiteral("%1 %").arg(percent));
    }
    tolerances->setFixedHeight(kRowHeight);
    for (CPictureWnd *view : {pictureView, preview}) {
        view->setMinimumHeight(kLowestPicture);
    }
    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {}, this);
    setLayout(Column({Row({open, {prompt, 1}, swatch, tolerances}, kSpacing),
                      {Row({{pictureView, 1}, {preview, 1}}, kSpacing), 1},
                      Row({buttons, kStretch})},
                     kSpacing, QMargins() + kSpacing));
    buttons->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);

    // Connected after the list is filled, because the first added item becomes current and would
    // call UpdatePreview before there is a picture.
    connect(tolerances, qOverload<int>(&QComboBox::currentIndexChanged), this, &CPictureColorWnd::UpdatePreview);
    connect(pictureView, &CPictureWnd::colorPicked, this, &CPictureColorWnd::SetColor);
    connect(buttons->okButton, &QPushButton::pressed, this, &CPictureColorWnd::ok);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &CPictureColorWnd::cancel);
    Load(path);
}

QColor CPictureColorWnd::Color() const {
    // Load sets a colour with alpha 0 to say that nothing was picked yet, and this turns it into
    // an invalid one.
    return swatch->Color().alpha() > 0 ? swatch->Color() : QColor();
}

int CPictureColorWnd::GetTolerance() const {
    return tolerances->currentIndex() * kToleranceStep;
}

void CPictureColorWnd::Open() {
    static QString folder;
    if (const QString file = AskPictureFile(this, folder); !file.isEmpty()) {
        Load(file);
    }
}

void CPictureColorWnd::Load(const QString &file) {
    // The path goes on naming the full file while the picture may be a smaller copy: 1600 x 1000
    // becomes 800 x 500.
    path = file;
    picture = ReadPicture(file);
    if (picture.width() > kLargestShown.width() || picture.height() > kLargestShown.height()) {
        // Without smoothing, so that only the picture's own colours can be picked.
        picture = picture.scaled(kLargestShown, Qt::KeepAspectRatio);
    }
    pictureView->SetImage(picture);
    SetColor(qRgba(0, 0, 0, 0));
}

void CPictureColorWnd::SetColor(QRgb color) {
    swatch->SetColor(QColor::fromRgba(color));
    UpdatePreview();
}

void CPictureColorWnd::UpdatePreview() {
    preview->SetImage(MakeShapeMask(picture, Color(), GetTolerance()));
}
