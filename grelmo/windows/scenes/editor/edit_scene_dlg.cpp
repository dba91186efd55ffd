/*
 * Runs the scene editor: it edits the project's scene in place and keeps copies to go back to and
 * to compare with. Its scroll area shows either the layers or one pane in their place, and
 * ShowPane and ClosePane switch between the two. Layer edits reach a renderer that plays the
 * scene, while an open effect editor does the painting itself. Accept, reject and switching scenes
 * first end the pane, which may ask the user and stop the whole step.
 */
#include "grelmo/windows/scenes/editor/edit_scene_dlg.h"

#include <QKeyEvent>
#include <QScrollArea>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/editing_keys.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/working_copy.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/effects/effect_editors.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/editor/edit_dmx_levels_wnd.h"
#include "grelmo/windows/scenes/editor/edit_scene_wnd.h"
#include "grelmo/windows/scenes/editor/effect_tab_wnd.h"

namespace {

constexpr QSize kFirstSize(960, 660);

// The scene as it would be written to the project file, which lets IsChanged compare two scenes by
// what would be stored.
QByteArray TextOf(const CMatrixScene &scene) {
    return StoredText([&scene](CProjectXml &file) { WriteScene(file, scene); });
}

}  // namespace

CEditSceneDlg::CEditSceneDlg(CMatrixScene &firstScene, QWidget *parent)
    : QDialog(parent, Qt::Tool), area(new QScrollArea(this)), sceneView(new CEditSceneWnd(this)) {
    OfferEditingKeys(*this, {}, EditingPane::Editor);  // the time line behind it has none
    resize(kFirstSize);
    area->setWidgetResizable(true);
    area->setAlignment(Qt::AlignCenter);
    area->setFrameShape(QFrame::NoFrame);
    setLayout(Editor::Column({{area, 1}}, 0));
    connect(sceneView, &CEditSceneWnd::ok, this, &QDialog::accept);
    connect(sceneView, &CEditSceneWnd::cancel, this, &QDialog::reject);
    connect(sceneView, &CEditSceneWnd::editDmxLevels, this, &CEditSceneDlg::OpenDmxLevelsEditor);
    connect(sceneView, &CEditSceneWnd::editEffect, this, &CEditSceneDlg::OpenEffectEditor);
    connect(sceneView, &CEditSceneWnd::layersChanged, this, &CEditSceneDlg::RebuildPreview);
    connect(sceneView, &CEditSceneWnd::blendModeChanged, this, &CEditSceneDlg::ShowBlendMode);

    // Accepting can be refused in done, for instance when the user won't replace an effect. Hence
    // the second callback reports success by whether the dialog has gone.
    copy = std::make_unique<CWorkingCopy>(
        *sceneView, [this] { return IsChanged(); }, [this] { return accept(), !isVisible(); }, [this] { reject(); });

    SetScene(firstScene);
    ShowInArea(sceneView, sceneView->ButtonBar());
    // With a single effect there is nothing to choose among the layers, so its editor opens at
    // once. An empty layer stays in the layer view.
    if (scene->layers.size() == 1 && scene->layers.First()) {
        OpenEffectEditor(scene->layers.First()->type);
    }
}

CEditSceneDlg::~CEditSceneDlg() = default;

// The scene

void CEditSceneDlg::SetScene(CMatrixScene &newScene) {
    scene = &newScene;
    // Taken before the view gets the scene, because the view adds an empty layer to a scene
    // without any. Cancel thus brings back the scene without it, while the copy in opened includes
    // it and the addition doesn't count as a change.
    backup = newScene;
    setWindowTitle(scene->name);
    sceneView->SetScene(newScene);
    sceneView->SelectionChanged();
    opened = *scene;
    RebuildPreview();
}

void CEditSceneDlg::StoreScene() {
    sceneView->StoreToScene();
    backup = opened = *scene;
}

void CEditSceneDlg::Keep() {
    // A pane that is not meant, or whose replacement the user declines, keeps its work to itself;
    // the rest of the scene is stored all the same. The pane stays open either way.
    if (pane && IsMeant() && MayReplace()) {
        pane->Complete();
        pane->Remember();
        if (effectEditor) {
            sceneView->ReplaceEffect(effectEditor->Effect());
        }
    }
    StoreScene();
}

bool CEditSceneDlg::SwitchScene(CMatrixScene &newScene) {
    if (!EndPane(true)) {
        return false;
    }
    // Must come before SetScene, which points the dialog and its controls at the new scene.
    StoreScene();
    SetScene(newScene);
    return true;
}

// Both accept and reject end here. Returning early leaves the dialog open with the scene as it is.
void CEditSceneDlg::done(int result) {
    if (!EndPane(result == Accepted)) {
        return;
    }
    // Goes before StoreToScene, which falls back to the first layer's picture when the scene has
    // none, and before the preview it draws with is dropped.
    if (result == Accepted) {
        PictureLayers();
    }
    preview.reset();
    if (result == Accepted) {
        sceneView->StoreToScene();
    } else {
        // The panel may have moved the button meanwhile, and put another where it was.
        backup.look.column = scene->look.column;
        backup.look.row = scene->look.row;
        *scene = backup;
    }
    QDialog::done(result);
}

