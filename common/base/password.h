#pragma once

#include <QString>

// Passwords in settings files: only a salted digest is kept, as a text of letters, digits and colons. A password that
// an earlier version stored in the clear still matches.

QString ProtectPassword(const QString &password);  ///< empty for none
bool IsProtectedPassword(const QString &stored);
bool MatchesPassword(const QString &password, const QString &stored);
