#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

/// An ordered list that owns its items and copies them deeply. Items keep their address while the list changes or
/// moves, so others may point to them for as long as they are in a list.
template <class Item>
class OwnedList {
public:
    OwnedList() = default;
    OwnedList(OwnedList &&) noexcept = default;
    OwnedList &operator=(OwnedList &&) noexcept = default;
    OwnedList(const OwnedList &other) { Append(other); }
    OwnedList &operator=(const OwnedList &other) {
        if (this != &other) {
            *this = OwnedList(other);
        }
        return *this;
    }

    int Count() const { return static_cast<int>(items.size()); }
    bool IsEmpty() const { return items.empty(); }
    bool IsValid(int index) const { return index >= 0 && index < Count(); }
    /// The item at the index, or null when there is none.
    Item *At(int index) const { return IsValid(index) ? items[static_cast<size_t>(index)].get() : nullptr; }
    /// The position of an item, or -1.
    int IndexOf(const Item *item) const {
        const auto found =
            std::find_if(items.begin(), items.end(), [item](const auto &own) { return own.get() == item; });
        return found == items.end() ? -1 : static_cast<int>(found - items.begin());
    }

    Item *Append(std::unique_ptr<Item> item) { return Insert(Count(), std::move(item)); }
    /// Appends a copy of every item of the other list.
    void Append(const OwnedList &other) {
        const size_t count = other.items.size();
        for (size_t i = 0; i < count; ++i) {
            items.push_back(std::make_unique<Item>(*other.items[i]));
        }
    }
    /// Inserts before the index; an index outside the list means its nearest end.
    Item *Insert(int index, std::unique_ptr<Item> item) {
        return items.insert(items.begin() + std::clamp(index, 0, Count()), std::move(item))->get();
    }
    /// Takes an item out of the list; null when there is none at the index.
    std::unique_ptr<Item> Take(int index) {
        if (!IsValid(index)) {
            return nullptr;
        }
        std::unique_ptr<Item> item = std::move(items[static_cast<size_t>(index)]);
        items.erase(items.begin() + index);
        return item;
    }
    void Clear() { items.clear(); }

    /// Loops get the owning pointers: for (const auto &channel : mode) channel->index = 0;
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

private:
    std::vector<std::unique_ptr<Item>> items;
};