void CEditSceneDlg::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Return && TypedField()) {
        setFocus();  // it ends what is being typed, and nothing else
    } else if (event->key() == Qt::Key_Return) {
        accept();
    } else if (event->key() == Qt::Key_Escape) {
        LeaveByKey();
    } else {
        event->ignore();
    }
}

// MayClose may itself have accepted or rejected the dialog. The close event is therefore refused
// only while the dialog is still visible.
void CEditSceneDlg::closeEvent(QCloseEvent *event) {
    if (copy->MayClose()) {
        QDialog::closeEvent(event);
    } else {
        event->setAccepted(!isVisible());
    }
}

// Changes can sit in three places: in the open pane, in the name and look controls, or already in
// the scene.
bool CEditSceneDlg::IsChanged() const {
    CMatrixScene before = opened;
    before.look.column = scene->look.column;  // the panel may have moved the button
    before.look.row = scene->look.row;
    return (pane && pane->IsChanged()) || sceneView->HasNewLook() || TextOf(*scene) != TextOf(before);
}

// Escape leaves one level at a time: an open pane goes first and the layers come back; without one
// the dialog is rejected.
void CEditSceneDlg::LeaveByKey() {
    if (pane) {
        if (paneCopy->MayClose()) {
            pane->Cancel();
        }
    } else if (copy->MayClose()) {
        reject();
    }
}

// The preview

void CEditSceneDlg::RebuildPreview() {
    CProject &project = *GetProject();
    preview = std::make_unique<CSceneRenderer>(project, *scene, project.choices.Selection());
    if (!preview->Start()) {
        preview.reset();
    }
    // Done even when the scene can't play, so that levels of the former preview don't remain.
    project.universes.ClearDmxLevels();
    if (preview) {
        preview->LayLevels(1);
    }
}

/// No icon shows what several layers are together.
void CEditSceneDlg::PictureLayers() {
    // Empty layers don't count: one effect and one empty layer make 1, and the picture is left to
    // StoreToScene.
    const auto count = std::count_if(scene->layers.begin(), scene->layers.end(), [](const auto &one) { return !!one; });
    if (!preview || count < 2 || !scene->preview.IsNull()) {
        return;
    }
    preview->Play(0);
    preview->UpdateScenePreview();
    const QImage picture = scene->preview.image.convertToFormat(QImage::Format_RGB32);
    QImage dark(picture.size(), picture.format());
    dark.fill(Qt::black);
    // A wholly black picture is thrown away, so StoreToScene takes the first layer's instead.
    if (picture == dark) {  // nothing is drawn yet
        scene->preview = {};
    }
}

// Sets the mode in the running copies, so the preview needn't be rebuilt and start over. The layer
// must have an effect, which SetBlendMode of the view checks before it signals.
void CEditSceneDlg::ShowBlendMode(int layer) {
    if (!preview) {
        return;
    }
    for (const EffectLayers &copies : preview->Layers()) {
        if (size_t(layer) < copies.size()) {
            copies[size_t(layer)]->blendMode = scene->layers[size_t(layer)]->blendMode;
        }
    }
}

// Both copies have to follow too. Otherwise Cancel would bring back a scene for the old layout,
// and IsChanged would take the layout's change for the user's.
void CEditSceneDlg::FollowLayout(const LayoutChange &change) {
    backup.FollowLayout(change);
    opened.FollowLayout(change);
    if (effectEditor) {
        effectEditor->FollowLayout(change);
    }
}

void CEditSceneDlg::RefreshSubEditor() {
    RebuildPreview();
    sceneView->SelectionChanged();
    if (pane) {
        pane->Restart();
    }
}

void CEditSceneDlg::Tick(int elapsedMs) {
    if (effectEditor) {
        effectEditor->Tick(elapsedMs);
    } else if (preview) {
        GetProject()->universes.ClearDmxLevels();
        preview->Advance(elapsedMs);
        preview->Play(elapsedMs);
    }
}

bool CEditSceneDlg::IsWaiting() const {
    return effectEditor ? !effectEditor->HasPicture() : preview && preview->IsWaiting();
}

void CEditSceneDlg::OnNewBeat() {
    if (preview && !effectEditor) {  // behind an effect's editor, its steps would move the heads
        preview->OnNewBeat();
    }
}

// What stands in place of the layers

void CEditSceneDlg::OpenEffectEditor(EffectType type) {
    if (pane) {
        return;
    }
    const CEffect *effect = sceneView->CurrentEffect();
    // The layer's effect is handed over only if it is of the wanted type; for another type the
    // editor gets null, and the layer keeps its effect until the pane is kept.
    effectEditor = NewEffectEditor(type, effect && effect->type == type ? effect : nullptr, this);
    if (effectEditor) {
        ShowPane(effectEditor);
    }
}

