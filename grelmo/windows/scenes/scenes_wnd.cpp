/*
 * Shows the project's scenes as a grid of buttons and turns presses into playing, editing,
 * dragging or choosing. The list in the project is the only store: buttons are painted from it by
 * index, and the selected index leads to the current scene. Colour controls also get a child
 * widget, their face, which LaidOut creates and places. Faces are kept by the address of their
 * scene, so ForgetScene must run before a scene is destroyed.
 */
#include "grelmo/windows/scenes/scenes_wnd.h"

#include <QMenu>
#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/triggers/trigger_match.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/readable_color.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/custom_color_button.h"
#include "grelmo/windows/scenes/scene_menu.h"

namespace {

constexpr QSize kCell(140, 60);
constexpr int kInset = 10, kSoundMark = 16;

OwnedList<CMatrixScene> &Scenes() {
    return GetProject()->content.scenes;
}

bool IsPlaying(const CMatrixScene &scene) {
    return GetProject()->playback.IsScenePlaying(scene);
}

bool IsOnTop(const CMatrixScene &scene) {
    const CSceneRenderer *item = GetProject()->playback.ItemOf(scene);
    return item && GetProject()->playSlots.IsOnTop(*item);
}

CColorEffect *ColorLayer(const CMatrixScene &control) {
    return dynamic_cast<CColorEffect *>(control.layers.First());
}

// The square fills the height of the button between its insets: 60 - 20 = 40 for one cell, 120 -
// 20 = 100 for two and 180 - 20 = 160 for three. Higher buttons stay at 160, and a button one cell
// wide at 40, which leaves room for the name.
int PreviewSide(int size) {
    const QSize cells = ButtonCells(size);
    return cells.width() < 2 || cells.height() < 2 ? 40 : cells.height() == 2 ? 100 : 160;
}

// `ground` must be the colour that was really painted behind the text, because the text colour is
// chosen to be readable on it.
void PaintLabel(QPainter &painter, const CMatrixScene &scene, const QRect &room, const QColor &ground) {
    const QRect square(room.topLeft(), QSize(1, 1) * PreviewSide(scene.look.size));
    if (!scene.preview.image.isNull()) {
        painter.drawImage(square, scene.preview.image);
    } else {
        painter.drawPixmap(square, CSkinManager::Picture(scene.preview));
    }
    // A dashed frame marks a scene whose preview is empty.
    painter.setPen(
        QPen(CSkinManager::Color(SkinColor::Frame), 1, scene.preview.IsNull() ? Qt::DashLine : Qt::SolidLine));
    // Drawn half a pixel inwards, so that the pen, one pixel wide, stays within the square.
    painter.drawRect(QRectF(square).adjusted(0.5, 0.5, -0.5, -0.5));

    QRect text = room.adjusted(square.width() + 4, 0, 0, 0);
    if (scene.UsesSound()) {
        // The name gives up the lowest 16 pixels, or else it could run into the sound mark.
        text.setBottom(room.bottom() - kSoundMark);
        painter.drawPixmap(room.right() - kSoundMark, text.bottom(), kSoundMark, kSoundMark,
                           CSkinManager::Picture(Icon32::Beat));
    }
    painter.setPen(ReadableOn(ground, CSkinManager::Color(SkinColor::Text)));
    painter.drawText(text, Qt::AlignCenter | Qt::TextWordWrap, scene.name);
}

}  // namespace

CScenesWnd::CScenesWnd(QWidget *parent) : CButtonPanel(kCell, QString::fromLatin1(kDragFormat), parent) {}

// Zero without a project keeps loops over the count away from Scenes(), which needs one.
int CScenesWnd::Count() const {
    return GetProject() ? Scenes().Count() : 0;
}

GridButton &CScenesWnd::PlaceOf(int index) const {
    return Scenes().At(index)->look;
}

QColor CScenesWnd::ColorOf(int index) const {
    return Scenes().At(index)->look.color;
}

QString CScenesWnd::NameOf(int index) const {
    return Scenes().At(index)->name;
}

CMatrixScene *CScenesWnd::CurrentScene() const {
    return Scenes().At(Selected());
}

bool CScenesWnd::AddScene() {
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return false;
    }
    // The number comes from the count and identifies nothing: with #1 to #3 in the list, removing
    // #1 makes the next scene #3 again.
    auto scene = std::make_unique<CMatrixScene>(QStringLiteral("Effect #%1").arg(Count() + 1));
    scene->layers.resize(1);
    Append(std::move(scene));
    return true;
}

bool CScenesWnd::AddColorPicker() {
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return false;
    }
    Append(CMatrixScene::MakeColorControl());
    return true;
}

void CScenesWnd::Append(std::unique_ptr<CMatrixScene> scene) {
    Scenes().Append(std::move(scene));
    ShowAdded();
    GetMainWnd().SetModified();
}

// Drops one face, or all of them for null, and clears the selection in either case, because
// indices move when a scene goes.
void CScenesWnd::ForgetScene(const CMatrixScene *scene) {
    for (auto face = faces.begin(); face != faces.end();) {
        if (scene && face->first != scene) {
            ++face;
            continue;
        }
        // The face lives until the event loop deletes it. Its signal is cut now because the
        // connected lambda holds a reference to the scene.
        face->second->disconnect(this);
        face->second->hide();
        face->second->deleteLater();
        face = faces.erase(face);
    }
    Select(-1);
}

