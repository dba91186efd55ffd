#pragma once

#include "tarvik/model/forward.h"

/// What lies in the views of the groups: fixtures and matrices. It has one layout for each group of the show.
class CGroupItem {
public:
    void AddGroupLayout(const GroupLayout &layout) { groupLayouts.push_back(layout); }
    void SetGroupLayout(int group, const GroupLayout &layout) {
        if (size_t(group) < groupLayouts.size())
            groupLayouts[size_t(group)] = layout;
    }
    void RemoveGroupLayout(int group) {
        if (size_t(group) < groupLayouts.size())
            groupLayouts.erase(groupLayouts.begin() + group);
    }
    /// The default for a group that doesn't exist.
    GroupLayout GetGroupLayout(int group) const {
        return size_t(group) < groupLayouts.size() ? groupLayouts[size_t(group)] : GroupLayout();
    }

    std::vector<GroupLayout> groupLayouts;
};
