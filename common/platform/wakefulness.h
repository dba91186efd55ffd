#pragma once

/// From now on, neither the screen nor the computer goes to sleep for want of a hand at them. It ends with the program.
void KeepAwake();
