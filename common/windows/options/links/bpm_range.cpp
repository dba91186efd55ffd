/*
 * Edits the tempo range in two masked fields. Apply parses them, puts them in order, writes the
 * settings and shows the stored range again, which also replaces input that was refused.
 */
#include "common/windows/options/links/bpm_range.h"

#include <algorithm>
#include <optional>

#include "common/widgets/form.h"

namespace {

constexpr int kFieldWidth = 80;

QLineEdit *NewTempoField() {
    auto *field = new QLineEdit;
    // The backslash makes the "b" literal, as it is a mask character in Qt. The digits are
    // optional, so a field can be empty.
    field->setInputMask(QStringLiteral("000 \\bpm"));
    field->setAlignment(Qt::AlignCenter);
    field->setFixedWidth(kFieldWidth);
    return field;
}

std::optional<int> TempoOf(const QLineEdit *field) {
    bool isNumber = false;
    const int tempo = field->text().remove(QStringLiteral("bpm")).remove(' ').toInt(&isNumber);
    return isNumber ? std::optional(tempo) : std::nullopt;
}

}  // namespace

CBpmRange::CBpmRange(int &lowestBpm, int &highestBpm, int &currentBpm)
    : minBpm(lowestBpm), maxBpm(highestBpm), bpm(currentBpm), lowest(NewTempoField()), highest(NewTempoField()) {
    setLayout(Form::Row({Form::Label(Text::BpmMin), lowest, nullptr, Form::Label(Text::BpmMax), highest}));
    ShowRange();
}

void CBpmRange::ShowRange() {
    lowest->setText(QStringLiteral("%1 bpm").arg(minBpm));
    highest->setText(QStringLiteral("%1 bpm").arg(maxBpm));
}

bool CBpmRange::Apply() {
    const std::optional<int> one = TempoOf(lowest), other = TempoOf(highest);
    const std::pair before(minBpm, maxBpm);
    if (one && other && *one != *other) {
        // Entries of 180 and 60 store 60 and 180. A current tempo of 200 is then brought down to
        // 180 below.
        std::tie(minBpm, maxBpm) = std::minmax(*one, *other);
    }
    ShowRange();
    if (before == std::pair(minBpm, maxBpm)) {
        return false;
    }
    bpm = std::clamp(bpm, minBpm, maxBpm);
    return true;
}
