#pragma once

#include <algorithm>
#include <memory>
#include <vector>

/// A list that owns its entries; their addresses hold until they are taken out.
template <class T>
using Owned = std::vector<std::unique_ptr<T>>;

/// The position of an entry, -1 when the list doesn't hold it.
template <class T, class U>
int IndexOf(const Owned<T> &list, const U *item) {
    const auto found =
        std::find_if(list.begin(), list.end(), [item](const auto &entry) { return entry.get() == item; });
    return found == list.end() ? -1 : int(found - list.begin());
}

/// Takes an entry out of the list and hands it over; null when the list doesn't hold it.
template <class T, class U>
std::unique_ptr<T> TakeOut(Owned<T> &list, const U *item) {
    const int index = IndexOf(list, item);
    if (index < 0)
        return nullptr;
    std::unique_ptr<T> taken = std::move(list[size_t(index)]);
    list.erase(list.begin() + index);
    return taken;
}
