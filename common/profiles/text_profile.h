#pragma once

#include <QString>

class CProfile;
struct ProfilePolicy;

/// Reads the content of an old text profile (".txt") into a new profile, guessing types from words. Lines and presets
/// that make no sense are skipped. The links are not resolved: CProfile::UpdateDerived does that.
void ReadTextProfile(const QString &text, CProfile &profile, const ProfilePolicy &policy);
