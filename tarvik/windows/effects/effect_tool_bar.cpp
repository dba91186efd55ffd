#include "tarvik/windows/effects/effect_tool_bar.h"

#include "common/widgets/times/duration_edit.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/pages/editors/dmx_output_button.h"

namespace {

constexpr int kButtonSize = 30, kIconSize = 24, kLeastListWidth = 70, kListWidth = 120, kBarMargins = 16, kSignsGap = 4;
constexpr QSize kTimeSize(110, 24);

struct ToolLook {
    Text tip;
    SkinPicture icon;
};

/// In the order of EffectTool.
constexpr ToolLook kLooks[] = {{Text::ApplySelected, Icon24::ApplySelected},
                               {Text::Open, Icon24::Open},
                               {Text::Options, Icon24::Options},
                               {Text::Loops, Icon24::Loop},
                               {Text::Select, Icon32::Select},
                               {Text::Play, Icon24::Play},
                               {Text::Record, Icon24::Record},
                               {Text::Stop, Icon24::Stop},
                               {Text::SwitchDirection, Icon32::Forwards},
                               {Text::Default, Icon32::Pointer},
                               {Text::SelectStartingPoint, Icon32::StartPoint},
                               {Text::Move, Icon32::Move},
                               {Text::Add, Icon32::AddPoint},
                               {Text::Remove, Icon32::RemovePoint}};
static_assert(std::size(kLooks) == size_t(EffectTool::Count));

}  // namespace

CEffectToolBar::CEffectToolBar(QWidget *parent)
    : CSkinToolBar(parent),
      copyLive(new CSkinButton(Icon24::CopyLive, Text::CopyLiveLevels, kButtonSize, kIconSize)),
      assignIds(new CSkinButton(Icon24::AssignIds, Text::AssignIDs, kButtonSize, kIconSize)),
      channels(new QComboBox(this)),
      time(new CTimeWidget(0, this)),
      loopLength(new CMSMsTimeEdit(this)),
      dmxOutput(new CDmxOutputButton),
      grid(new QGridLayout),
      left(NewEffectPane(NewEffectRow({copyLive}, 0))),
      middle(NewEffectPane(NewEffectRow({nullptr, channels, time, loopLength, nullptr}, 0))),
      right(NewEffectPane(NewEffectRow({assignIds, dmxOutput}, kSignsGap))) {
    for (size_t i = 0; i < tools.size(); ++i) {
        tools[i] = new CSkinButton(kLooks[i].icon, kLooks[i].tip, kButtonSize, kIconSize);
        tools[i]->setCheckable(true);
        left->layout()->addWidget(tools[i]);
        tools[i]->hide();
        connect(tools[i], &QToolButton::clicked, this, [this, i](bool checked) {
            tools[i]->setChecked(!checked);  // the editor says what holds
            emit chosen(EffectTool(i));
        });
    }
    channels->setMinimumWidth(kLeastListWidth);
    channels->setMaximumWidth(kListWidth);
    channels->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    channels->setFocusPolicy(Qt::NoFocus);
    time->setFixedSize(kTimeSize);

    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    grid->addWidget(left, 0, 0);
    grid->addWidget(middle, 1, 0, 1, -1);
    grid->addWidget(right, 0, 2);
    grid->setColumnStretch(1, 1);
    QWidget *all = NewEffectPane(grid);
    all->setMinimumWidth(1);  // a tool bar hides what claims not to fit
    AddStretching(all);

    connect(dmxOutput, &CDmxOutputButton::refreshed, this, [this](bool isOn) { SetWarning(!isOn); });
}

void CEffectToolBar::ShowTools(const EffectTools &shown) {
    for (size_t i = 0; i < tools.size(); ++i) {
        const auto state = std::find_if(shown.begin(), shown.end(),
                                        [i](const EffectToolState &one) { return one.tool == EffectTool(i); });
        tools[i]->setVisible(state != shown.end());
        if (state != shown.end()) {
            tools[i]->setChecked(state->checked);
            tools[i]->setEnabled(state->enabled);
            tools[i]->SetIcon(state->icon ? state->icon : kLooks[i].icon);
        }
    }
    Arrange();
}

void CEffectToolBar::resizeEvent(QResizeEvent *event) {
    CSkinToolBar::resizeEvent(event);
    Arrange();
}

void CEffectToolBar::Arrange() {
    const int needed =
        left->sizeHint().width() + middle->minimumSizeHint().width() + right->sizeHint().width() + kBarMargins;
    const bool fits = needed <= width();
    if (fits != (grid->itemAtPosition(0, 1) != nullptr)) {
        grid->removeWidget(middle);
        fits ? grid->addWidget(middle, 0, 1) : grid->addWidget(middle, 1, 0, 1, -1);
    }
    setMinimumHeight(grid->sizeHint().height());  // the bar itself learns of a second row too late
}
