#pragma once

#include <QString>
#include <algorithm>
#include <iterator>

// The words of old text profiles and the types that they stand for.

struct WordType {
    const char *word;
    int type;
    bool anywhere = false;
};

/// The first row whose word is the text, or stands in it, decides.
template <size_t Count>
const WordType *FindWord(const WordType (&rows)[Count], const QString &text) {
    const auto *row = std::find_if(std::begin(rows), std::end(rows), [&text](const WordType &candidate) {
        const QLatin1String word(candidate.word);
        return candidate.anywhere ? text.contains(word) : text == word;
    });
    return row == std::end(rows) ? nullptr : row;
}
