/*
 * Reads and writes show files as a tree of elements with attributes. Loading tells from the
 * content how the file is stored, undoes that and parses the text; the new tree takes the place of
 * the old one only when that worked. Saving goes the other way, in the form that the suffix asks
 * for. In between, the read and write methods act on the element `current`, which the select
 * methods and AddElement move. Data blocks are written at once or promised and made before the XML
 * is, and `roomForData` limits what the blocks of a loaded document may unpack to.
 */
#include "common/files/vn_file.h"

#include <QFile>
#include <QFileInfo>
#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "common/base/safe_file.h"
#include "common/base/texts.h"
#include "common/files/attribute_text.h"
#include "common/files/media_folder.h"

namespace {

constexpr qint64 kLargestDocument = CElementTree::kLongestText;
/// How much of a packed file LoadStart looks at first; most profiles have their properties within it.
constexpr qint64 kFirstPart = 4096;
/// What the shifted files add to every byte.
constexpr int kByteShift = 7;
constexpr char kRoot[] = "VNFile";
constexpr char kVersion[] = "Version";
/// So many missing files a notice names.
constexpr int kNamedFiles = 10;

/// A file's text and the data blocks in it may together unpack to a fixed amount and a multiple of its size: a small
/// file can't fill the memory.
constexpr qint64 kFreeRoom = 64 * 1024 * 1024;
constexpr qint64 kRoomPerByte = 64;

qint64 RoomOfFile(qint64 size) {
    return kFreeRoom + kRoomPerByte * size;
}

/// With a margin, since the blanks that make up the size may take room themselves.
int SizeForRoom(qint64 room) {
    // The padded text itself uses up one byte of room for each of its own, which leaves 63 of the
    // 64: 6300 bytes above the free amount need a size of 101. Up to the free amount the result is
    // 1 at most, and nothing is filled up.
    return int(std::clamp<qint64>((room - kFreeRoom) / (kRoomPerByte - 1) + 1, 0, kLargestDocument));
}

QByteArray Shifted(QByteArray bytes, int shift) {
    for (char &byte : bytes) {
        // Wraps around within the byte: 250 shifted by 7 is 1, and shifting that by -7 gives 250
        // again.
        byte = char(quint8(byte) + shift);
    }
    return bytes;
}

// Returns false in every case, so that a caller can end with `return Report(...)`. A null `error`
// drops the text.
bool Report(QString *error, const QString &text) {
    if (error) {
        *error = text;
    }
    return false;
}

/// The numbers of a text that are joined by "|". Returns how many parts there are, also when `numbers` holds fewer.
template <size_t N>
int SplitNumbers(std::string_view text, int (&numbers)[N]) {
    size_t count = 0;
    // With "<=" an empty last part counts too: "1|" has two parts, and an empty text has one.
    for (size_t start = 0; start <= text.size(); ++count) {
        const size_t end = std::min(text.find('|', start), text.size());
        if (count < N) {
            numbers[count] = int(TextToNumber(text.substr(start, end - start)));
        }
        start = end + 1;
    }
    return int(count);
}

/// Older files hold fractions of hundredths and powers of ten, so these aren't read as whole numbers.
float Hundredths(const QByteArray &text) {
    const double number = text.toDouble();
    return std::isfinite(number) ? float(number / 100) : 0;
}

int ToHundredths(float number) {
    // Rounded and limited as a double, since a float can't hold the largest int exactly, and
    // casting a number outside the range of int is undefined. 1.234 becomes 123.
    const double hundredths = std::round(double(number) * 100);
    return std::isfinite(hundredths) ? int(std::clamp<double>(hundredths, INT32_MIN, INT32_MAX)) : 0;
}

/// Whatever it is called: users rename files, and leave suffixes away.
ShowFileKind KindOfContent(const QByteArray &stored, const QString &path) {
    constexpr int kPackedStart = 4;  // behind the length
    constexpr char kZlib = 0x78;
    static const QByteArray start("<VNFile"), shifted = Shifted(start, kByteShift), digits = start.toHex();
    // qCompress puts four bytes of length before the zlib data. Plain XML counts as packed too;
    // LoadStart tells the two apart.
    if (stored.startsWith(start) || (stored.size() > kPackedStart && stored[kPackedStart] == kZlib)) {
        return kPackedFile;
    }
    if (stored.startsWith(shifted)) {
        return kShiftedFile;
    }
    // Hexadecimal digits may come in either case: the start is "3c564e46696c65" or the same in
    // capitals. When nothing in the content fits, the suffix decides.
    return stored.left(digits.size()).toLower() == digits ? kHexadecimalFile : GetShowFileKind(path);
}

QString CopyName(const QString &path, const char *ending) {
    // "/a/show.v2.vns" with "cp" gives "/a/show.v2_cp.vns". One arg() call fills in all the parts,
    // so a "%1" within a file name isn't replaced in its turn.
    const QFileInfo file(path);
    return QStringLiteral("%1/%2_%3.%4")
        .arg(file.path(), file.completeBaseName(), QLatin1String(ending), file.suffix());
}

}  // namespace

