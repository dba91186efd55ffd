/*
 * Shows the layers of a scene as tabs and, below them, the controls for its name, button and
 * triggers. Tab number and index in the scene's layers have to agree, so each handler for added,
 * closed or dropped tabs changes the layers to match and then shows the current one again.
 * SetScene has to come first, since the handlers use the scene without checking it. Signals tell
 * the dialog when to open an editor or renew its preview.
 */
#include "grelmo/windows/scenes/editor/edit_scene_wnd.h"

#include <QLineEdit>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/pictures/file_pictures.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/project/scenes/matrix_scene.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/effects/parts/channel_sliders.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/editor/effect_tab_wnd.h"

namespace {

/// Whether it is called as effects of its kind are until the user gives them a name.
bool HasDefaultName(const CEffect &effect) {
    // InitName writes into the effect it is called on, so the default is worked out on a clone. A
    // name the user typed that happens to equal the default counts as default.
    const std::unique_ptr<CEffect> unnamed = CloneEffect(&effect);
    unnamed->name.clear();
    unnamed->InitName();
    return effect.name == unnamed->name;
}

}  // namespace

CEditSceneWnd::CEditSceneWnd(QWidget *parent)
    : QWidget(parent), tabs(new CTabsWnd({}, true, this)), layer(new CEffectTabWnd(this)) {
    using namespace Editor;
    tabs->SetDragEnabled(true);
    // Starts at 1, so the slider can't turn a scene off entirely.
    intensity = Slider(Text::Intensity, Icon24::Intensity, {1, kFullIntensity}, kFullIntensity,
                       [this](int percent) { scene->intensity = percent; });
    QLayout *top = Row({{Column({tabs, {layer, 1}}, 0), 1}, Row({intensity}, 0, kAboveButtons)}, 0);
    buttonBar = CreateButtonRow();
    setLayout(Column({{top, 1}, buttonBar}, 0));
    ConnectLayers();
}

QWidget *CEditSceneWnd::CreateButtonRow() {
    using namespace Editor;
    nameEdit = new QLineEdit(this);
    nameEdit->setObjectName("scene name");
    colorButton = new CColorButton({}, this);
    sizeButton = new CSizeButton(0, this);
    pictureButton = new CPictureButton(true, {}, this);
    // The three look buttons hold their choice themselves until StoreToScene reads it.
    OnPress(*colorButton, Text::Color, [this] { colorButton->ChooseColor(CSkinManager::Color(SkinColor::NewScene)); });
    OnPress(*sizeButton, Text::Size, [this] { sizeButton->ShowSizeMenu(); });
    OnPress(*pictureButton, Text::Picture, [this] { pictureButton->ShowPictureMenu(); });
    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {}, this);
    buttons->layout()->setSpacing(kGap);
    buttons->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    connect(buttons->okButton, &QPushButton::pressed, this, &CEditSceneWnd::ok);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &CEditSceneWnd::cancel);
    levelsButton = Button(Icon32::Levels, Text::DmxLevels, [this] { emit editDmxLevels(); });
    auto *row = new QWidget(this);
    row->setLayout(Row({KeyboardButton(*nameEdit, false), nameEdit, colorButton, sizeButton, pictureButton,
                        Button(Icon32::Triggers, Text::Triggers,
                               [this] { GetMainWnd().Triggers().EditTrigger(scene->triggers, this); }),
                        levelsButton, buttons},
                       kGap, kAllAround));
    return row;
}

void CEditSceneWnd::ConnectLayers() {
    connect(tabs, &CTabsWnd::tabChanged, this, &CEditSceneWnd::ShowCurrentLayer);
    connect(tabs, &CTabsWnd::tabAdded, this, &CEditSceneWnd::OnTabAdded);
    connect(tabs, &CTabsWnd::tabClosed, this, &CEditSceneWnd::OnTabClosed);
    connect(tabs, &CTabsWnd::tabDropped, this, [this](int from, int to) {
        // The two layers trade places and those between stay: dropping the first of A, B, C on the
        // third gives C, B, A.
        std::swap(scene->layers[size_t(from)], scene->layers[size_t(to)]);
        ShowCurrentLayer();
        emit layersChanged();
    });
    connect(layer, &CEffectTabWnd::addWanted, this, &CEditSceneWnd::AddTab);
    connect(layer, &CEffectTabWnd::removeWanted, this, [this] { tabs->CloseTab(tabs->Current(), true); });
    connect(layer, &CEffectTabWnd::nameEdited, this, &CEditSceneWnd::Rename);
    connect(layer, &CEffectTabWnd::blendModeChosen, this, &CEditSceneWnd::SetBlendMode);
    connect(layer, &CEffectTabWnd::typeChosen, this, &CEditSceneWnd::editEffect);
}

// The scene

