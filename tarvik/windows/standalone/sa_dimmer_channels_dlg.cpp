/*
 * Edits a table of marks, one byte per channel and universe, through a clickable grid and two
 * buttons that mark whole groups of channel types. The dialog owns a working copy of the show's
 * marks, and the grid and the buttons write into that same copy, so each change needs a repaint of
 * the grid. The show's own table stays as it is until accept.
 */
#include "tarvik/windows/standalone/sa_dimmer_channels_dlg.h"

#include <QMouseEvent>

#include "common/widgets/frame.h"
#include "common/widgets/numbers/universe_selector.h"
#include "common/windows/standalone/sa_form.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kColumns = 32, kRows = 16, kCellWidth = 25, kCellHeight = 18;
constexpr int kMargin = 4;

// The values index the ground colours in paintEvent, so their order must match that array.
enum Mark : quint8 { kPlain, kDimmer, kColor };

// Goes through the patched fixtures and sets the mark on channels of the given types, overwriting
// what was there. A fixture at address 10 with a dimmer at index 2 gets its mark at address 12.
// Fixtures without a profile or mode are passed over, and so are the low bytes of 16-bit channels.
void MarkChannels(Layer &marks, const std::vector<int> &types, quint8 mark) {
    const ShowContent &content = GetShow()->Content();
    for (const auto &fixture : content.fixtures) {
        if (!fixture->profile || !fixture->profile->Mode()) {
            continue;
        }
        for (const auto &channel : *fixture->profile->Mode()) {
            const int address = fixture->Address() + channel->index;
            if (!channel->lsb && content.IsChannel(fixture->Universe(), address) &&
                std::find(types.begin(), types.end(), channel->type) != types.end()) {
                marks[size_t(fixture->Universe())][size_t(address)] = mark;
            }
        }
    }
}

}  // namespace

// Keeps a reference, so the table must outlive the widget.
CSaDimmerChannelsWnd::CSaDimmerChannelsWnd(Layer &edited) : marks(edited) {
    setFixedSize(kColumns * kCellWidth, kRows * kCellHeight);
}

void CSaDimmerChannelsWnd::SetUniverse(int universe) {
    shown = size_t(universe);
    update();
}

// Channel 33 lies in column 1 of row 1, at (25, 18). The extra pixel lets neighbouring cells share
// a border line.
QRect CSaDimmerChannelsWnd::CellRect(int channel) {
    return {channel % kColumns * kCellWidth, channel / kColumns * kCellHeight, kCellWidth + 1, kCellHeight + 1};
}

void CSaDimmerChannelsWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setFont(QFont(QStringLiteral("Arial"), 6));
    const QColor grounds[] = {CSkinManager::Color(SkinColor::PanelDark), Qt::green, Qt::red};
    const QColor lines = CSkinManager::Color(SkinColor::ThinFrame);
    for (int channel = 0; channel < kUniverseChannels; ++channel) {
        const QRect cell = CellRect(channel);
        // Limits the index to the three ground colours; a higher mark is drawn like kColor.
        const quint8 mark = std::min<quint8>(marks[shown][size_t(channel)], kColor);
        DrawBox(painter, cell, grounds[mark], lines);
        painter.setPen(mark == kPlain ? Theme().Color(Col::Text) : Qt::black);
        painter.drawText(cell, Qt::AlignCenter, QString::number(channel + 1));
    }
    DrawFrame(painter, rect(), lines);
}

void CSaDimmerChannelsWnd::mousePressEvent(QMouseEvent *event) {
    if (rect().contains(event->pos())) {
        // The reverse of CellRect: a click at (60, 40) hits row 2 and column 2, so 2 * 32 + 2 =
        // channel 66, labelled 67.
        quint8 &mark = marks[shown][size_t(event->pos().y() / kCellHeight * kColumns + event->pos().x() / kCellWidth)];
        // A colour mark is taken away as well; a second click then makes it a dimmer.
        mark = mark == kPlain ? kDimmer : kPlain;
        update();
    }
}

CSaDimmerChannelsDlg::CSaDimmerChannelsDlg(QWidget *parent)
    : QDialog(parent, Qt::Tool), marks(GetShow()->layers.saDimmerMarks), grid(new CSaDimmerChannelsWnd(marks)) {
    setWindowTitle(Translate(Text::SelectDimmerChannels));
    auto *universes = new CSelUniverseCtrl(true, GetShow()->UniverseCount(), kMaxUniverses);
    universes->setFixedHeight(grid->height());
    connect(universes, &CSelUniverseCtrl::universeChanged, grid, &CSaDimmerChannelsWnd::SetUniverse);

    using namespace ChannelType;
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->setSpacing(kMargin);
    column->addLayout(Form::Row({grid, universes}));
    column->addLayout(Form::Row({NewSelectButton(Text::SelectDimmerChannels, {Dimmer, ColorDimmer}, kDimmer),
                                 NewSelectButton(Text::SelectRgbwChannels, {Red, Green, Blue, White}, kColor)}));
    column->addWidget(SaForm::OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
}

/// It marks and clears in turn.
QWidget *CSaDimmerChannelsDlg::NewSelectButton(const Form::CCaption &text, const std::vector<int> &channelTypes,
                                               quint8 mark) {
    QPushButton *button = Form::Button(text);
    // The lambda is mutable because each button keeps its own isOn between clicks. The first click
    // marks, the second writes kPlain to the same channel types, including marks set by hand.
    connect(button, &QPushButton::clicked, this, [this, channelTypes, mark, isOn = false]() mutable {
        isOn = !isOn;
        MarkChannels(marks, channelTypes, isOn ? mark : quint8(kPlain));
        grid->update();
    });
    return button;
}

void CSaDimmerChannelsDlg::accept() {
    // Marks that were changed and changed back equal the opening state, and add no change to the
    // show.
    if (marks != opening) {
        GetShow()->patch.ChooseSaDimmerMarks(marks);
        GetDesk().state.showChanges.Add();
    }
    QDialog::accept();
}