// Save relies on this alone; loading asks it only when the content doesn't show the form.
ShowFileKind GetShowFileKind(const QString &path) {
    const QString suffix = QFileInfo(path).suffix().toLower();
    if (suffix == QLatin1String("vns") || suffix == QLatin1String("vnp")) {
        return kShiftedFile;
    }
    if (suffix == QLatin1String("ol1") || suffix == QLatin1String("olp")) {
        return kHexadecimalFile;
    }
    return kPackedFile;
}

CVNFile::CVNFile(const QString &version) : version(version) {}

void CVNFile::NewDocument() {
    StartDocument(kRoot, version);
}

void CVNFile::NewPatch3DDocument() {
    StartDocument("Patch3D", QStringLiteral("1.0"));
}

void CVNFile::StartDocument(std::string_view root, const QString &rootVersion) {
    tree.Clear();
    lateData.clear();
    // These refer to elements of the tree that was just cleared, and so does the promised data.
    marked = trigger = artNodes = panTiltPositions = panTiltPosition = {};
    dataBytes = 0;
    roomForData = kLargestDocument;
    // WriteString writes to `current`, so the root has to be selected before its version is set.
    current = tree.Append({}, root);
    WriteString(kVersion, rootVersion);
}

bool CVNFile::Load(const QString &path, QString *error) {
    return LoadStart(path, {}, error);
}

bool CVNFile::LoadStart(const QString &path, std::string_view last, QString *error) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        return Report(error, QStringLiteral("File not found!"));
    }
    // Twice the limit, because the hexadecimal form takes two characters for each byte.
    if (file.isSequential() || file.size() > kLargestDocument * 2) {
        return Report(error, QStringLiteral("Bad file format."));
    }
    const QByteArray stored = file.readAll();
    file.close();
    // LocateMedia searches here when the media paths are read later, and collects what is missing
    // for this file alone.
    folder = QFileInfo(path).absolutePath();
    missingMedia.clear();
    // Measured by the stored size, before anything is unpacked: a file of 1 MiB gets 64 + 64 = 128
    // MiB.
    const qint64 room = RoomOfFile(stored.size());
    switch (KindOfContent(stored, path)) {
        case kShiftedFile:
            return Parse(Shifted(stored, -kByteShift), last, room, error);
        case kHexadecimalFile:
            return Parse(QByteArray::fromHex(stored), last, room, error);
        case kPackedFile:
            break;
    }
    if (stored.startsWith("<VNFile")) {
        return Parse(stored, last, room, error);
    }
    // An empty `last` asks for the whole document. Otherwise the first part is tried without an
    // error text, since a failure may just mean that it was too short; the whole file is then
    // unpacked below.
    if (!last.empty()) {
        const std::optional<QByteArray> start = UnpackStart(stored, kFirstPart);
        if (start && Parse(*start, last, room, nullptr)) {
            return true;
        }
    }
    // When unpacking fails, Parse gets an empty text and reports the error.
    return Parse(Unpack(stored, std::min(room, kLargestDocument)).value_or(QByteArray()), last, room, error);
}

