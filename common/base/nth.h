#pragma once

/// The name that stands n places behind the first of a row: Nth(Text::Sunday, day).
template <class Name>
constexpr Name Nth(Name first, int n) {
    return Name(int(first) + n);
}
