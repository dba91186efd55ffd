/*
 * Switches the edited profile between copies that the patch owns, and tells both tabs by signals.
 */
#include "tarvik/windows/patch/edited_profile.h"

#include "tarvik/document/patching/patch_copy.h"

void CEditedProfile::Open(const CProfile &original) {
    profile = &patch.AddProfile(original);
    SetName(CProfile::GetProfileName(original.fixtPath));
    emit opened();
}

void CEditedProfile::Create(const CProfile &blank) {
    profile = &patch.AddProfile(blank);
    emit created();
}

void CEditedProfile::Close() {
    profile = nullptr;
    SetName({});
    emit opened();
}

// Needs an open profile. Callers must use the returned reference, since a profile in use is left
// behind for a fresh copy.
CFixtureProfileData &CEditedProfile::ForChange() {
    if (patch.UsesProfile(profile)) {
        profile = &patch.AddProfile(*profile);
    }
    profile->tables = {};
    return *profile;
}

// Setting the same name again emits nothing, so two fields that follow each other come to rest.
void CEditedProfile::SetName(const QString &newName) {
    if (std::exchange(name, newName) != newName) {
        emit nameChanged();
    }
}