bool CVNFile::LoadXml(const QByteArray &xml, QString *error) {
    return Parse(xml, {}, RoomOfFile(xml.size()), error);
}

bool CVNFile::Parse(const QByteArray &xml, std::string_view last, qint64 room, QString *error) {
    // Read into a tree of its own, so that a file with errors leaves the present document as it
    // was.
    CElementTree loaded;
    QString problem;
    if (!loaded.Read(xml, last, problem)) {
        return Report(error, problem);
    }
    if (loaded.Name(loaded.Root()) != kRoot) {
        return Report(error, QStringLiteral("Bad file format."));
    }
    tree = std::move(loaded);
    lateData.clear();
    // Handles into the old tree would point to the wrong elements, or to none, in the new one.
    marked = trigger = artNodes = panTiltPositions = panTiltPosition = {};
    current = tree.Root();
    dataBytes = 0;
    // The text has used its share of the room, and the data blocks get the rest: 128 MiB of room
    // and a text of 20 MiB leave 108 MiB.
    roomForData = room - xml.size();
    return true;
}

bool CVNFile::Save(const QString &path, bool compress, QString *error) const {
    // Has to come before the size is worked out below: it makes the promised data as well, and
    // `dataBytes` is complete only then.
    const QByteArray xml = GetXml(1);
    if (xml.isEmpty()) {
        return Report(error, QStringLiteral("\"%1\" could not be written:\nThe content is too large.").arg(path));
    }
    // What packs extremely well is filled up with blanks, to a size that gives it the room to be opened again.
    const auto filled = [least = SizeForRoom(xml.size() + dataBytes)](const QByteArray &bytes) {
        // Adds at the end and leaves longer content as it is.
        return bytes.leftJustified(least, ' ');
    };
    switch (GetShowFileKind(path)) {
        case kShiftedFile:
            // Filled up before the bytes are shifted or turned into digits, so that the filling is
            // blanks again once that is undone.
            return ReplaceFile(path, Shifted(filled(xml), kByteShift), error);
        case kHexadecimalFile:
            return ReplaceFile(path, filled(xml).toHex(), error);
        case kPackedFile:
            break;
    }
    return ReplaceFile(path, filled(compress ? qCompress(xml) : xml), error);
}

void CVNFile::MakeLateData(const std::function<void()> &breathe) const {
    // The list is emptied before the first block is made, so each promise is kept once and a later
    // GetXml finds nothing left to do. A caller with something to do between the blocks calls this
    // before GetXml.
    for (const LateData &late : std::exchange(lateData, {})) {
        const QByteArray data = late.make();
        dataBytes += data.size();
        // Goes to the element noted with the promise, since `current` may have moved on.
        tree.SetValue(late.element, late.name, TextOf(CompressToText(data)));
        breathe();
    }
}

QByteArray CVNFile::GetXml(int indentation) const {
    MakeLateData([] {});
    return tree.Write(indentation);
}

QString CVNFile::DocumentVersion() const {
    const std::string_view text = tree.Value(tree.Root(), kVersion).value_or(std::string_view());
    return QString::fromUtf8(text.data(), int(text.size()));
}

bool CVNFile::IsOldForm() const {
    // Decides how ReadData and TextToData take the data blocks. A document without a version isn't
    // of the old form.
    return tree.Value(tree.Root(), kVersion) == std::string_view("1.0");
}

// ".." goes up to the parent. An index of -1 means the same as 0, and a smaller one fails. After a
// failure the selection is where it was, so a caller must look at the result before reading on.
bool CVNFile::SelectElement(std::string_view name, int index) {
    if (name == "..") {
        return GoTo(tree.Parent(current));
    }
    return index >= -1 && GoTo(tree.Child(current, name, std::max(0, index)));
}

bool CVNFile::SelectNext() {
    return GoTo(tree.Next(current));
}

