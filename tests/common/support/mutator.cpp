/*
 * Damages valid XML, JSON and raw bytes by chance, and drives tests with the results. Each choice
 * draws from the one generator of the mutator, so an added, dropped or reordered draw changes what
 * every later choice of a seed yields. Xml works on lines and hands them to ChangeElement or
 * ChangeAttribute, Json descends through Changed, and both now and then pass their text on to
 * Bytes. TryMutants makes a new mutator for each seed, so a mutant doesn't depend on those before
 * it.
 */
#include "tests/common/support/mutator.h"

#include <gtest/gtest.h>

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

constexpr int kMostChanges = 4, kHeadBytes = 32, kLongestTail = 900;
constexpr const char *kEdges[] = {"-1",    "0",     "1",       "2",          "4",           "127",        "255",
                                  "256",   "511",   "512",     "1000",       "32767",       "-32768",     "65535",
                                  "65536", "-1000", "1000000", "2147483647", "-2147483648", "99999999999"};
constexpr const char *kTexts[] = {"", "x", "-1|", "1|2|3", "1;2;3;4", "|||||", "nan", "1e39", "%1%n", "\xE2\x80\xAE"};

bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

/// Where each of them begins, and its length.
std::vector<std::pair<int, int>> NumbersOf(const QByteArray &text) {
    // A minus counts like a digit: "12|-5" gives (0, 2) and (3, 2), but "3-4" is a single run of
    // three.
    std::vector<std::pair<int, int>> numbers;
    for (int at = 0; at < text.size(); ++at) {
        const int start = at;
        while (at < text.size() && (IsDigit(text[at]) || text[at] == '-')) {
            at++;
        }
        if (at > start) {
            numbers.emplace_back(start, at - start);
        }
    }
    return numbers;
}

/// The number of lines of the element that begins there; 0 for a closing tag.
int LinesOfElement(const QByteArrayList &lines, int first) {
    // An opening tag adds one, a closing tag takes one away, and a tag that ends with "/>" is
    // complete in its own line. An element that is never closed also gives 0, and ChangeElement
    // then leaves the lines as they were. A closing tag is recognised only at the very start of
    // its line.
    int depth = 0, at = first;
    do {
        depth += lines[at].startsWith("</") ? -1 : lines[at].endsWith("/>") ? 0 : 1;
    } while (++at < lines.size() && depth > 0);
    return depth == 0 ? at - first : 0;
}

}  // namespace

QByteArray CMutator::Number(const QByteArray &old) {
    switch (Below(4)) {
        case 0:
            return QByteArray::number(Below(40));  // another kind, another index
        case 1:
            // Wide enough that 2147483647 + 2 doesn't overflow. What isn't an int counts as 0 and
            // gives -2 to 2.
            return QByteArray::number(qint64(old.toInt()) + Below(5) - 2);
        default:
            return OneOf(kEdges);
    }
}

void CMutator::ChangeAttribute(QByteArray &tag) {
    QByteArrayList parts = tag.split('"');  // names and values by turns
    if (parts.size() < 3) {
        return;
    }
    // Values have the odd places: <a b="1" c="2"/> splits into five parts, so this picks 1 or 3.
    const int at = 1 + 2 * Below(parts.size() / 2);
    const auto numbers = NumbersOf(parts[at]);
    const int way = Below(10);
    if (way == 0) {
        // Goes in before the equals sign, so b= becomes bGone= and a reader no longer finds the
        // attribute.
        parts[at - 1].insert(parts[at - 1].size() - 1, "Gone");
    } else if (way == 1 || numbers.empty()) {
        // Zero repeats empty the value, 19 are the most.
        parts[at] = Below(2) ? QByteArray(OneOf(kTexts)) : parts[at].repeated(Below(20));
    } else {
        const auto [start, length] = OneOf(numbers);
        parts[at].replace(start, length, Number(parts[at].mid(start, length)));
    }
    tag = parts.join('"');
}

/// Removes it, doubles it, or puts a copy elsewhere.
void CMutator::ChangeElement(QByteArrayList &lines, int first) {
    const QByteArrayList element = lines.mid(first, LinesOfElement(lines, first));
    const int way = Below(3);
    if (way == 0) {
        lines.erase(lines.begin() + first, lines.begin() + first + element.size());
        return;
    }
    // Way 1 puts the copy directly before the element. Otherwise it lands anywhere between the
    // first and the last line, so the outermost tags still enclose it.
    const int to = way == 1 ? first : 1 + Below(lines.size() - 1);
    lines = lines.mid(0, to) + element + lines.mid(to);
}

QByteArray CMutator::Xml(const QByteArray &xml) {
    QByteArrayList lines = xml.trimmed().split('\n');
    // A few places near each other, since faults often need two values of one record.
    for (int places = 1 + Below(kMostChanges); places > 0; places--) {
        const int near = Below(lines.size());
        // An element may have been removed in the round before, so the size is checked each time;
        // with fewer than three lines the clamp below would have no valid range.
        for (int changes = 1 + Below(kMostChanges); changes > 0 && lines.size() > 2; changes--) {
            // The first and the last line are never picked, which keeps the outermost element.
            const int at = std::clamp(near + Below(3), 1, lines.size() - 2);
            Below(8) == 0 ? ChangeElement(lines, at) : ChangeAttribute(lines[at]);
        }
    }
    QByteArray text = lines.join('\n');
    if (Below(10) == 0) {
        text[Below(text.size())] = char(Below(256));
    }
    // Compressing first lets the damage hit the packed data instead of the tags.
    return Below(50) == 0 ? Bytes(Below(2) ? qCompress(text) : text) : text;
}

