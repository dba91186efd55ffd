#pragma once

#include <functional>

#include "common/files/vn_file.h"
#include "grelmo/project/forward.h"

/// A project file that is being read or written, and what its records need beside the XML.
class CProjectXml : public CVNFile {
public:
    /// Selections and step groups are read for the matrices of `layout`, which must outlive the reading.
    explicit CProjectXml(const CMatrixLayout &layout);

    /// Readers ask here and never GetProject(), which holds the old project until the new one is read whole.
    const CMatrixLayout &Layout() const { return *layout; }

    /// Adds a child with its "VNNumber" to `parent`, or to the root for the empty one, and goes there.
    ElementRef AddList(ElementRef parent, std::string_view name, int count);
    /// Adds the child `list` with its "VNENum", and calls write(index) on each of so many new children `item` of it.
    /// The cursor is put back.
    void WriteEffectList(std::string_view list, std::string_view item, int count,
                         const std::function<void(int)> &write);

    /// Calls read() on each child `item` of the child `list`. The cursor is put back, wherever read() leaves it.
    void ForEachIn(std::string_view list, std::string_view item, const std::function<void()> &read);
    /// The same on the first child `name`; false when there is none.
    bool Within(std::string_view name, const std::function<void()> &read);

    /// A whole number, brought within the limits. The value stays when the attribute is absent.
    template <class Number>
    bool ReadClamped(std::string_view name, Number &value, int low, int high) const {
        int stored = 0;
        const bool present = ReadInt(name, stored);
        value = present ? Number(qBound(low, stored, high)) : value;
        return present;
    }

    void WriteHundredths(std::string_view name, double value);
    /// The value stays when the attribute is absent or lies outside the limits.
    bool ReadHundredths(std::string_view name, float &value, float low = -kFarthest, float high = kFarthest) const;

    /// Writers of long lists call it between two items: it runs a tick when one is due.
    void Breathe() const;
    std::function<void()> breathe;

    static constexpr float kFarthest = 100'000;

private:
    const CMatrixLayout *layout;
};

/// value * scale without its fraction, for numbers that files hold as hundredths or thousandths. What was read that way
/// comes out as it was, though no float is exactly 0.29.
int TruncateScaled(double value, int scale);
