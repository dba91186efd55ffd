/*
 * Lets the user choose a symbol's shape and move its beams, and writes each change to the profile
 * at once. Load goes the other way, from the profile into the widgets. A new shape also lays out
 * the beams anew, while a moved beam only has the positions saved.
 */
#include "tarvik/windows/profiles/look/2d_tab.h"

#include <QBoxLayout>
#include <QListWidget>
#include <QScrollArea>

#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "common/windows/profiles/profile_host.h"
#include "tarvik/windows/patch/beams_look.h"
#include "tarvik/windows/profiles/look/symbol_tabs.h"

namespace {

/// By SymbolShape.
constexpr Icon24 kShapeIcons[] = {Icon24::Square, Icon24::Circle, Icon24::Hexagon, Icon24::Triangle};
constexpr int kListWidth = 30;

}  // namespace

C2DTab::C2DTab(CProfileHost &editor, QWidget *parent)
    : QWidget(parent),
      host(editor),
      shapes(NewIconList(int(std::size(kShapeIcons)), 24, this)),
      beamsView(new CBeamsView(GetBeamsLook(), this)) {
    shapes->setFixedWidth(kListWidth);
    auto *area = new QScrollArea(this);
    area->setAlignment(Qt::AlignCenter);
    area->setWidget(beamsView);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(shapes);
    row->addWidget(area, 1);
    // The tab's own size hint must not stretch the window around it.
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);

    Form::Follow(this, [this] {
        for (int shape = 0; shape < shapes->count(); ++shape) {
            shapes->item(shape)->setIcon(CSkinManager::Picture(kShapeIcons[shape]));
        }
    });
    connect(shapes, &QListWidget::currentRowChanged, this, [this](int shape) {
        // The shape must be stored first, since CreateBeams reads it from the profile. The number
        // of beams stays.
        host.ForChange().shapeType = shape;
        CreateBeams(host.Profile().GetBeamCount());
    });
    connect(beamsView, &CBeamsView::moved, this, [this] { beamsView->SaveBeams(host.ForChange()); });
}

void C2DTab::Load() {
    // Without this, showing a profile would run the handler above and rearrange its beams.
    const QSignalBlocker blocker(shapes);
    shapes->setCurrentRow(host.Profile().shapeType);
    beamsView->LoadBeams(&host.Profile());
}

void C2DTab::CreateBeams(int count) {
    beamsView->CreateBeams(count, host.Profile().shapeType);
    beamsView->SaveBeams(host.ForChange());
}
