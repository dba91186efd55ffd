/*
 * Builds a page with the sliders of the program at different values. A row of upright faders comes
 * first and takes the spare height, with the horizontal sliders stacked below it. Widgets are
 * created without a parent and get one when their layout is attached to the page, so the page
 * deletes them all.
 */
#include <QGridLayout>

#include "common/triggers/trigger_set.h"
#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/sliders/spin_slider.h"
#include "common/widgets/sliders/step_slider.h"
#include "pages.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/pro_slider_ctrl.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/widgets/values/tile_buttons.h"

namespace {

QWidget *MakeFaders() {
    auto *faders = new QWidget;
    auto *row = new QHBoxLayout(faders);
    for (const int value : {0, 60, 100}) {
        auto *slider = new CVWideSlider;
        slider->SetValue(value, false);
        row->addWidget(slider);
    }
    for (const int channel : {0, 1, 511, -1}) {
        auto *column = new QVBoxLayout;
        auto *slider = new CDmxSlider(channel);
        slider->SetValue(channel * 128, false);
        column->addWidget(slider);
        auto *triggers = new CSliderTriggerCtrl;
        CTriggerSet set;
        // Shows the combinations of triggers: channel 1 has MIDI only, 511 has MIDI and DMX, 0 and
        // -1 have neither.
        set.midiIn.kind = channel == 1 || channel == 511 ? CMidiTrigger::Note : CMidiTrigger::None;
        set.dmxIn.kind = channel >= 511 ? CDmxTrigger::Level : CDmxTrigger::None;
        triggers->ShowTriggers(set);
        column->addWidget(triggers);
        row->addLayout(column);
    }
    // One slider for each column colour from 0 to 7. Labels alternate, the second argument turns
    // true from 4 on, and the values climb in steps of 36 up to 7 * 36 = 252, which still fits a
    // byte.
    for (int color = 0; color < 8; ++color) {
        auto *slider = new CProSlider(color % 2 ? "Red" : "Amber", color >= 4);
        slider->SetColumnColor(CProSlider::ColumnColor(color));
        slider->SetValue(color * 36, false);
        row->addWidget(slider);
    }
    auto *pan = new CProSliderCtrl("Pan", Icon32::Edit);
    pan->Slider().SetValue(100, false);
    row->addWidget(pan);
    auto *column = new CSliderCtrl("Size", CSkinManager::Picture(Icon32::Ok), true);
    column->SetColors(CSkinManager::Color(SkinColor::ButtonTop), CSkinManager::Color(SkinColor::ButtonBottom));
    column->SetValue(128);
    row->addWidget(column);
    return faders;
}

}  // namespace

QWidget *MakeSlidersPage() {
    auto *page = new QWidget;
    page->resize(1000, 560);
    auto *layout = new QVBoxLayout(page);
    // The stretch of 1 gives the faders the height that is left over, since the widgets below are
    // added with 0.
    layout->addWidget(MakeFaders(), 1);
    auto *wide = new CHWideSlider;
    wide->SetValue(40, false);
    layout->addWidget(wide);
    // Without the range the slider stands at 30, with it at 100.
    for (const bool range : {false, true}) {
        auto *step = new CHSlider(5);
        step->SetShowRange(range);
        step->SetValue(range ? 100 : 30);
        layout->addWidget(step);
    }
    auto *plain = new CVNSlider(Qt::Horizontal);
    plain->setValue(50);
    layout->addWidget(plain);
    return page;
}
