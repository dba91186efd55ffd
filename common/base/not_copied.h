#pragma once

/// A member that belongs to one object alone, such as what it saw last: a copy of the object starts with the default
/// value, and assigning to an object leaves its own value as it is.
template <class Value>
class NotCopied {
public:
    NotCopied() = default;
    NotCopied(const NotCopied &) {}
    NotCopied &operator=(const NotCopied &) { return *this; }
    NotCopied &operator=(const Value &newValue) {
        value = newValue;
        return *this;
    }
    operator const Value &() const { return value; }

private:
    Value value{};
};
