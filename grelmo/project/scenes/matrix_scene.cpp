/*
 * Builds ready-made scenes, answers questions about a scene's layers, and keeps its levels and
 * preview fitting when matrices go. Layers may be null, so each loop tests them before use. The
 * black-out flag decides about the preview: AddBlackOutLayer sets the icon once, and LoadPreview
 * then leaves it alone. Other scenes load a picture by their place in the project and fall back on
 * the icons of their layers.
 */
#include "grelmo/project/scenes/matrix_scene.h"

#include <QtCore/QRegularExpression>
#include <algorithm>

#include "grelmo/effects/basic/black_out_effect.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

namespace {

constexpr int kColorControlSize = 10;  // see ButtonCells

}  // namespace

// A null entry stays null in the copy, so that the layers keep their numbers.
EffectLayers::EffectLayers(const EffectLayers &other) : vector() {
    for (const auto &layer : other) {
        push_back(layer ? CloneEffect(layer.get()) : nullptr);
    }
}

CMatrixScene::CMatrixScene(const QString &name) : name(name) {
    look.color = GetMapper().state.newScene;
    triggers.Init(false, true, true, true);
}

std::unique_ptr<CMatrixScene> CMatrixScene::MakeBlackOut() {
    auto scene = std::make_unique<CMatrixScene>(QStringLiteral("Blackout"));
    scene->AddBlackOutLayer();
    scene->look.column = scene->look.row = 0;
    return scene;
}

std::unique_ptr<CMatrixScene> CMatrixScene::MakeColorControl() {
    auto color = std::make_unique<CColorEffect>();
    color->color = Qt::white;
    auto scene = std::make_unique<CMatrixScene>();
    scene->type = SceneType::ColorControl;
    scene->look.size = kColorControlSize;
    scene->layers.push_back(std::move(color));
    return scene;
}

std::unique_ptr<CMatrixScene> CMatrixScene::Duplicate() const {
    auto copy = std::make_unique<CMatrixScene>(*this);
    // Levels, triggers and the black-out flag come along with the plain copy. A copied colour
    // control becomes an ordinary scene, and -1 stands for no cell on the panel.
    copy->type = SceneType::Scene;
    copy->look.column = copy->look.row = -1;
    return copy;
}

bool CMatrixScene::HasStepEffect() const {
    return std::any_of(layers.begin(), layers.end(), [](const auto &layer) { return layer && layer->IsStepEffect(); });
}

bool CMatrixScene::UsesSound() const {
    return std::any_of(layers.begin(), layers.end(),
                       [](const auto &layer) { return layer && (layer->IsBeatDriven() || layer->UsesSound()); });
}

void CMatrixScene::AddBlackOutLayer() {
    layers.push_back(std::make_unique<CBlackOutEffect>());
    preview = layers.back()->Icon();
    blackOut = true;
}

void CMatrixScene::ForgetMatrix(int index, const CMatrixLayout &layout) {
    // The list may be shorter than the layout. With levels for matrices 0, 1 and 2, removing 1
    // moves the last ones to place 1, which is the new number of their matrix.
    if (size_t(index) < staticLevels.size()) {
        staticLevels.erase(staticLevels.begin() + index);
    }
    for (const auto &layer : layers) {
        if (layer) {
            layer->ForgetMatrix(index, layout);
        }
    }
}

void CMatrixScene::FollowLayout(const LayoutChange &change) {
    for (const auto &layer : layers) {
        if (layer) {
            layer->FollowLayout(change);
        }
    }
}

QString CMatrixScene::PreviewPath(int index, const QString &projectName) const {
    static const QRegularExpression pathCharacters(R"([/\\:*?"<>|\x00-\x1f])");
    // One call fills in all three, so a "%2" within a name stays as it is. Only the file name is
    // cleaned, since the folder needs its slash: project "Show", scene "A/B" and index 0 give
    // Projects/Previews/Show_A_B_1.png.
    QString file = QStringLiteral("%1_%2_%3.png").arg(projectName, name, QString::number(index + 1));
    return QStringLiteral("%1/%2").arg(kPreviewFolder, file.replace(pathCharacters, "_"));
}

void CMatrixScene::LoadPreview(int index, const QString &projectName) {
    if (blackOut) {
        return;
    }
    // A picture that is missing or can't be read gives a null QImage, which leads to the layers'
    // icons.
    preview = EffectIcon(QImage(PreviewPath(index, projectName)));
    if (preview.IsNull()) {
        SetPreviewFromFirstLayer();
    }
}

void CMatrixScene::SetPreviewFromFirstLayer() {
    for (const auto &layer : layers) {
        if (layer) {
            preview = layer->Icon();
        }
        if (!preview.IsNull()) {
            return;
        }
    }
}
