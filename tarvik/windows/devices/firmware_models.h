#pragma once

#include "common/windows/devices/firmware_update.h"

/// How the desk updates interfaces: its name, its pictures and the models that it knows.
CFirmwareUpdate::Program DeskFirmwareProgram();
