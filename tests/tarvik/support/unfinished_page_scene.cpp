#include "tarvik/model/page_scene.h"

// See unfinished_pages.cpp.

__attribute__((weak)) CPageScene::CPageScene(CPage &page, CScene &scene) : page(&page), scene(&scene) {}