void CScenesWnd::LaidOut() {
    for (int i = 0; i < Count(); ++i) {
        CMatrixScene *scene = Scenes().At(i);
        if (!scene->IsColorControl()) {
            continue;
        }
        // A reference into the map: a new scene gets a null entry here, which is filled below.
        // Later layouts find the face and only move it.
        CCustomColorButton *&face = faces[scene];
        if (!face) {
            face = new CCustomColorButton(ColorLayer(*scene) ? ColorLayer(*scene)->color : QColor(Qt::white), this);
            // Asked through a function, so that the face follows `chooseScene` when that is set or
            // emptied later.
            face->panelTakesPresses = [this] { return bool(chooseScene); };
            connect(face, &CCustomColorButton::colorChanged, this,
                    [this, scene](const QColor &color) { TakeColor(*scene, color); });
            face->show();
        }
        face->setGeometry(BodyOf(ButtonRect(i)));
    }
}

void CScenesWnd::SetControlColor(CMatrixScene &control, const QColor &color) {
    // A scene without a face, such as one that is no colour control, is left as it is.
    if (const auto face = faces.find(&control); face != faces.end()) {
        face->second->SetColor(color);
        TakeColor(control, color);
    }
}

/// The layer follows at once, so that triggers and time lines start the colour that is seen, and a save keeps it.
void CScenesWnd::TakeColor(CMatrixScene &control, const QColor &color) {
    if (CColorEffect *layer = ColorLayer(control)) {
        layer->color = color;
    }
    // A stopped control needs no more than the layer; one that plays must be given the colour as
    // well.
    if (IsPlaying(control)) {
        GetProject()->choices.SetLiveColor(control, color);
    }
}

void CScenesWnd::PaintButton(QPainter &painter, int index, const QRect &rect) const {
    const CMatrixScene &scene = *Scenes().At(index);
    const bool plays = IsPlaying(scene);
    if (scene.IsColorControl()) {
        // Only the ground is painted here. The face is a child placed on the same rectangle and
        // draws itself above it.
        DrawButton(painter, BodyOf(rect), CSkinManager::Color(plays ? SkinColor::Selected : SkinColor::NewScene));
        return;
    }
    const QColor lit = CSkinManager::Color(IsOnTop(scene) ? SkinColor::TopScene : SkinColor::Queued);
    const ButtonLook &look = scene.look;
    // Stays null without a picture, and a photo that comes back null is treated the same: the
    // button falls back to its plain colour.
    const QPixmap picture = look.HasPicture() ? GetPhoto(painter, look.picture, BodyOf(rect).size()) : QPixmap();
    if (picture.isNull()) {
        DrawButton(painter, BodyOf(rect), plays ? lit : look.color);
    } else {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(BodyOf(rect), plays ? GetVeiledPicture(picture, lit) : picture);
    }
    // The third choice is for an idle button with a photo, where there is no single ground colour;
    // black stands in for it.
    PaintLabel(painter, scene, rect.adjusted(kInset, kInset, -kInset, -kInset),
               plays              ? lit
               : picture.isNull() ? look.color
                                  : QColor(Qt::black));
}

// The order of the tests sets which meaning wins. A chooser comes before all others unless Shift
// is held, and the right button is tested before the missing scene because an empty cell has a
// menu too. Ctrl with Shift on an ordinary scene opens the editor, but on a colour control it
// starts a drag, since controls have no editor.
void CScenesWnd::Pressed(const QMouseEvent &event) {
    CMatrixScene *scene = CurrentScene();
    const bool wantsEditor = isEditing || event.modifiers().testFlag(Qt::ControlModifier);
    if (scene && chooseScene && !event.modifiers().testFlag(Qt::ShiftModifier)) {
        chooseScene(Selected());
    } else if (scene && GetMainWnd().Triggers().EditTriggerOnAlt(scene->triggers)) {
        return;
    } else if (event.button() == Qt::RightButton) {
        ShowMenu(event.globalPos());
    } else if (!scene) {
        return;
    } else if (wantsEditor && !scene->IsColorControl()) {
        EditScene();
    } else if (event.modifiers().testFlag(Qt::ShiftModifier)) {
        StartDrag(event.pos());
    } else {
        GetProject()->playback.PressScene(Selected());
        TakeFromLevels(scene->triggers);
        update();
    }
}

void CScenesWnd::EditScene() {
    // An empty `editScene` is tested first, so the lock is not even asked when editing isn't
    // offered.
    if (editScene && GetMainWnd().Lock().CheckLock(kLockEditButtons)) {
        editScene(Selected());
    }
}

void CScenesWnd::ShowMenu(const QPoint &globalPos) {
    QMenu &menu = *NewPopupMenu(this);
    CSceneMenu entries(menu, *this);
    const CMatrixScene *scene = CurrentScene();
    if (!scene) {
        menu.addAction(CSkinManager::Picture(Icon16::Color), Translate(Text::AddColorPicker), this,
                       [this] { AddColorPicker(); });
    } else if (const auto face = faces.find(scene); face != faces.end()) {
        if (!isEditing) {
            entries.AddRemove();
        }
        entries.AddDisplay(*face->second);
        AddSizeMenu(menu);
    } else if (scene->blackOut) {
        AddSizeMenu(menu);
    } else {
        if (editScene) {
            menu.addAction(CSkinManager::Picture(Icon16::Edit), Translate(Text::Edit), this, [this] { EditScene(); });
        }
        entries.AddTriggersAndPreview();
        AddSizeMenu(menu);
        // While a click opens the editor, the entries that rename, copy, remove or change the
        // scene's beat and sound are left out.
        if (!isEditing) {
            entries.AddRenameAndDuplicate();
            entries.AddRemove();
            entries.AddBeatOrSound();
        }
    }
    PopUpBeside(menu, globalPos);
}
