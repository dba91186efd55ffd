#include "tarvik/shell/error_icons.h"

void CErrorIcons::Build(CMainActions &) {}
void CErrorIcons::Error(int, bool) {}
void CErrorIcons::Tick(int) {}
