#pragma once

#include <algorithm>

/// Takes the matching entries out of a list. Returns whether there were any.
template <class List, class Match>
bool EraseIf(List &list, Match match) {
    const auto end = std::remove_if(list.begin(), list.end(), match);
    const bool found = end != list.end();
    list.erase(end, list.end());
    return found;
}
