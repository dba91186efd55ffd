/*
 * Builds a page of small number and status controls, each given a sample value where it needs one
 * to show something. A horizontal layout holds the universe controls, three columns and a progress
 * bar, while the local helper creates a widget, lays it out and hands it back for setting. The
 * page itself has no parent; its layouts make it the parent of what they hold.
 */
#include <QBoxLayout>

#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/numbers/step_number.h"
#include "common/widgets/numbers/text_progress.h"
#include "common/widgets/numbers/universe_selector.h"
#include "common/widgets/tables/table_cells.h"
#include "pages.h"
#include "tarvik/widgets/values/check_marks.h"
#include "tarvik/widgets/values/dip_switch_ctrl.h"
#include "tarvik/widgets/values/intensity_viewer.h"
#include "tarvik/widgets/values/tile_buttons.h"

namespace {

// The returned pointer is for setting values on the spot; the page deletes the widget.
template <class T, class... Arguments>
T *Add(QBoxLayout *layout, Arguments &&...arguments) {
    auto *widget = new T(std::forward<Arguments>(arguments)...);
    layout->addWidget(widget);
    return widget;
}

}  // namespace

QWidget *MakeNumbersPage() {
    auto *page = new QWidget;
    page->resize(900, 400);
    auto *columns = new QHBoxLayout(page);

    Add<CSelUniverseCtrl>(columns, false, 9, 128)->SetCurrent(3);
    Add<CSelUniverseCtrl>(columns, true, 128, 128)->SetFirst(32);

    auto *column = new QVBoxLayout;
    columns->addLayout(column);
    Add<CStepNumberEdit>(column, 1, 10, StepNumberLook(), false)->setFixedSize(100, 18);
    Add<COnOffCtrl>(column);
    Add<COnOffCtrl>(column)->SetState(true);
    Add<CVNButton>(column, "Full");
    Add<CDipSwitchCtrl>(column)->SetAddress(341);
    // 341 is 256 + 64 + 16 + 4 + 1, which takes nine bits, so this switch repeats the address
    // above with the ninth bit turned on.
    auto *nineBits = Add<CDipSwitchCtrl>(column);
    nineBits->SetAddress(341);
    nineBits->SetNineBit(true);
    column->addStretch();

    column = new QVBoxLayout;
    columns->addLayout(column);
    // The first pass gives three meters at level 0 without a threshold, the second three at 0.7,
    // above their threshold of 0.5.
    for (const bool threshold : {false, true}) {
        for (const auto style : {CSoundLevelCtrl::Wide, CSoundLevelCtrl::ToolBar, CSoundLevelCtrl::Tall}) {
            auto *meter = Add<CSoundLevelCtrl>(column, style);
            meter->SetLevel(threshold ? 0.7 : 0);
            meter->SetThreshold(0.5, threshold);
        }
    }
    Add<CBeatFrequencyCtrl>(column)->SetFrequency(128);
    Add<CBeatViewerCtrl>(column);
    Add<CBeatViewerCtrl>(column)->Flash();
    column->addStretch();

    column = new QVBoxLayout;
    columns->addLayout(column);
    for (const int intensity : {1, 5, 10}) {
        Add<CIntensityViewer>(column)->SetIntensity(intensity);
    }
    for (QWidget *mark : QList<QWidget *>{new CStartCheckBox(true), new CStopCheckBox(true)}) {
        mark->setFixedSize(40, 18);
        column->addWidget(mark);
    }
    Add<CTableCheckBox>(column, new QCheckBox);
    column->addStretch();

    // With a window flag left on, a child opens as a window of its own, so the flags are reset
    // before the layout takes it.
    auto *progress = new CTextProgressBarWnd(page);
    progress->setWindowFlags(Qt::Widget);
    progress->SetProgress(3, 4, "Version 2 (3 of 4 MB)");
    columns->addWidget(progress);
    return page;
}
