#pragma once

#include <QString>
#include <QStringList>
#include <optional>
#include <utility>
#include <vector>

class QKeyEvent;

/// Names of keyboard keys and their codes (Qt::Key), in the order in which windows list them. Names are exact, with
/// case.
class CKeyNames {
public:
    explicit CKeyNames(std::vector<std::pair<QString, int>> keys) : keys(std::move(keys)) {}

    std::optional<int> Code(const QString &name) const;
    QStringList Names() const;

private:
    std::vector<std::pair<QString, int>> keys;
};

/// The text by which a shortcut knows the key that was pressed: the letter that it types, whatever Shift and Caps Lock
/// make of it, or its name.
QString ShortcutText(const QKeyEvent &event);
/// What the key of the number pad would be if Num Lock was switched over; 0 for all others. Its point is none of them:
/// the other one would be Delete.
int KeyOfOtherNumLock(const QKeyEvent &event);

/// The keys whose press gives no text: F1 to F12, Space and Enter. Shortcuts on other keys are matched by their text.
const CKeyNames &ShortcutKeys();
/// The keys that a second start of the program can press in the running one: digits, letters and F1 to F12.
const CKeyNames &LaunchKeys();
