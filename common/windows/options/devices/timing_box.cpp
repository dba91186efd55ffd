/*
 * Offers the timing codes of a DMX signal as readable times, in four lists described by kScales.
 * Each entry shows a text and carries the first code that gives it. ShowTiming goes from code to
 * text to entry, and Timing collects the codes of the selected entries. List and scale share their
 * index, so both arrays must keep the same length and order.
 */
#include "common/windows/options/devices/timing_box.h"

#include "common/windows/options/devices/device_tab.h"

namespace {

constexpr int kLastCode = 255;
constexpr int kFirstMarkCode = 85;

/// What the codes of one part of the timing stand for. Codes that give the same text share one entry.
struct Scale {
    Text name;
    quint8 DmxTiming::*code;
    int firstCode, lastCode;
    QString (*text)(int code);  // empty for a code that isn't offered
};

// Whole-number division makes some codes equal: 0 and 1 both give 90 us, 2 gives 91 us and 255
// gives 268 us.
QString BreakText(int code) {
    return QStringLiteral("%1 us").arg(90 + 7 * code / 10);
}

// Code 85 gives 20 us, 86 gives 21 us and 255 gives 246 us.
QString MarkText(int code) {
    return QStringLiteral("%1 us").arg(20 + 133 * (code - kFirstMarkCode) / 100);
}

// Codes 0 to 7 give 25 to 39 ms in steps of 2. Above 40 ms only multiples of 5 are offered, so
// code 8 (41 ms) is empty and code 10 gives 45 ms.
QString PeriodText(int code) {
    const int ms = 25 + 2 * code;
    return ms <= 40 || ms % 5 == 0 ? QStringLiteral("%1 ms").arg(ms) : QString();
}

QString DelayText(int code) {
    return QString::number(code);
}

constexpr Scale kScales[] = {
    {Text::Break, &DmxTiming::breakCode, 0, kLastCode, BreakText},
    {Text::MarkAfterBreak, &DmxTiming::markCode, kFirstMarkCode, kLastCode, MarkText},
    {Text::Period, &DmxTiming::periodCode, 0, kLastCode, PeriodText},
    {Text::Delay, &DmxTiming::mode, 0, 2, DelayText},
};

QComboBox *NewScaleList(const Scale &scale) {
    auto *list = new QComboBox;
    QString last;
    for (int code = scale.firstCode; code <= scale.lastCode; ++code) {
        const QString text = scale.text(code);
        // Comparing with the last text is enough, because the times grow with the code and equal
        // texts are therefore neighbours.
        if (!text.isEmpty() && text != last) {
            list->addItem(text, code);
            last = text;
        }
    }
    return list;
}

}  // namespace

CTimingBox::CTimingBox() : applyButton(NewApplyButton()) {
    auto *grid = new QGridLayout;
    for (int i = 0; i < int(lists.size()); ++i) {
        QComboBox *list = lists[size_t(i)] = NewScaleList(kScales[i]);
        // Two scales share a row: the third, i = 2, goes to row 1, column 0, and the fourth to row
        // 1, column 2, each with its list one column to the right.
        const int row = i / 2, column = i % 2 * 2;
        grid->addWidget(Form::Label(kScales[i].name), row, column);
        grid->addWidget(list, row, column + 1);
        grid->setColumnStretch(column + 1, 1);
        Form::OnChosen(list, this, [this](int) { applyButton->setEnabled(Timing().has_value()); });
    }
    QPushButton *defaults = Form::Button(Text::Default);
    connect(defaults, &QPushButton::clicked, this, [this] { ShowTiming(DmxTiming()); });
    grid->addWidget(defaults, 0, 4);
    grid->addWidget(applyButton, 1, 4);
    Form::MakeGroup(this, Text::Speed, grid);
}

void CTimingBox::ShowTiming(const std::optional<DmxTiming> &timing) {
    for (size_t i = 0; i < lists.size(); ++i) {
        const Scale &scale = kScales[i];
        // The search is by text, so break code 1 selects the "90 us" entry and reads back as 0. A
        // code that isn't offered, such as period code 8, finds nothing and leaves the list blank,
        // as does a missing timing.
        lists[i]->setCurrentIndex(timing ? lists[i]->findText(scale.text((*timing).*scale.code)) : -1);
    }
    applyButton->setEnabled(Timing().has_value());
}

std::optional<DmxTiming> CTimingBox::Timing() const {
    DmxTiming timing;
    for (size_t i = 0; i < lists.size(); ++i) {
        if (lists[i]->currentIndex() < 0) {
            return std::nullopt;
        }
        timing.*kScales[i].code = quint8(lists[i]->currentData().toInt());
    }
    return timing;
}
