/*
 * Adds to the XML cursor of CVNFile the steps that the sections of a project file share: walking
 * into children and lists, and storing fractions as whole hundredths. Attributes go to the element
 * under the cursor, so the walking helpers remember where they began and return there. AddList is
 * different: it stays on the new list.
 */
#include "grelmo/project/file/project_xml.h"

#include <algorithm>
#include <cmath>

#include "common/profiles/profile_policy.h"

CProjectXml::CProjectXml(const CMatrixLayout &layout) : CVNFile(kMapperProfiles.fileVersion), layout(&layout) {}

ElementRef CProjectXml::AddList(ElementRef parent, std::string_view name, int count) {
    const ElementRef list = AddElement(parent, name);
    WriteInt("VNNumber", count);
    return list;
}

void CProjectXml::WriteEffectList(std::string_view list, std::string_view item, int count,
                                  const std::function<void(int)> &write) {
    const ElementRef owner = CurrentElement();
    const ElementRef parent = AddElement(list);
    // Written before the items, as adding one moves the cursor off the list. A count of 0 still
    // leaves a list with its number.
    WriteInt("VNENum", count);
    for (int index = 0; index < count; ++index) {
        AddElement(parent, item);
        write(index);
    }
    GoTo(owner);
}

void CProjectXml::ForEachIn(std::string_view list, std::string_view item, const std::function<void()> &read) {
    Within(list, [&] {
        for (bool found = SelectElement(item); found; found = SelectNext()) {
            const ElementRef element = CurrentElement();
            read();
            // SelectNext goes on from the cursor. If read() had gone deeper, the search would
            // continue among the wrong elements.
            GoTo(element);
        }
    });
}

bool CProjectXml::Within(std::string_view name, const std::function<void()> &read) {
    const ElementRef parent = CurrentElement();
    if (!SelectElement(name)) {
        return false;
    }
    read();
    GoTo(parent);
    return true;
}

void CProjectXml::WriteHundredths(std::string_view name, double value) {
    WriteInt(name, TruncateScaled(value, 100));
}

bool CProjectXml::ReadHundredths(std::string_view name, float &value, float low, float high) const {
    int hundredths = 0;
    if (!ReadInt(name, hundredths)) {
        return false;
    }
    // A stored 25 becomes 0.25. The limits themselves are allowed: with 0 to 1, 100 is taken and
    // 101 leaves the value as it was.
    const auto read = float(hundredths / 100.0);
    if (read < low || read > high) {
        return false;
    }
    value = read;
    return true;
}

void CProjectXml::Breathe() const {
    if (breathe) {
        breathe();
    }
}

int TruncateScaled(double value, int scale) {
    constexpr double kLargest = 2e9;
    constexpr double kFloatError = 2e-7;  // relative
    constexpr double kSumError = 1e-3;    // of a few floats that were added
    // A NaN would pass through the clamp, and turning it into an int is undefined.
    if (std::isnan(value)) {
        return 0;
    }
    // The limit lies just below the largest int, so the cast can't overflow.
    const double scaled = std::clamp(value * scale, -kLargest, kLargest);
    const double nearest = std::round(scaled);
    // 0.29f times 100 is about 28.9999992, near enough to 29 to count as 29, while 29.5 is cut to
    // 29 and -29.5 to -29. The allowance grows with the number; from about 2.5 million it reaches
    // one half, and everything is rounded.
    return int(std::abs(scaled - nearest) <= kSumError + std::abs(scaled) * kFloatError ? nearest : scaled);
}
