#pragma once

#include "common/base/branding.h"

constexpr char kProgramVersion[] = "1.7.8";

/// Makes the record of the built edition current; false when there is none. Call it once, before anything else.
bool SetupOem();

/// The current record; that of the maker's own edition before SetupOem has run.
const Branding &GetBranding();

QString ProductName();
QString BrandName();
