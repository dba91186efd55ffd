#pragma once

class COptionPage;

/// The Art-Net page with the desk's settings, and its choice between interfaces, Art-Net and both.
COptionPage *NewArtNetPage();
