#pragma once

#include "common/windows/devices/firmware_update.h"

/// The models whose firmware the mapper can update, and how it names itself meanwhile.
CFirmwareUpdate::Program MapperFirmwareProgram();
