#include "tarvik/document/patching/patch_entry.h"

#include <algorithm>

#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

CPatchEntry::CPatchEntry(CFixtureProfileData &ofProfile, int position) : profile(&ofProfile) {
    SetPosition(position);
}

CPatchEntry::CPatchEntry(CFixture &patched)
    : name(patched.name),
      id(patched.id),
      invertPan(patched.invertPan),
      invertTilt(patched.invertTilt),
      fixture(&patched),
      profile(patched.profile),
      universe(patched.Universe()),
      first(patched.Address()) {}

int CPatchEntry::ChannelCount() const {
    return profile->GetChannelCount();
}

void CPatchEntry::SetAddress(int address, int inUniverse) {
    universe = inUniverse;
    first = std::max(std::min(address, kUniverseChannels - ChannelCount()), 0);
}

void CPatchEntry::SetNameFromBase(const QString &base) {
    name = CFixture::NumberedName(base, id);
}

bool CPatchEntry::DiffersFromFixture() const {
    return !fixture || name != fixture->name || id != fixture->id || invertPan != fixture->invertPan ||
           invertTilt != fixture->invertTilt || profile != fixture->profile || universe != fixture->Universe() ||
           first != fixture->Address();
}

int CPatchItem::FirstPosition() const {
    int position = entries.first()->Position();
    for (const CPatchEntry *entry : entries) {
        position = std::min(position, entry->Position());
    }
    return position;
}

int CPatchItem::EndPosition() const {
    int position = 0;
    for (const CPatchEntry *entry : entries) {
        position = std::max(position, entry->Position() + entry->ChannelCount());
    }
    return position;
}
