/*
 * Edits a drawn object: its key frames in a table, its kind, repeats and speed. The table is given
 * the vector of frames once and is told to refresh after frames are added, removed or replaced.
 * StartAgain looks at the playing flag and either runs the sequence or holds it at the selected
 * row. The sliders and object buttons write straight into the effect or the sequence, without a
 * restart.
 */
#include "grelmo/windows/effects/drawn/3d_object_effect_wnd.h"

#include <QAction>
#include <QComboBox>
#include <QLabel>
#include <QToolBar>

#include "common/base/nth.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/drawn/key_frame_table.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kAnimations = 10, kAnimationsWidth = 60;
constexpr int kMargin = 10;
constexpr QSize kObjectIconSize(50, 50);
constexpr Editor::Range kRepeats{1, C3DObjectEffect::kMostRepeats}, kSpeeds{1, 10};

constexpr QVector3D kWholeTurn(0, 0, 360), kPlainSize(1, 1, 1);

// Two frames of equal time, from size zero in black to size 4 in blue after a whole turn.
std::vector<Transformation> Growing(int ms) {
    return {{ms, Qt::black, {}, {}, {}}, {ms, Qt::blue, {4, 4, 4}, {}, kWholeTurn}};
}

std::vector<Transformation> Animation(int number) {
    switch (number) {
        case 1:
            return Growing(2000);
        case 2:
            return {{1000, Qt::black, kPlainSize, {-10, -10, 0}, {}},
                    {1000, Qt::blue, kPlainSize, {10, 10, 0}, kWholeTurn}};
        case 3:
            return {{500, Qt::black, {8, 1, 0}, {}, {}}, {500, Qt::blue, {1, 8, 0}, {}, {}}};
        // This also serves index 0, the blank entry of the list: one white frame of plain size,
        // without a turn.
        default:
            return {{2000, Qt::white, kPlainSize, {}, {}}};
    }
}

}  // namespace

C3DObjectEffectWnd::C3DObjectEffectWnd(const CEffect *source, QWidget *parent)
    : CViewEffectWnd(EffectType::Object3D, source, parent) {
    using namespace Editor;
    // A new effect gets two frames to begin with, while an existing one keeps its own. This has to
    // happen before the table is built on the vector.
    if (IsNew()) {
        sequence.transformations = Growing(1000);
    }
    table = new CKeyFrameTable(sequence.transformations, this);
    connect(table, &CKeyFrameTable::fadeSwitched, this, &C3DObjectEffectWnd::StartAgain);
    connect(table, &CKeyFrameTable::poseChanged, this, [this] {
        // While paused, the edited pose is put in place at once; a running sequence is left to go
        // on undisturbed.
        if (!playing) {
            sequence.SetCurrent(table->SelectedRow());
        }
    });
    SetContent(Column({CreateTopRow(),
                       {table, 1},
                       Row({kStretch, CreateObjectButtons(), kStretch, view, kStretch, CreateSliders(), kStretch})},
                      kMargin, {kMargin, kMargin, kMargin, 0}));
    // Restart leads to StartAgain, which may ask the table for its row, so the table must exist by
    // now.
    Restart();
}

void C3DObjectEffectWnd::Restart() {
    CViewEffectWnd::Restart();
    StartAgain();
}

QLayout *C3DObjectEffectWnd::CreateTopRow() {
    QToolBar *bar = Editor::ToolBar();
    Editor::AddAction(*bar, Icon32::Add, Text::Add, [this] { AddTransfo(); });
    Editor::AddAction(*bar, Icon32::Remove, Text::Remove, [this] { RemoveTransfo(); });
    playAction = Editor::AddAction(*bar, Icon32::Pause, Text::Pause, [this] { PlayPause(); });

    QComboBox *animations = Form::List({QStringLiteral(" ")});
    for (int number = 1; number <= kAnimations; ++number) {
        animations->addItem(QStringLiteral("#%1").arg(number));
    }
    animations->setFixedWidth(kAnimationsWidth);
    // Connected after the list is filled. The blank entry is current at first, so the frames of an
    // existing effect stay until the user picks an animation.
    connect(animations, qOverload<int>(&QComboBox::currentIndexChanged), this, &C3DObjectEffectWnd::OnAnimChanged);
    return Editor::Row({{bar, 1}, Form::Label(Text::SelectAnim), animations}, kMargin);
}

QLayout *C3DObjectEffectWnd::CreateObjectButtons() {
    QBoxLayout *column = Editor::Column({}, 0);
    for (const auto &[kind, name] : {std::pair(ObjectKind::Cube, Text::Cube),
                                     {ObjectKind::Sphere, Text::Sphere},
                                     {ObjectKind::Pyramid, Text::Pyramid}}) {
        // The picture is counted on from the cube's by the value of the kind, so the tiles must
        // stand in the order of ObjectKind. The capture makes a copy because C++17 doesn't let a
        // lambda capture a structured binding by its bare name.
        CIconButton *button =
            Editor::Button(Nth(ObjectTile::Cube, int(kind)), name, [this, kind = kind] { effect.objectKind = kind; });
        button->setIconSize(kObjectIconSize);
        button->MakeChoice();
        // Qt makes such buttons exclusive among those with the same parent, so checking one kind
        // releases the previous one.
        button->setAutoExclusive(true);
        button->setChecked(effect.objectKind == kind);
        column->addWidget(button);
    }
    return column;
}

QLayout *C3DObjectEffectWnd::CreateSliders() {
    using namespace Editor;
    return Row({Slider("Repeat X", Icon24::RepeatX, kRepeats, effect.repeatX, [this](int n) { effect.repeatX = n; }),
                Slider("Repeat Y", Icon24::RepeatY, kRepeats, effect.repeatY, [this](int n) { effect.repeatY = n; }),
                Slider(Text::Speed, Icon24::Speed, kSpeeds, int(sequence.speed),
                       [this](int factor) { sequence.speed = float(factor); })});
}

void C3DObjectEffectWnd::AddTransfo() {
    std::vector<Transformation> &frames = sequence.transformations;
    const int row = table->SelectedRow();
    // With no selection or the last row selected, the new frame goes to the end; otherwise it goes
    // in front of the selected one. Of three frames with row 1 selected, the new one becomes row 1
    // and the old one row 2.
    frames.emplace(row < 0 || row == int(frames.size()) - 1 ? frames.end() : frames.begin() + row);
    table->Refresh();
}

void C3DObjectEffectWnd::RemoveTransfo() {
    // The last remaining frame can't be removed, and without a selection there is no row to
    // remove.
    if (sequence.transformations.size() > 1 && table->SelectedRow() >= 0) {
        sequence.RemoveTransformation(table->SelectedRow());
        table->Refresh();
        StartAgain();
    }
}

// Replaces the whole set of frames, so the table is refreshed and the sequence started over rather
// than continued from a place in the old set.
void C3DObjectEffectWnd::OnAnimChanged(int animation) {
    sequence.transformations = Animation(animation);
    table->Refresh();
    StartAgain();
}

void C3DObjectEffectWnd::PlayPause() {
    playing = !playing;
    // The picture shows what the next click will do, not the present state.
    playAction->setIcon(CSkinManager::Picture(playing ? Icon32::Pause : Icon32::Play));
    StartAgain();
}

void C3DObjectEffectWnd::StartAgain() {
    if (playing) {
        sequence.Start();
    } else {
        // While paused, the current frame is stopped before the selected one is set, so the view
        // holds the row being edited.
        sequence.StopCurrent();
        sequence.SetCurrent(table->SelectedRow());
    }
}
