/*
 * Translates between key names, Qt key codes and the text that shortcuts are compared with. Two
 * fixed tables serve different callers, one for shortcuts and one for keys pressed by a second
 * start. Key events are read directly, without these tables.
 */
#include "common/triggers/key_names.h"

#include <QKeyEvent>
#include <QKeySequence>
#include <algorithm>

namespace {

using Keys = std::vector<std::pair<QString, int>>;

void AddFunctionKeys(Keys &keys) {
    for (int i = 0; i < 12; ++i) {
        keys.emplace_back(QStringLiteral("F%1").arg(i + 1), Qt::Key_F1 + i);
    }
}

/// Keys whose name is the character that they type.
void AddCharacterKeys(Keys &keys, char first, char last) {
    for (char character = first; character <= last; ++character) {
        // The character's code is used as the Qt key code, which holds for digits and capital
        // letters but not for small ones.
        keys.emplace_back(QString(QLatin1Char(character)), character);
    }
}

}  // namespace

std::optional<int> CKeyNames::Code(const QString &name) const {
    // The first entry with the name wins, so a name should be in a table once.
    const auto found = std::find_if(keys.begin(), keys.end(), [&name](const auto &key) { return key.first == name; });
    return found == keys.end() ? std::nullopt : std::optional<int>(found->second);
}

QStringList CKeyNames::Names() const {
    QStringList names;
    for (const auto &key : keys) {
        names.append(key.first);
    }
    return names;
}

QString ShortcutText(const QKeyEvent &event) {
    const QString text = event.text();
    // Shift and Caps Lock change only the case of the text, so "A" and "a" both give "a". A key
    // without a letter, such as F5, goes by its name.
    const bool isLetter = text.size() == 1 && text[0].isLetter();
    return isLetter ? QString(text[0].toLower()) : QKeySequence(event.key()).toString();
}

int KeyOfOtherNumLock(const QKeyEvent &event) {
    // The index is the digit on the key: 7 stands for Home, and Home is found at 7 again. The
    // order must stay.
    static constexpr int kDigits[] = {Qt::Key_Insert, Qt::Key_End,   Qt::Key_Down, Qt::Key_PageDown, Qt::Key_Left,
                                      Qt::Key_Clear,  Qt::Key_Right, Qt::Key_Home, Qt::Key_Up,       Qt::Key_PageUp};
    // Without this, the digits above the letters and separate arrow keys would pass for keys of
    // the number pad.
    if (!event.modifiers().testFlag(Qt::KeypadModifier)) {
        return 0;
    }
    if (event.key() >= Qt::Key_0 && event.key() <= Qt::Key_9) {
        return kDigits[event.key() - Qt::Key_0];
    }
    const auto found = std::find(std::begin(kDigits), std::end(kDigits), event.key());
    return found == std::end(kDigits) ? 0 : Qt::Key_0 + int(found - std::begin(kDigits));
}

const CKeyNames &ShortcutKeys() {
    // Built at the first call and kept until the program ends, so the reference stays valid for
    // callers.
    static const CKeyNames names = [] {
        Keys keys;
        AddFunctionKeys(keys);
        keys.emplace_back(QStringLiteral("Space"), Qt::Key_Space);
        keys.emplace_back(QStringLiteral("Enter"), Qt::Key_Return);
        return CKeyNames(std::move(keys));
    }();
    return names;
}

const CKeyNames &LaunchKeys() {
    static const CKeyNames names = [] {
        Keys keys;
        AddCharacterKeys(keys, '0', '9');
        AddCharacterKeys(keys, 'A', 'Z');
        AddFunctionKeys(keys);
        return CKeyNames(std::move(keys));
    }();
    return names;
}
