#pragma once

#include "common/files/settings_records.h"

/// Leads a link's address to where its card is now: to the chosen one if the computer has it, else to the card's only
/// other one. A link that `takesAny` goes to the card in the same network when its own is gone, or to the only one
/// there is. An address that nobody has chosen yet stays empty.
/// The loopback is a choice like others where there was one. When there was no network it only stands in, until there
/// is one.
void FollowCard(QString &address, LinkCard &link, bool takesAny);
