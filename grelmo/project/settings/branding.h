#pragma once

#include "common/base/branding.h"

constexpr char kProgramVersion[] = "1.2.0";

/// False when the program was built for an edition that doesn't exist. Call it once, before anything else.
bool SetupOem();
const Branding &GetBranding();
QString ProductName();
QString BrandName();
