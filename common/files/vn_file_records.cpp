// The small groups of elements that several files share.
#include "common/files/vn_file.h"

namespace {

constexpr char kYear[] = "VNTYear";
constexpr char kMonth[] = "VNTMonth";
constexpr char kDay[] = "VNTDay";
constexpr char kHour[] = "VNTHour";
constexpr char kMinute[] = "VNTMin";

}  // namespace

// The element is remembered because WriteDate and WriteTime add to it wherever the cursor is. Call
// this first: while trigger is empty, their elements go below the root and the cursor stays on
// them.
void CVNFile::AddTriggerElement() {
    trigger = AddElement("VNTrigger");
}

void CVNFile::WriteDate(std::string_view name, const QDate &date) {
    AddElement(trigger, name);
    WriteInt(kYear, date.year());
    WriteInt(kMonth, date.month());
    WriteInt(kDay, date.day());
    GoTo(trigger);
}

// Seconds aren't stored, so 18:30:45 comes back as 18:30:00.
void CVNFile::WriteTime(std::string_view name, const QTime &time) {
    AddElement(trigger, name);
    WriteInt(kHour, time.hour());
    WriteInt(kMinute, time.minute());
    GoTo(trigger);
}

bool CVNFile::ReadDate(std::string_view name, QDate &date) {
    if (!SelectElement(name)) {
        return false;
    }
    // An absent part stays 0, which is no valid year, month or day, so an incomplete date is
    // refused below.
    int year = 0;
    int month = 0;
    int day = 0;
    ReadInt(kYear, year);
    ReadInt(kMonth, month);
    ReadInt(kDay, day);
    // Goes back before the check, so that a refused date leaves the cursor in place too.
    SelectElement("..");
    if (!QDate::isValid(year, month, day)) {
        return false;
    }
    date = QDate(year, month, day);
    return true;
}

bool CVNFile::ReadTime(std::string_view name, QTime &time) {
    if (!SelectElement(name)) {
        return false;
    }
    // Starts at -1, since 0 is a valid hour and minute: an hour of 7 without a minute is refused
    // and not read as 7:00.
    int hour = -1;
    int minute = -1;
    ReadInt(kHour, hour);
    ReadInt(kMinute, minute);
    SelectElement("..");
    if (!QTime::isValid(hour, minute, 0)) {
        return false;
    }
    time = QTime(hour, minute);
    return true;
}

void CVNFile::AddArtNodesElement(int count) {
    artNodes = AddElement("VNArtNodes");
    WriteInt("VNNumber", count);
}

// Added to the remembered list, since the cursor is still on the previous node after an earlier
// call and the new one would end up inside it.
void CVNFile::AddArtNodeElement(const QString &text) {
    AddElement(artNodes, "VNArtNode");
    WriteString("VNArtNodeData", text);
}

void CVNFile::AddPanTiltPositionsElement(int count) {
    panTiltPositions = AddElement("VNPanTiltPositions");
    WriteInt("VNNumber", count);
}

void CVNFile::AddPanTiltPosElement() {
    panTiltPosition = AddElement(panTiltPositions, "VNPanTiltPos");
}

// Goes into the position that was added last, and leaves the cursor on the new element for further
// attributes.
void CVNFile::AddPanTiltFixtElement(int id) {
    AddElement(panTiltPosition, "VNPanTiltFixt");
    WriteInt("VNId", id);
}

void CVNFile::AddMatrixElement(int sizeX, int sizeY) {
    AddElement("VNMatrix");
    WriteInt("VNMatrixSizeX", sizeX);
    WriteInt("VNMatrixSizeY", sizeY);
}
