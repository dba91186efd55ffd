/*
 * Draws the front of an interface and lets its key colours be edited. The base class holds the
 * page, the drop target and the lookup of scenes, while this class says where the keys are and how
 * they look. Painting either shows one scene name below each key or, with showsLists, a line for
 * each area. The strip of modes is a child widget that follows the session, and a change of its
 * width sends the panel back to its first page.
 */
#include "grelmo/windows/standalone/panels/olsa_device_ctrl.h"

#include <QMouseEvent>

#include "common/devices/standalone/sa_codec.h"
#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/scenes/sa_modes.h"
#include "grelmo/windows/standalone/mapper_sa_host.h"
#include "grelmo/windows/standalone/panels/sa_color_dlg.h"

namespace {

constexpr QPoint kFirstKey(57, 235), kSignInKey(17, 17);
constexpr int kKeyPitch = 62, kNameHeight = 18;
constexpr int kModesTop = 50, kModeSize = 60, kModeGap = 8;
constexpr QSize kListHead(16, 13);

/// These two are only there to be recognised.
constexpr std::pair<QPoint, Icon16> kOtherKeys[] = {{{65, 140}, Icon16::Gear}, {{130, 165}, Icon16::Check}};

// Gives the strip of modes its round look; size and gap of the slots go to the base class, which
// asks for one slot at a time.
class CSaModesWnd : public CSaModes {
public:
    CSaModesWnd(SaHost &host, QWidget *parent) : CSaModes(host, kModeSize, kModeGap, parent) {}

private:
    void PaintSlot(QPainter &painter, int slot, const QRect &place, const QPixmap &picture,
                   bool isMarked) const override {
        // Margins are taken from each side, so a slot of 60 pixels has a disc of 52 and a picture
        // of 28. The number is drawn last to stay readable above both.
        constexpr int kRimWidth = 3, kDiscMargin = 4, kPictureMargin = 16;
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.setPen(QPen(CSkinManager::Color(SkinColor::FieldOutline), kRimWidth));
        painter.setBrush(CSkinManager::Color(isMarked ? SkinColor::Dragged : SkinColor::Hover));
        painter.drawEllipse(place - (QMargins() + kDiscMargin));
        painter.drawPixmap(place - (QMargins() + kPictureMargin), picture);
        painter.setPen(Qt::white);
        painter.setFont(QFont(font().family(), 10, QFont::Bold));
        painter.drawText(place, Qt::AlignRight | Qt::AlignBottom, QString::number(slot + 1));
    }
};

}  // namespace

OLSADeviceCtrl::OLSADeviceCtrl(CSaSession &edited) : CSaKeyPanel(edited), modes(new CSaModesWnd(edited.host, this)) {
    setFixedSize(kPanelSize);
    offersLists = true;
    pager = {QRect(260, 160, 75, 45), {420, 165}, {485, 140}};
    // The offered modes depend on the interfaces, so they are worked out again whenever the
    // session reports a change.
    session.Follow(this, [this] { ShowModes(); });
}

// The number of buttons decides, but the controller with the colour wheel is ruled out by itself.
// With no device this panel is the one to show, which is why null is tested before the type is
// read.
bool OLSADeviceCtrl::IsPanelOf(const DeviceRef &device) {
    return !device || (SaButtonCount(device->typeCode) == kPages * kButtonsOfPage && !IsOmbra(device));
}

void OLSADeviceCtrl::ShowModes() {
    // Has to be read before SetOffered, which may change the width. The comparison at the end then
    // tells whether the page is kept or goes back to 0.
    const int widthBefore = modes->width();
    const DeviceRef &device = session.devices.Current();
    modes->SetOffered(session.devices.HasAreasMode(device), session.devices.Has(&CDeviceRecord::hasAreas));
    // Centred anew each time, as the strip may have become wider or narrower.
    modes->move((width() - modes->width()) / 2, kModesTop);
    page = modes->width() == widthBefore ? page : 0;
}