void CEditSceneDlg::OpenDmxLevelsEditor() {
    if (!pane && GetProject()->content.dmxOutput) {
        ShowPane(new CEditDmxLevelsWnd(
            *scene,
            [this] {
                if (preview) {
                    preview->ForgetLevels();
                }
            },
            this));
    }
}

void CEditSceneDlg::ShowPane(CEditorPane *newPane) {
    pane = newPane;
    pane->Remember();
    pane->mayKeep = [this] { return MayReplace(); };
    paneCopy = std::make_unique<CWorkingCopy>(
        *pane, [this, newPane] { return pane == newPane && pane->IsChanged(); },
        [this, newPane] {
            // Asked before Ok, since Ok may end the inner editor and the answer would then be
            // lost.
            const bool hasInner = newPane->HasInnerEditor();
            newPane->Ok();
            if (hasInner) {  // only that has ended
                Keep();
            }
            return pane != newPane;
        },
        [this] { pane->Cancel(); });
    connect(pane, &CEditorPane::ok, this, [this] { ClosePane(true); });
    connect(pane, &CEditorPane::cancel, this, [this] { ClosePane(false); });
    connect(pane, &CEditorPane::okClose, this, [this] {
        // Clears the pane first, so that done finds none to end.
        ClosePane(true);
        accept();
    });
    ShowInArea(pane, pane->ButtonBar());
}

// Typing is finished first because it can decide whether the pane has changed. If a layer holds a
// picture and an untouched video editor is open, IsMeant is false: the pane is dropped, the
// picture stays and the result is still true.
bool CEditSceneDlg::EndPane(bool keep) {
    if (keep && pane) {
        pane->FinishTyping();
        keep = IsMeant();
        if (keep && !MayReplace()) {
            return false;
        }
    }
    if (pane) {
        pane->Leave(keep);
        ClosePane(keep);
    }
    return true;
}

// False for an empty layer, which has nothing to lose, and for the static levels, where
// effectEditor is null.
bool CEditSceneDlg::WouldReplace() const {
    const CEffect *old = sceneView->CurrentEffect();
    return effectEditor && old && old->type != effectEditor->Effect().type;
}

bool CEditSceneDlg::IsMeant() const {
    return !WouldReplace() || (pane->IsChanged() && !effectEditor->LacksFile());
}

// A missing file is reported before the question, so nobody agrees to a replacement that can't be
// made yet.
bool CEditSceneDlg::MayReplace() {
    if (!WouldReplace()) {
        return true;
    }
    if (effectEditor->LacksFile()) {
        ShowInformation(this, Translate(Text::Warning), Translate(Text::SelectFileFirst));
        return false;
    }
    return AskToReplace(this, NameThings({}, {LayerName(sceneView->CurrentEffect())}));
}

void CEditSceneDlg::ClosePane(bool keep) {
    // The member is cleared first; from here on Tick and OnNewBeat turn to the preview again.
    if (const CEffectWnd *editor = std::exchange(effectEditor, nullptr); editor && keep) {
        sceneView->ReplaceEffect(editor->Effect());
        GetMainWnd().SetModified();
    }
    sceneView->ShowCurrentLayer();
    ShowInArea(sceneView, sceneView->ButtonBar());
    pane->disconnect(this);
    paneCopy.release()->setParent(pane);          // it may be what closes it
    std::exchange(pane, nullptr)->deleteLater();  // it may still be in its own signal
    RebuildPreview();
}

void CEditSceneDlg::ShowInArea(QWidget *widget, QWidget *buttons) {
    // Taken out rather than overwritten, because QScrollArea deletes its old widget when it is
    // given another. A bar that stood below goes back to its owner, so it is hidden and, for a
    // pane, deleted with it.
    if (QWidget *old = area->takeWidget()) {
        if (buttonBar->parentWidget() == this) {
            buttonBar->setParent(old);
        }
        old->setParent(this);
        old->hide();
    }
    area->setWidget(widget);
    widget->show();
    buttonBar = buttons;
    KeepButtonsInSight();
}

/// Where not all fits in, the buttons stand below what scrolls. They stay there: their place in it is gone.
void CEditSceneDlg::KeepButtonsInSight() {
    // Say the layers need 700 in a dialog 660 high: the bar moves below. Without it they may need
    // only 640, which would pass the height test, so isSceneBarBelow remembers the move for the
    // next time they are shown.
    const bool isSceneView = area->widget() == sceneView;
    if (buttonBar->parentWidget() == this ||
        (!(isSceneView && isSceneBarBelow) && area->widget()->minimumSizeHint().height() <= height())) {
        return;
    }
    isSceneBarBelow |= isSceneView;
    layout()->addWidget(buttonBar);
    buttonBar->show();
}

void CEditSceneDlg::resizeEvent(QResizeEvent *event) {
    QDialog::resizeEvent(event);
    KeepButtonsInSight();
}