bool CVNFile::GoTo(ElementRef element) {
    // An empty handle stands for an element that doesn't exist.
    if (!element) {
        return false;
    }
    current = element;
    return true;
}

QString CVNFile::ElementName() const {
    const std::string_view name = tree.Name(current);
    return QString::fromUtf8(name.data(), int(name.size()));
}

ElementRef CVNFile::AddElement(ElementRef parent, std::string_view name) {
    // Without a parent the element goes below the root, not below `current`. It is selected at
    // once, so the writes that follow go to it.
    current = tree.Append(parent ? parent : tree.Root(), name);
    return current;
}

bool CVNFile::HasAttribute(std::string_view name) const {
    return tree.Value(current, name).has_value();
}

void CVNFile::WriteText(std::string_view name, const QByteArray &text) {
    tree.SetValue(current, name, TextOf(text));
}

void CVNFile::WriteNumber(std::string_view name, qint64 value) {
    // The longest qint64 has 20 characters with its sign, so to_chars has enough room.
    char digits[24];
    const std::to_chars_result result = std::to_chars(digits, digits + sizeof(digits), value);
    tree.SetValue(current, name, {digits, size_t(result.ptr - digits)});
}

template <typename Take>
bool CVNFile::ReadText(std::string_view name, Take take) const {
    const std::optional<std::string_view> text = tree.Value(current, name);
    // Without the attribute `take` isn't called, so the caller's value stays: a default set before
    // reading survives in files that lack it.
    if (!text) {
        return false;
    }
    take(*text);
    return true;
}

template <typename Number>
bool CVNFile::ReadNumber(std::string_view name, Number &value) const {
    return ReadText(name, [&value](std::string_view text) {
        value = Number(TextToNumber(text, std::numeric_limits<Number>::lowest(), std::numeric_limits<Number>::max()));
    });
}

void CVNFile::WriteString(std::string_view name, const QString &value) {
    // XML can't hold U+0000, not even as a character reference.
    WriteText(name, QString(value).remove(QChar(0)).toUtf8());
}

bool CVNFile::ReadString(std::string_view name, QString &value) const {
    return ReadText(name,
                    [&value](std::string_view text) { value = QString::fromUtf8(text.data(), int(text.size())); });
}

bool CVNFile::ReadMediaPath(std::string_view name, QString &path, bool isUsed) {
    if (!ReadString(name, path)) {
        return false;
    }
    path = LocateMedia(path, isUsed);
    return true;
}

QString CVNFile::LocateMedia(const QString &path, bool isUsed) {
    // An empty path means that no file was chosen, so it is neither searched for nor reported.
    const QString found = path.isEmpty() ? QString() : FindMediaFile(path, folder);
    if (!found.isEmpty()) {
        return found;
    }
    // Files that aren't in use are left out of the notice, and one that several elements name is
    // listed once.
    if (isUsed && !path.isEmpty() && !missingMedia.contains(path)) {
        missingMedia.append(path);
    }
    // The stored path is kept when the file isn't found, so saving doesn't lose the name.
    return path;
}

QString CVNFile::MissingMediaNotice() const {
    if (missingMedia.isEmpty()) {
        return {};
    }
    QStringList lines{Translate(Text::FilesNotFound)};
    lines += missingMedia.mid(0, kNamedFiles);
    if (missingMedia.size() > kNamedFiles) {
        // The number is that of all missing files, not of those left out: with 12 of them, ten
        // names and "... (12)" are shown.
        lines.append(QStringLiteral("... (%1)").arg(missingMedia.size()));
    }
    lines.append(Translate(Text::PutFilesBesideProject));
    return lines.join('\n');
}

void CVNFile::WriteBool(std::string_view name, bool value) {
    tree.SetValue(current, name, value ? "1" : "0");
}

bool CVNFile::ReadBool(std::string_view name, bool &value) const {
    // Any number but 0 is true, unlike ToFlag of the settings files, where 1 alone counts.
    return ReadText(name, [&value](std::string_view text) { value = TextToNumber(text) != 0; });
}

void CVNFile::WriteByte(std::string_view name, quint8 value) {
    WriteNumber(name, value);
}