// Follows one random path down and rebuilds the containers on its way back. At each level there is
// one chance in twelve that the whole value is replaced by one of another type instead.
QJsonValue CMutator::Changed(const QJsonValue &value) {
    const bool goesDeeper = Below(12) != 0, removes = Below(10) == 0;
    if (QJsonObject object = value.toObject(); goesDeeper && !object.isEmpty()) {
        // Without its kind a message is dropped at once, so that stays more often.
        QString key = OneOf(object.keys());
        key = key == "typ" ? OneOf(object.keys()) : key;
        // Inserting an undefined value removes the member.
        object.insert(key, removes ? QJsonValue(QJsonValue::Undefined) : Changed(object.value(key)));
        return object;
    }
    if (QJsonArray array = value.toArray(); goesDeeper && !array.isEmpty()) {
        const int at = Below(array.size());
        const QJsonValue entry = Changed(array.at(at));
        // In half of the cases the old entry goes and the changed one takes a random place;
        // otherwise the old one stays too, and the array grows by one.
        if (Below(2) == 0) {
            array.removeAt(at);
        }
        array.insert(Below(array.size() + 1), entry);
        return array;
    }
    if (value.isBool() && goesDeeper) {
        return !value.toBool();
    }
    if (value.isString() && goesDeeper) {
        return Below(2) ? QString(OneOf(kTexts)) : value.toString().repeated(Below(20)).left(kLongestTail);
    }
    // Numbers, null and empty containers get here as well as whatever is to be replaced. For
    // Number, all but whole numbers count as 0.
    const QJsonValue others[] = {{}, true, 1e300, -0.5, OneOf(kTexts), QJsonArray{value, value}, QJsonObject()};
    return goesDeeper ? QJsonValue(Number(QByteArray::number(value.toInt())).toDouble()) : OneOf(others);
}

QByteArray CMutator::Json(const QByteArray &json) {
    QJsonValue message = QJsonDocument::fromJson(json).object();
    for (int changes = 1 + Below(kMostChanges); changes > 0; changes--) {
        message = Changed(message);
    }
    // If the message itself was replaced by something that isn't an object, this writes an empty
    // object.
    const QByteArray text =
        QJsonDocument(message.toObject()).toJson(Below(8) == 0 ? QJsonDocument::Indented : QJsonDocument::Compact);
    return Below(10) == 0 ? Bytes(text) : text;
}

QByteArray CMutator::Bytes(QByteArray bytes) {
    constexpr int kEdgeBytes[] = {0, 1, 2, 0x7F, 0x80, 0xFF};
    for (int changes = 1 + Below(kMostChanges); changes > 0 && !bytes.isEmpty(); changes--) {
        // Half of the places lie in the first 32 bytes, the others anywhere.
        const int at = Below(Below(2) ? std::min(bytes.size(), kHeadBytes) : bytes.size());
        switch (Below(10)) {
            case 0:
                // May leave nothing, which ends the loop.
                bytes.truncate(at);
                break;
            case 1:
                bytes.append(Below(kLongestTail), char(Below(256)));
                break;
            default:
                bytes[at] = char(Below(2) ? OneOf(kEdgeBytes) : Below(256));
        }
    }
    return bytes;
}

MutantRun::MutantRun(int usualCount)
    : count(qEnvironmentVariableIsSet("MUTANTS") ? qEnvironmentVariableIntValue("MUTANTS") : usualCount),
      seed(unsigned(qEnvironmentVariableIntValue("MUTANT_SEED"))) {
    // Unset or 0 means no limit in time. The limit is checked between mutants, so a slow one still
    // finishes.
    if (const int seconds = qEnvironmentVariableIntValue("MUTANT_SECONDS")) {
        end.setRemainingTime(seconds * qint64(1000));
    }
}

void TryMutants(int usualCount, const std::function<bool(CMutator &)> &tryOne) {
    const MutantRun run(usualCount);
    int tried = 0, opened = 0;
    for (; tried < run.count && !run.end.hasExpired() && !testing::Test::HasFailure(); ++tried) {
        // Counts up from the first seed, so MUTANTS=1 with the MUTANT_SEED of a failure repeats
        // just that mutant.
        const unsigned seed = run.seed + unsigned(tried);
        SCOPED_TRACE("MUTANT_SEED=" + std::to_string(seed));
        if (qEnvironmentVariableIsSet("MUTANTS")) {
            fprintf(stderr, "MUTANT_SEED=%u\n", seed);
        }
        CMutator mutator(seed);
        opened += tryOne(mutator);
    }
    printf("%d mutants, %d of them opened\n", tried, opened);
    // Guards against mutants so broken that they test little: of 7, at least 3 must open.
    EXPECT_GE(opened, tried / 2);
}
