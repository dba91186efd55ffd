#pragma once

#include <memory>

/// Tells the copies of a thing, as undo points make them, from others that look the same.
class CIdentity {
public:
    bool operator==(const CIdentity &other) const { return mark == other.mark; }

private:
    std::shared_ptr<const char> mark = std::make_shared<char>();
};