bool CVNFile::ReadByte(std::string_view name, quint8 &value) const {
    // Keeps the low eight bits: 257 reads as 1.
    return ReadText(name, [&value](std::string_view text) { value = quint8(TextToNumber(text)); });
}

void CVNFile::WriteInt(std::string_view name, int value) {
    WriteNumber(name, value);
}

bool CVNFile::ReadInt(std::string_view name, int &value) const {
    return ReadNumber(name, value);
}

void CVNFile::WriteInt16(std::string_view name, qint16 value) {
    WriteNumber(name, value);
}

bool CVNFile::ReadInt16(std::string_view name, qint16 &value) const {
    return ReadNumber(name, value);
}

void CVNFile::WriteUInt16(std::string_view name, quint16 value) {
    WriteNumber(name, value);
}

bool CVNFile::ReadUInt16(std::string_view name, quint16 &value) const {
    return ReadNumber(name, value);
}

void CVNFile::WriteColor(std::string_view name, const QColor &value) {
    WriteNumber(name, ColorToInt(value));
}

bool CVNFile::ReadColor(std::string_view name, QColor &value) const {
    return ReadText(name, [&value](std::string_view text) {
        int parts[3] = {};
        // There are two forms: "255|128|0" for red, green and blue, and the single number that
        // WriteColor writes. Fewer than three parts are taken as the single number.
        if (SplitNumbers(text, parts) < 3) {
            value = IntToColor(int(TextToNumber(text)));
            return;
        }
        const bool valid = std::all_of(parts, parts + 3, [](int part) { return part >= 0 && part <= 255; });
        // A part outside 0 to 255 makes the whole colour invalid.
        value = valid ? QColor(parts[0], parts[1], parts[2]) : QColor();
    });
}

void CVNFile::WriteRect(std::string_view name, const QRect &value) {
    WriteText(name, IntListToText({value.left(), value.top(), value.width(), value.height()}));
}

bool CVNFile::ReadRect(std::string_view name, QRect &value) const {
    int parts[4] = {};
    // Stays 0 when the attribute is missing, so that case ends like a wrong number of parts:
    // false, with `value` unchanged.
    int count = 0;
    ReadText(name, [&](std::string_view text) { count = SplitNumbers(text, parts); });
    const std::optional<QRect> rect = count == 4 ? StoredRect(parts[0], parts[1], parts[2], parts[3]) : std::nullopt;
    value = rect.value_or(value);
    return rect.has_value();
}

void CVNFile::WritePoint3D(std::string_view name, const QVector3D &value) {
    // Stored in whole hundredths: 1.5 is written as 150, and finer fractions are rounded.
    WriteText(name, IntListToText({ToHundredths(value.x()), ToHundredths(value.y()), ToHundredths(value.z())}));
}

bool CVNFile::ReadPoint3D(std::string_view name, QVector3D &value) const {
    QList<QByteArray> parts;
    ReadText(name, [&parts](std::string_view text) { parts = QByteArray(text.data(), int(text.size())).split('|'); });
    // Catches a missing attribute too, which leaves the list empty.
    if (parts.size() != 3) {
        return false;
    }
    value = {Hundredths(parts[0]), Hundredths(parts[1]), Hundredths(parts[2])};
    return true;
}

void CVNFile::WriteByteValues(std::string_view name, const quint8 *values, int count) {
    QVector<int> numbers(count);
    std::copy(values, values + count, numbers.begin());
    WriteText(name, IntListToText(numbers));
}

bool CVNFile::ReadByteValues(std::string_view name, quint8 *values, int count) const {
    return ReadText(name, [&](std::string_view text) {
        int parts[6] = {};
        const int found = SplitNumbers(text, parts);
        for (int i = 0; i < count; ++i) {
            // Four or six numbers are the known forms; with any other count all values become 0.
            // When four are found and six asked for, the last two are 0.
            values[i] = (found == 4 || found == 6) && i < found ? quint8(parts[i]) : 0;
        }
    });
}

