/*
 * Lets the user set the first and last address of one area as universe and channel numbers, under
 * a coloured title bar. The edits count from 1, while the signals and ShowRange use a single
 * running address from 0, so the panel converts in both directions. A change in an edit only emits
 * the address it now stands for. The owner decides what becomes of it and answers with ShowRange.
 */
#include "tarvik/windows/standalone/areas/sa_area_wnd.h"

#include "common/base/universe.h"
#include "common/widgets/form.h"
#include "common/widgets/frame.h"
#include "common/widgets/numbers/step_number.h"
#include "common/windows/standalone/sa_scenes.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/areas/sa_areas_ctrl.h"

namespace {

constexpr QSize kLeastSize(240, 100);
constexpr int kTitleHeight = 20, kMargin = 10, kEditWidth = 70;
constexpr int kUniverses = 2;

CStepNumberEdit *NewNumber(int highest) {
    StepNumberLook look;
    look.plusAtLeft = look.wraps = false;
    look.buttonsAlwaysReport = true;
    auto *edit = new CStepNumberEdit(1, highest, look, true);
    edit->setFixedWidth(kEditWidth);
    return edit;
}

}  // namespace

CSaAreaWnd::CSaAreaWnd(int shownArea, bool isLast) : area(shownArea) {
    setObjectName(SaAreaName(area));
    setMinimumSize(kLeastSize);
    auto *row = new QHBoxLayout(this);
    // The extra space at the top keeps the edits clear of the title bar that paintEvent draws
    // there.
    row->setContentsMargins(kMargin, kTitleHeight + kMargin, kMargin, kMargin);
    from = AddAddress(true, area == 0);
    row->addStretch(1);
    to = AddAddress(false, isLast);
}

CSaAreaWnd::Address CSaAreaWnd::AddAddress(bool isFirst, bool isFixed) {
    const Address address{NewNumber(kUniverses), NewNumber(kUniverseChannels)};
    auto *grid = new QGridLayout;
    grid->addWidget(Form::Label(isFirst ? Text::FirstDmxAddress : Text::LastDmxAddress), 0, 0, 1, 2);
    Form::AddRow(grid, "U", address.universe);
    Form::AddRow(grid, "@", address.channel);
    // The cast relies on the QHBoxLayout that the constructor installs, so no address can be added
    // before that.
    static_cast<QHBoxLayout *>(layout())->addLayout(grid);
    for (CStepNumberEdit *edit : {address.universe, address.channel}) {
        edit->setDisabled(isFixed);
        connect(edit, &CStepNumberEdit::valueChanged, this, [this, address, isFirst] {
            // Either edit changes the whole address, so both are read each time: universe 2 with
            // channel 1 gives 1 * 512 + 0 = 512.
            const int chosen = (address.universe->GetValue() - 1) * kUniverseChannels + address.channel->GetValue() - 1;
            emit(isFirst ? firstChanged(chosen) : lastChanged(chosen));
        });
    }
    return address;
}

void CSaAreaWnd::ShowRange(int first, int last) {
    for (const auto &[address, value] : {std::pair(from, first), std::pair(to, last)}) {
        // The reverse of the sum in AddAddress: 600 is shown as universe 2, channel 89.
        address.universe->SetValue(value / kUniverseChannels + 1, false);
        address.channel->SetValue(value % kUniverseChannels + 1, false);
    }
}

void CSaAreaWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QColor frame = CSkinManager::Color(SkinColor::Frame);
    const QRect title(0, 0, width(), kTitleHeight);
    DrawFrame(painter, rect(), frame);
    DrawBox(painter, title, SaAreaColor(area), frame);
    painter.setPen(Qt::black);
    painter.drawText(title, Qt::AlignCenter, SaAreaName(area));
}