void CEditSceneWnd::SetScene(CMatrixScene &newScene) {
    scene = &newScene;
    nameEdit->setText(scene->name);
    colorButton->SetColor(scene->look.color);
    sizeButton->sizeCode = scene->look.size;
    pictureButton->defaultPicture = scene->look.defaultPicture;
    pictureButton->file = scene->look.picture;
    intensity->SetValue(scene->intensity, false);
    // CurrentLayer indexes the layers without a check, so there must be at least one before a tab
    // is shown.
    if (scene->layers.empty()) {
        scene->layers.emplace_back();
    }
    QStringList names;
    for (const auto &effect : scene->layers) {
        names << LayerName(effect.get());
    }
    tabs->SetTabs(names);
    ShowCurrentLayer();
}

void CEditSceneWnd::SelectionChanged() {
    levelsButton->setEnabled(CChannelSliders::AreOffered());
}

void CEditSceneWnd::StoreToScene() {
    scene->name = nameEdit->text();
    ButtonLook &look = scene->look;
    look.color = colorButton->Color();
    look.size = sizeButton->sizeCode;
    look.defaultPicture = pictureButton->defaultPicture;
    look.picture = pictureButton->file;
    ForgetPicture(look.picture);
    look.UpdatePicture();
    // Empty for a new scene or after ReplaceEffect has brought in another type.
    if (scene->preview.IsNull()) {
        scene->SetPreviewFromFirstLayer();
    }
}

// Compares the same five values that SetScene loads and StoreToScene writes. A further one has to
// go into all three, or its change is lost without a question.
bool CEditSceneWnd::HasNewLook() const {
    const ButtonLook &look = scene->look;
    return std::tuple(nameEdit->text(), colorButton->Color(), sizeButton->sizeCode, pictureButton->defaultPicture,
                      pictureButton->file) !=
           std::tie(scene->name, look.color, look.size, look.defaultPicture, look.picture);
}

// Its layers

std::unique_ptr<CEffect> &CEditSceneWnd::CurrentLayer() const {
    // A reference to the slot itself, so that ReplaceEffect can fill it. Adding or erasing layers
    // may make it invalid.
    return scene->layers[size_t(tabs->Current())];
}

const CEffect *CEditSceneWnd::CurrentEffect() const {
    return CurrentLayer().get();
}

void CEditSceneWnd::ShowCurrentLayer() {
    // A name typed for an empty layer lasts only until a layer is shown again, so ReplaceEffect
    // reads it before it calls this.
    nameToCome.clear();
    tabs->SetName(tabs->Current(), LayerName(CurrentEffect()));
    // The first layer gets neither Remove nor blend modes.
    layer->SetEffect(CurrentEffect(), tabs->Current() > 0);
}

// Doesn't signal layersChanged; the dialog renews its preview itself when it closes the pane.
void CEditSceneWnd::ReplaceEffect(const CEffect &effect) {
    // Stands in for an empty layer, so that a name typed ahead takes the same way as that of an
    // existing effect.
    CEffect blank;
    blank.name = nameToCome;
    const CEffect &old = CurrentLayer() ? *CurrentLayer() : blank;
    std::unique_ptr<CEffect> copy = CloneEffect(&effect);
    // A default name belongs to the old kind and is made anew for the new one, while a name such
    // as Intro stays.
    copy->name = HasDefaultName(old) ? QString() : old.name;
    copy->blendMode = old.blendMode;
    if (copy->name.isEmpty()) {
        copy->InitName();
    }
    if (old.type != effect.type) {
        scene->preview = {};
    }
    // Destroys the effect that old refers to, so everything needed from it has been read by now.
    CurrentLayer() = std::move(copy);
    ShowCurrentLayer();
}

void CEditSceneWnd::AddTab() {
    if (tabs->AddTab(LayerName(nullptr))) {
        OnTabAdded();
    }
}

// The new tab is already there but has no layer yet, so there is one tab more than layers.
void CEditSceneWnd::OnTabAdded() {
    // One empty layer at the end is enough.
    if (scene->layers.back()) {
        scene->layers.emplace_back();
        ShowCurrentLayer();
    } else {
        tabs->CloseTab(tabs->Count() - 1, false);
    }
}

void CEditSceneWnd::OnTabClosed(int tab) {
    // A surplus tab that OnTabAdded takes back has no layer: with two layers its index is 2, and
    // nothing is erased.
    if (size_t(tab) < scene->layers.size()) {
        scene->layers.erase(scene->layers.begin() + tab);
        emit layersChanged();
    }
    ShowCurrentLayer();
}

// Leaves out ShowCurrentLayer, which would clear nameToCome while the user is still typing.
void CEditSceneWnd::Rename(const QString &name) {
    tabs->SetName(tabs->Current(), name);
    (CurrentLayer() ? CurrentLayer()->name : nameToCome) = name;
}

void CEditSceneWnd::SetBlendMode(QPainter::CompositionMode mode) {
    // An empty layer has nowhere to keep a mode, and the preview would have no effect to set it
    // on.
    if (CurrentLayer()) {
        CurrentLayer()->blendMode = mode;
        emit blendModeChanged(tabs->Current());
    }
}
