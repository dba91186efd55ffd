/*
 * Keeps the chosen drawing tool and hands the tool, the colour and pictures on to the fixtures
 * view. Every change of tool goes through SetDrawMode, which stores the mode, lets ShowMode update
 * the buttons and the view, and then emits toolChosen. Where there is no fixtures window, the
 * calls to it are left out.
 */
#include "tarvik/windows/presets/color/drawing_tools.h"

#include <QBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/widgets/colors/setup_tool_button.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

namespace {

struct Tool {
    DrawMode mode;
    Icon32 icon;
    Text name;
};

constexpr Tool kTools[] = {
    {DrawMode::Pen, Icon32::Pen, Text::Pen},
    {DrawMode::Line, Icon32::Line, Text::Line},
    {DrawMode::Rectangle, Icon32::Rectangle, Text::Rect},
    {DrawMode::Circle, Icon32::Circle, Text::Circle},
    {DrawMode::Pick, Icon32::Pipette, Text::PickColor},
    {DrawMode::Fill, Icon32::Bucket, Text::PaintBucket},
};

CFixturesWindow *FixturesWindow() {
    return GetMainWnd().Windows().fixtures;
}

}  // namespace

CDrawingTools::CDrawingTools(QWidget *parent) : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(4, 4, 4, 4);
    row->setSpacing(2);
    const auto addButton = [this, row](Icon32 icon, Text name) {
        auto *button = new QToolButton(this);
        SetupToolButton(*button, CSkinManager::Picture(icon), Translate(name));
        UseToolButtonStyle(button);
        button->setFocusPolicy(Qt::NoFocus);
        row->addWidget(button);
        return button;
    };

    importButton = addButton(Icon32::ImportPicture, Text::Import);
    connect(importButton, &QToolButton::clicked, this, &CDrawingTools::OnImport);
    for (const Tool &tool : kTools) {
        // Appended in the order of kTools, since ShowMode pairs button and tool by index.
        toolButtons.append(addButton(tool.icon, tool.name));
        toolButtons.last()->setCheckable(true);
        // The tool is an element of kTools, which lasts as long as the program, so the lambda may
        // keep a reference to it.
        connect(toolButtons.last(), &QToolButton::clicked, this, [this, &tool] { SetDrawMode(tool.mode); });
    }
}

void CDrawingTools::SetDrawMode(DrawMode tool) {
    const bool goesOff = tool == mode;
    // Pick isn't remembered when it comes on. Going from Pen to Pick leaves Pen here, and
    // EndPicking then switches back to Pen.
    if (goesOff || tool != DrawMode::Pick) {
        lastMode = tool;
    }
    // This must come before the new mode is stored. The search finds this control too, and only
    // because its mode is still None does ClearDrawMode pass over it. The others also tell the
    // view None as they go off, which would undo the new tool if it had been set already.
    if (mode == DrawMode::None) {
        // Another control may be drawing.
        for (CDrawingTools *other : window()->findChildren<CDrawingTools *>()) {
            other->ClearDrawMode();
        }
    }
    mode = goesOff ? DrawMode::None : tool;
    ShowMode();
    emit toolChosen();
}

void CDrawingTools::ShowMode() {
    for (int i = 0; i < toolButtons.size(); ++i) {
        // A click has already toggled a checkable button, so each one is set again from the mode.
        // setChecked doesn't emit clicked, so this doesn't lead back to SetDrawMode.
        toolButtons[i]->setChecked(kTools[i].mode == mode);
    }
    if (CFixturesWindow *fixtures = FixturesWindow()) {
        fixtures->SetDrawMode(mode);
    }
}

void CDrawingTools::ClearDrawMode() {
    if (mode != DrawMode::None) {
        // Choosing the tool that is on switches it off, so the buttons, the view and the listeners
        // of toolChosen all follow.
        SetDrawMode(mode);
    }
}

bool CDrawingTools::EndPicking() {
    if (mode != DrawMode::Pick) {
        return false;
    }
    SetDrawMode(lastMode);
    return true;
}

void CDrawingTools::SetDrawColor(const HeadColor &color) const {
    if (mode != DrawMode::None && FixturesWindow()) {
        FixturesWindow()->SetDrawColor(color);
    }
}

void CDrawingTools::hideEvent(QHideEvent *) {
    // Otherwise the view would stay in a drawing mode with no button in sight to end it.
    ClearDrawMode();
}

void CDrawingTools::UpdateImportButton() {
    const QVector<CMatrix *> &matrices = GetShow()->Content().currentGroup->selectedMatrices;
    // With no matrix or several there is no single target, so the profile stays null and the
    // button is disabled.
    const CFixtureProfileData *profile = matrices.size() == 1 ? matrices.first()->profile : nullptr;
    importButton->setEnabled(profile && !profile->tables.heads.empty());
}

void CDrawingTools::OnImport() {
    // Static, so all controls of this type share one folder while the program runs.
    static QString folder;
    const QString path =
        AskOpenFile(window(), Translate(Text::OpenImage), folder,
                    Translate(Text::Images) + QStringLiteral(" (*.jpg *.jpeg *.bmp *.png *.gif *.tif *.tiff)"));
    if (!path.isEmpty() && FixturesWindow()) {
        FixturesWindow()->ImportImage(path);
    }
}
