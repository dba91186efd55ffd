/*
 * Gathers the desk skin's colours and rubber band picture into one look for the beams view.
 */
#pragma once

#include "common/windows/profiles/beams_view.h"
#include "tarvik/widgets/skin_manager.h"

/// The beams view in the desk's skin.
inline CBeamsView::Look GetBeamsLook() {
    // Filled by position, so the order must match the members of Look.
    return {CSkinManager::Color(SkinColor::Cell),    CSkinManager::Color(SkinColor::Selected),
            CSkinManager::Color(SkinColor::Outline), CSkinManager::Color(SkinColor::Current),
            CSkinManager::Color(SkinColor::Frame),   CSkinManager::Picture(CommonPicture::RubberBand)};
}
