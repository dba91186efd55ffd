/*
 * Builds the scrolling column of wiring options and turns the user's choices into rangeChosen and
 * zWayChosen. ShowRange and ShowZWay go the other way and set the controls from given values.
 * ShowRange also keeps the block size, from which the next choice of a first address works out how
 * many blocks fit.
 */
#include "grelmo/windows/patch/parts/wiring_panel.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QScrollBar>

#include "common/widgets/bars/title_strip.h"
#include "common/widgets/form.h"
#include "grelmo/patch/address_range.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

constexpr ZWay kZWays[] = {kZForward, kZBackward, kZSnakeForward, kZSnakeBackward};
constexpr int kButtonSize = 32;

QVBoxLayout *Centred(QWidget *buttons) {
    auto *layout = new QVBoxLayout;
    layout->setContentsMargins(10, 0, 10, 0);
    layout->setSpacing(0);
    layout->addWidget(buttons, 0, Qt::AlignHCenter);
    return layout;
}

// The list holds the numbers 1 to `count`, so `chosen` counts from 1 and its index is one less. It
// is filled anew only when its length changes.
void Fill(QComboBox &list, int count, int chosen) {
    if (list.count() != count) {
        list.clear();
        list.addItems(Form::Numbers(1, count));
    }
    list.setCurrentIndex(chosen - 1);
}

}  // namespace

CWiringPanel::CWiringPanel(int zWay)
    : firstAddress(Form::List({})),
      perUniverse(Form::List({})),
      stopsAtEndOfZ(Form::CheckBox(Text::StopWiringAtEndOfZ)),
      xyWays(NewWayButtons(kButtonSize)),
      zWays(new OLButtonsWnd({{kButtonSize, kButtonSize}, 10, 10}, this)),
      column(new QVBoxLayout(new QWidget(this))) {
    for (const ZWay way : kZWays) {
        zWays->AddButton(WayPicture(way), QStringLiteral("V%1").arg(zWays->Count() + 1));
    }
    // Comes before selChanged is connected, so the initial way is not reported as a choice.
    ShowZWay(zWay);
    zWays->SetGrid(1, zWays->Count());

    auto *options = new QGridLayout;
    options->setContentsMargins(10, 6, 10, 6);
    options->setSpacing(6);
    Form::AddRow(options, Text::FirstDmxAddress, firstAddress);
    Form::AddRow(options, Text::FixturesPerUniverse, perUniverse);
    options->addWidget(stopsAtEndOfZ, options->rowCount(), 0, 1, 2);
    column->setContentsMargins({});
    column->setSpacing(6);
    AddSection(Translate(Text::Options), options);
    // The layout is kept in a member so that a page can add its own controls below the buttons.
    AddSection("XY", xyLayout = Centred(xyWays));
    zSection = AddSection("Z", zLayout = Centred(zWays));
    column->addStretch();

    setFrameShape(QFrame::NoFrame);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWidget(column->parentWidget());
    // Must follow setWidget, which turns the filling of the widget's background on.
    widget()->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);
    FitWidth();

    // The list index is the zero-based address. With 512 channels in a universe, index 9 and
    // blocks of 3 give 503 / 3 = 167 whole blocks. blockChannels starts at 1, so the division
    // holds before ShowRange too.
    Form::OnChosen(firstAddress, this,
                   [this](int first) { emit rangeChosen(first, (kUniverseChannels - first) / blockChannels); });
    Form::OnChosen(perUniverse, this, [this](int index) { emit rangeChosen(firstAddress->currentIndex(), index + 1); });
    // Buttons were added in the order of kZWays, so a button's index is also the index of its way.
    connect(zWays, &OLButtonsWnd::selChanged, this, [this](int index) { emit zWayChosen(kZWays[index]); });
}

QWidget *CWiringPanel::AddSection(const QString &title, QLayout *content) {
    auto *section = new QWidget(this);
    QPalette colors = section->palette();
    colors.setColor(QPalette::Window, CSkinManager::Color(SkinColor::Panel));
    section->setPalette(colors);
    section->setAutoFillBackground(true);
    auto *layout = new QVBoxLayout(section);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(new CTitleWnd(title, section));
    layout->addLayout(content);
    column->addWidget(section);
    return section;
}

void CWiringPanel::FitWidth() {
    // Leaves room for the vertical scroll bar, as there is no horizontal one to reach what it
    // would cover.
    setFixedWidth(widget()->sizeHint().width() + verticalScrollBar()->sizeHint().width());
}

void CWiringPanel::ShowZWay(int way) {
    zWays->SetSelected(int(std::find(std::begin(kZWays), std::end(kZWays), way) - std::begin(kZWays)));
}

void CWiringPanel::ShowRange(const AddressRange &range) {
    blockChannels = range.channels;
    // A block must end inside the universe: with 512 channels and blocks of 3, the first address
    // can be 1 to 510.
    Fill(*firstAddress, kUniverseChannels + 1 - range.channels, range.first + 1);
    Fill(*perUniverse, range.MostPerUniverse(), range.PerUniverse());
}
