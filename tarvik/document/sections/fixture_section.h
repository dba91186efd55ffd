#pragma once

#include <memory>

#include "common/files/attributes.h"
#include "tarvik/model/forward.h"

// Element "VNFixture", where the cursor is and stays.

/// `layouts`: how it lies in each group.
void WriteFixture(CTarvikFile &file, const CFixture &fixture, const std::vector<GroupLayout> &layouts);
void Write3DFixture(CTarvikFile &file, const CFixture &fixture, const QPoint &position);
/// Null for a place or number that no fixture can have.
std::unique_ptr<CFixture> ReadFixture(CTarvikFile &file, CFixtureProfileData *profile);
