#pragma once

class COptionPage;

// The pages for which the desk only says what they list.

COptionPage *NewCommandsPage();
COptionPage *NewLockPage();