// The keys stand in one row: position 3 has its left edge at 57 + 3 * 62 = 243.
QRect OLSADeviceCtrl::Place(int position) const {
    return {kFirstKey + QPoint(position * kKeyPitch, 0), kKeySize};
}

void OLSADeviceCtrl::mousePressEvent(QMouseEvent *event) {
    // Any mouse button but the right one edits the colour. The right one, and presses beside the
    // keys, go on to the base class.
    if (const int button = ButtonAt(event->pos()); button >= 0 && event->button() != Qt::RightButton) {
        // The button number counts through all pages, while the colour is asked for by the
        // position on a page: with eight keys, button 19 is position 3.
        EditColor(button % kButtonsOfPage);
    } else {
        CSaKeyPanel::mousePressEvent(event);
    }
}

void OLSADeviceCtrl::EditColor(int position) {
    CSaColorDlg dialog(ButtonColor(position), this);
    // The colour is only set when the dialog was accepted.
    if (SaForm::Run(dialog)) {
        SetButtonColor(position, dialog.Color());
    }
}

// Painting

void OLSADeviceCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.drawPixmap(0, 0, CSkinManager::Picture(CommonPicture::KeyPanel));
    PaintPager(painter);
    for (const auto &[corner, sign] : kOtherKeys) {
        painter.drawPixmap(corner, CSkinManager::Picture(DeviceKey::RoundGrey));
        painter.drawPixmap(corner + kSignInKey, CSkinManager::Picture(sign));
    }
    for (int position = 0; position < kButtonsOfPage; ++position) {
        showsLists ? PaintList(painter, position) : PaintButton(painter, position);
    }
}

// The colour shows through a ring of the key.
void OLSADeviceCtrl::PaintButton(QPainter &painter, int position) const {
    // The disc of colour is drawn before the key, so that the key covers its middle.
    const QRect key = Place(position);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(DisplayColor(ButtonColor(position), true));
    painter.drawEllipse(key - (QMargins() + 2));
    PaintKey(painter, position, KeyFor(position, DeviceKey::RoundBlue));
    // A name gets 2 * 62 - 4 = 120 pixels, centred on its key. Odd positions sit 14 pixels lower,
    // so names in the same row are 124 pixels apart and can't overlap.
    if (const SaEntry *scene = SceneOn(NumberOf(position))) {
        // In two staggered rows, as a name is wider than its key.
        const QRect below(key.center().x() - kKeyPitch + 2, key.bottom() + 1 + position % 2 * (kNameHeight - 4),
                          2 * kKeyPitch - 4, kNameHeight);
        PaintName(painter, Qt::white, below, Qt::AlignCenter, scene->name);
    }
}

// Draws one line for each area under the position, with the area's number in a small box and the
// scene behind it. All boxes of a drop target light up, as the target is a button and not an area.
void OLSADeviceCtrl::PaintList(QPainter &painter, int position) const {
    const int button = NumberOf(position);
    for (int area = 0; area < kSaAreas; ++area) {
        const QRect head(Place(position).topLeft() + QPoint(0, area * kListHead.height()), kListHead);
        DrawBox(painter, head, button == dropTarget ? CSkinManager::Color(SkinColor::Dragged) : QBrush(),
                CSkinManager::Color(SkinColor::Hover));
        UseFont(painter, Qt::white, 7);
        painter.drawText(head, Qt::AlignCenter, QStringLiteral("Z%1").arg(area + 1));
        if (const SaEntry *scene = session.scenes.OnButton(area, button)) {
            // The name gets 62 - 16 - 3 = 43 pixels, which ends it just before the box of the next
            // position.
            const QRect rest(head.right() + 3, head.top(), kKeyPitch - head.width() - 3, head.height());
            PaintName(painter, Qt::white, rest, Qt::AlignVCenter, scene->name);
        }
    }
}
