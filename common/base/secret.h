#pragma once

#include <QString>

// Texts that a program has to read again, such as the key of a wireless network, in a form that only programs of the
// same user can read. A password that is only compared is better kept as a digest: see password.h.

/// Letters, digits, ":" and "-" only. A text that is protected already stays as it is. Empty for an empty text, and
/// when the user's key can't be stored. While the program runs, a text always gets the same form: its file changes only
/// when a secret does. GUI thread only.
QString ProtectSecret(const QString &text);
/// The way back. A text in the clear, from an earlier version, stays as it is; so does one that another user protected.
QString RevealSecret(const QString &stored);