void CVNFile::WriteIntList(std::string_view name, const QVector<int> &list) {
    WriteText(name, IntListToText(list));
}

bool CVNFile::ReadIntList(std::string_view name, QVector<int> &list) const {
    return ReadText(name, [&list](std::string_view text) { list = TextToIntList(text); });
}

void CVNFile::WriteDecimalBytes(std::string_view name, const QByteArray &bytes) {
    WriteText(name, BytesToDecimalText(bytes));
}

bool CVNFile::ReadDecimalBytes(std::string_view name, QByteArray &bytes) const {
    return ReadText(name, [&bytes](std::string_view text) { bytes = DecimalTextToBytes(text); });
}

void CVNFile::WriteFlags(std::string_view name, const quint8 *flags, int count) {
    WriteText(name, FlagsToBitString(flags, count));
}

bool CVNFile::ReadFlags(std::string_view name, quint8 *flags, int count) const {
    return ReadText(name, [=](std::string_view text) { BitStringToFlags(text, flags, count); });
}

void CVNFile::WriteFlags(std::string_view name, const QVector<bool> &flags) {
    WriteText(name, BoolListToBitString(flags));
}

bool CVNFile::ReadFlags(std::string_view name, QVector<bool> &flags) const {
    return ReadText(name, [&flags](std::string_view text) { flags = BitStringToBoolList(text); });
}

void CVNFile::WriteData(std::string_view name, const QByteArray &data) {
    // Counts the size before packing, as that is the room the block needs when it is opened again.
    dataBytes += data.size();
    WriteText(name, CompressToText(data));
}

void CVNFile::WriteData(std::string_view name, std::function<QByteArray()> make) {
    WriteText(name, {});  // its place among the others
    // `make` runs in MakeLateData, so whatever it refers to must live until then. The element is
    // noted because the selection moves on.
    lateData.push_back({current, std::string(name), std::move(make)});
}

bool CVNFile::ReadData(std::string_view name, QByteArray &data) const {
    return ReadText(name, [&](std::string_view text) {
        // The old form keeps the packed bytes as characters, the newer one as hexadecimal digits.
        data = IsOldForm() ? TextToData(QString::fromUtf8(text.data(), int(text.size()))) : UnpackData(HexToData(text));
    });
}

QByteArray CVNFile::TextToData(const QString &text) const {
    if (!IsOldForm()) {
        return UnpackData(HexToData(TextOf(text.toLatin1())));
    }
    QByteArray packed;
    packed.reserve(text.size() * 2);
    for (const QChar unit : text) {
        // Each UTF-16 unit carries two packed bytes, the low one first: U+4241 gives "A" and then
        // "B".
        packed.append(char(unit.cell()));
        packed.append(char(unit.row()));
    }
    return UnpackData(packed);
}

QByteArray CVNFile::UnpackData(const QByteArray &packed) const {
    // Blocks share the room that the document has left: after one of 60 MiB, 100 MiB have become
    // 40. A block that is read twice counts twice, and once nothing is left the limit is 0.
    const qint64 limit = std::clamp<qint64>(roomForData, 0, kLargestDocument);
    const std::optional<QByteArray> data = Unpack(packed, limit);
    // A block that fails has cost its time all the same.
    roomForData -= data ? data->size() : std::min(limit, kHighestPackRatio * packed.size());
    // To the caller a block that can't be unpacked looks like an empty one.
    return data.value_or(QByteArray());
}

bool CompressFile(const QString &path) {
    QFile file(path);
    // The original stays; "show.vns" gets a packed copy "show_cp.vns" beside it.
    return file.open(QIODevice::ReadOnly) && ReplaceFile(CopyName(path, "cp"), qCompress(file.readAll()));
}

bool UncompressFile(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        return false;
    }
    const std::optional<QByteArray> content = Unpack(file.readAll(), kLargestDocument);
    // Nothing is written unless the whole content could be unpacked within the limit; the copy is
    // named "show_ucp.vns".
    return content && ReplaceFile(CopyName(path, "ucp"), *content);
}
