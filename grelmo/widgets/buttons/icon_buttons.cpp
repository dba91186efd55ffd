/*
 * Holds the small buttons of the program's dialogs and panels. Icon buttons take size and tool tip
 * from their picture; some also keep a value, which a menu changes in place and the owner reads
 * once the menu call returns. The check box at the end is drawn by hand and reports only what the
 * user does, not what code sets.
 */
#include "grelmo/widgets/buttons/icon_buttons.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QMenu>
#include <QPainter>
#include <map>

#include "common/base/button_grid.h"
#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme_icon.h"

namespace {

constexpr int kFrame = 4;
constexpr int kButtonSizes = 25;
constexpr QRgb kCheckedColor = 0x2ECC71;

/// What all buttons with that picture do.
const std::pair<SkinPicture, Text> kTips[] = {
    {Icon32::ButtonSize, Text::Size},
    {Icon32::Picture, Text::Picture},
    {Icon32::ColorFrame, Text::Color},
    {Icon32::Keyboard, Text::EnterYourTextHere},
    {Icon48::Keyboard, Text::EnterYourTextHere},
    {Icon32::Palette, Text::Colors},
    {Icon24::Up, Text::Up},
    {Icon24::Down, Text::Down},
    {Icon48::Open, Text::Open},
    {Icon48::Edit, Text::Edit},
    {Icon32::Ok, Text::Apply},
};

}  // namespace

CIconButton::CIconButton(SkinPicture picture, QWidget *parent) : QPushButton(parent) {
    SetSkinPixmap(picture);
    setIconSize(DrawnSize(CSkinManager::Picture(picture)));
    setFixedSize(iconSize());
    setFlat(true);
    // Otherwise Enter in a dialog could press this button.
    setAutoDefault(false);
    // A click leaves the focus in the text field, which the screen keyboard needs in order to type
    // there.
    setFocusPolicy(Qt::NoFocus);
    for (const auto &[icon, tip] : kTips) {
        // Both parts must match, as an index means something only within its set.
        if (icon.set == picture.set && icon.index == picture.index) {
            OfferTip(this, tip);
        }
    }
}

void CIconButton::MakeChoice() {
    setCheckable(true);
    setStyleSheet(QStringLiteral(":checked { background: %1; border: none; }")
                      .arg(CSkinManager::Color(SkinColor::Selected).name()));
}

CPushButton::CPushButton(SkinPicture picture, QWidget *parent) : CIconButton(picture, parent) {
    // Replaces the size that the base class took from the picture; the icon itself keeps its own.
    setFixedSize(60, 60);
}

void CPushButton::paintEvent(QPaintEvent *event) {
    CIconButton::paintEvent(event);
    QPainter painter(this);
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame), kFrame);
}

void FillSizeMenu(QMenu &menu, int current, const std::function<void(int)> &choose) {
    // The map sorts the sizes by rows, then columns, whatever the order of their codes. A button 2
    // wide and 1 high has the key {1, 2}, so it follows "1x1" and is shown as "2x1".
    std::map<std::pair<int, int>, int> byRowsAndColumns;
    for (int size = 0; size < kButtonSizes; ++size) {
        byRowsAndColumns[{ButtonCells(size).height(), ButtonCells(size).width()}] = size;
    }
    for (const auto &[cells, size] : byRowsAndColumns) {
        // The code gets a new name in the capture because a structured binding can't be captured
        // as it is before C++20.
        QAction *entry = menu.addAction(QStringLiteral("%1x%2").arg(cells.second).arg(cells.first),
                                        [choose, chosen = size] { choose(chosen); });
        entry->setCheckable(true);
        entry->setChecked(size == current);
    }
}

void CSizeButton::ShowSizeMenu() {
    QMenu menu;
    FillSizeMenu(menu, sizeCode, [this](int size) { sizeCode = size; });
    // Runs until the menu closes. Closing it without a choice leaves sizeCode as it was.
    menu.exec(QCursor::pos());
}

void CPictureButton::ShowPictureMenu() {
    QMenu menu;
    // Only the flag flips; the file stays stored, so switching the default picture off brings it
    // back.
    QAction *entry = menu.addAction(Translate(Text::DefaultPicture), [this] { defaultPicture = !defaultPicture; });
    entry->setCheckable(true);
    entry->setChecked(defaultPicture);
    menu.addAction(Translate(Text::File), [this] { BrowseFile(); });
    menu.exec(QCursor::pos());
}

void CPictureButton::BrowseFile() {
    // Static, so all picture buttons share it while the program runs.
    static QString folder;
    const QString path = AskOpenFile(this, Translate(Text::OpenPicture), folder,
                                     Translate(Text::Pictures) + QStringLiteral(" (*.jpg *.bmp *.png)"));
    // An empty path means that no file was chosen, and then both values stay. A chosen file also
    // switches the default picture off, or it would have no effect.
    if (!path.isEmpty()) {
        file = path;
        defaultPicture = false;
    }
}

CKeyBoardButton::CKeyBoardButton(bool large, QWidget *parent)
    : CIconButton(large ? SkinPicture(Icon48::Keyboard) : SkinPicture(Icon32::Keyboard), parent) {
    // Reacts to the press, so the keyboard appears before the mouse button is released.
    connect(this, &QPushButton::pressed, QGuiApplication::inputMethod(), &QInputMethod::show);
}

CMatrixCheckBox::CMatrixCheckBox(const QPixmap &picture, const QString &text, QWidget *parent)
    : QAbstractButton(parent), picture(picture) {
    setFixedSize(48, 48);
    setCheckable(true);
    setFocusPolicy(Qt::NoFocus);
    SetToolTip(text);
}

void CMatrixCheckBox::SetPixmap(const QPixmap &newPicture) {
    picture = newPicture;
    update();
}

void CMatrixCheckBox::SetToolTip(const QString &text) {
    // The text is also what paintEvent draws when there is no picture.
    setText(text);
    setToolTip(text);
}

// Toggles at the press and doesn't call the base class, which therefore ignores the release and
// can't toggle a second time. SetChecked doesn't come through here and so never emits checked.
void CMatrixCheckBox::mousePressEvent(QMouseEvent *) {
    toggle();
    emit checked(isChecked());
}

void CMatrixCheckBox::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (picture.isNull()) {
        painter.setFont(QFont(QStringLiteral("Arial"), 24));
        painter.setPen(CSkinManager::Color(SkinColor::Frame));
        painter.drawText(rect(), Qt::AlignCenter, text());
    } else {
        // Painting on this copy detaches it, so the stored picture keeps its colours for when the
        // switch is off.
        QPixmap shown = picture;
        if (isChecked()) {
            QPainter tint(&shown);
            // SourceIn keeps the picture's transparency and replaces its colour, so only the shape
            // turns green.
            tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
            tint.fillRect(shown.rect(), QColor(kCheckedColor));
        }
        // An offset of 8 on each side leaves 32 of the 48 pixels, so a 32x32 picture sits in the
        // middle.
        painter.drawPixmap(2 * kFrame, 2 * kFrame, shown);
    }
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame), kFrame);
}
