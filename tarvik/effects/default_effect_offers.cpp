/*
 * Builds ready-made effects that suit the given profiles and matrix, and later turns a list of
 * them into effect scenes. OfferDefaultEffects calls a builder for each family, and each builder
 * walks its rows in the order of the name tables. The index of a row picks the name and, added to
 * the family's first id, gives the effect its id, so rows and names must stay in step. Every
 * effect passes through Offer, which drops it when the show already has that id. Scenes come into
 * being in AddDefaultEffects, which takes over the effects of the list.
 */
#include "tarvik/effects/default_effect_offers.h"

#include <QtCore/QDir>

#include "common/effects/pixel_font.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/default_effects.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/settings/branding.h"

namespace {

using Profiles = QVector<CFixtureProfileData *>;
using Offers = std::vector<DefaultEffectOffer>;

/// By its id a show knows that it has an effect: that of its family, and its place there.
struct Family {
    const char *name;
    int firstId;
};
// The id ranges must not overlap: presets take 0 to 13, colours 20 to 26, matrices 30 to 34 and
// movements 40 to 49. The ids are saved with the effects, so moving a family or inserting a row in
// its middle would make existing shows mistake one effect for another. New rows belong at the end,
// and the presets have room for six more.
constexpr Family kPresets{"Preset", 0}, kColors{"Trichro", 20}, kMatrices{"Matrix", 30}, kPanTilts{"Pan Tilt", 40};

constexpr int kAnimationFrameMs = 120, kTextFrameMs = 80;
constexpr int kScrollsLeft = 1;
constexpr int kRowsOfUsualFont = 12;  // on fewer its letters lose their feet
constexpr int kMiddle = 32767;

// `place` is the row in the family's table, not a count of the offers so far, so a row that was
// skipped doesn't shift the ids behind it. The colour "Wave" in row 6 gets 20 + 6 = 26 in any
// case. An effect that the show already has is deleted here with its pointer.
void Offer(Offers &offers, const Family &family, size_t place, const char *name, std::unique_ptr<CEffect> effect) {
    effect->sceneId = family.firstId + int(place);
    if (!GetShow()->effectPlayback.HasEffectWithSId(effect->sceneId)) {
        offers.push_back({QLatin1String(name), QLatin1String(family.name), std::move(effect)});
    }
}

// False for an empty list, so without profiles there are no presets, colours or movements.
template <class Test>
bool AnyProfile(const Profiles &profiles, Test test) {
    return std::any_of(profiles.begin(), profiles.end(), [&](const auto *profile) { return test(*profile); });
}

// Looks through the channels in `tables.others`; one preset that the effect applies to is enough.
bool HasPreset(const CFixtureProfileData &profile, const CPresetEffect &effect) {
    return std::any_of(profile.tables.others.begin(), profile.tables.others.end(), [&effect](const ChannelSlot &slot) {
        return std::any_of(slot.channel->presets.begin(), slot.channel->presets.end(),
                           [&](const auto &preset) { return effect.AppliesToPreset(*preset, *slot.channel, 0); });
    });
}

void OfferPresets(Offers &offers, const Profiles &profiles) {
    QSet<int> wholeChannels;  // several missing presets of a channel make one effect
    for (size_t i = 0; i < std::size(kDefaultPresetEffects); ++i) {
        const DefaultPresetEffect &row = kDefaultPresetEffects[i];
        // Without such a channel in some profile neither the preset nor the whole-channel effect
        // below would have anything to drive.
        if (!AnyProfile(profiles, [&row](const auto &one) { return one.GetChannelOfType(row.channelType, 0); })) {
            continue;
        }
        auto effect = std::make_unique<CPresetEffect>();
        effect->value = 100;
        // Must be set before HasPreset, which asks the effect itself whether it applies.
        effect->presets = {{row.presetType, row.effectType}};
        if (AnyProfile(profiles, [&effect](const auto &one) { return HasPreset(one, *effect); })) {
            Offer(offers, kPresets, i, row.name, std::move(effect));
        } else if (!wholeChannels.contains(row.channelType)) {
            // If no profile has a preset for the three shutter rows 1 to 3, row 1 makes "Shutter"
            // with id 1 and the other two make nothing. If just "Shutter open" is there, row 1
            // stays a preset and row 2 makes "Shutter" with id 2. The type is noted before Offer,
            // so an effect that the show already has isn't offered again under the id of the next
            // row.
            wholeChannels += row.channelType;
            effect->presets.clear();
            effect->channels = {{row.channelType}};
            // The result is used unchecked: each channel type in kDefaultPresetEffects needs a row
            // in kDefaultChannelEffects.
            const auto *channel = std::find_if(std::begin(kDefaultChannelEffects), std::end(kDefaultChannelEffects),
                                               [&row](const auto &one) { return one.channelType == row.channelType; });
            Offer(offers, kPresets, i, channel->name, std::move(effect));
        }
    }
}

void OfferColors(Offers &offers, const Profiles &profiles) {
    enum Kind { Rainbow = 0, Wave = 1, Random = 3 };
    constexpr Rgbw red{255, 0, 0, 0}, green{0, 255, 0, 0}, blue{0, 0, 255, 0}, white{0, 0, 0, 255};
    const struct {
        Kind kind;
        int frameTime;
        QVector<Rgbw> colors = {};  // none for the usual ones
        bool needsWhite = false;
    } rows[] = {{Rainbow, 1000, {red, green, blue}},
                {Rainbow, 1000, {red, green, blue, white}, true},
                {Rainbow, 40},
                {Rainbow, 120},
                {Random, 400},
                {Random, 400, {{}, {255, 255, 255, 0}}},  // on black, or one or two fixtures would always be dark
                {Wave, 120}};
    // Compares the counts alone. The order has to match too, as the index picks both name and id.
    static_assert(std::size(rows) == std::size(kDefaultColorEffects));
    for (size_t i = 0; i < std::size(rows); ++i) {
        const auto &row = rows[i];
        // One and the same profile must meet both conditions: it has colour heads and, for "RGBW",
        // they have white.
        if (!AnyProfile(profiles, [&row](const auto &one) {
                return !one.tables.heads.empty() && (one.tables.headsHaveWhite || !row.needsWhite);
            })) {
            continue;
        }
        auto effect = std::make_unique<CTrichroEffect>(row.frameTime);
        effect->pattern = row.kind;
        // Rows without colours keep those that the constructor gave the effect; otherwise `number`
        // has to follow the new list.
        if (!row.colors.isEmpty()) {
            effect->colors = row.colors;
            effect->number = row.colors.size();
        }
        // Applies to "RGB", "RGBW" and "Random White".
        if (row.kind != Wave && !row.colors.isEmpty()) {  // each fixture shows each of them, unmixed
            effect->size = 1;
            effect->fadeSize = 0;
            effect->hasFade = false;
        }
        Offer(offers, kColors, i, kDefaultColorEffects[i], std::move(effect));
    }
}

void OfferForMatrix(Offers &offers, CMatrix &matrix) {
    // Filled in the order of kDefaultMatrixEffects. The GIF comes last because it may be missing,
    // and then no other effect changes its name or id.
    std::vector<std::unique_ptr<CEffect>> effects;
    for (const MatrixPattern pattern : {MatrixPattern::Circles, MatrixPattern::Wave, MatrixPattern::Fountain}) {
        auto animation = std::make_unique<CMatrixAnimEffect>(kAnimationFrameMs);
        animation->pattern = int(pattern);
        effects.push_back(std::move(animation));
    }
    auto text = std::make_unique<CMatrixTextEffect>(kTextFrameMs);
    text->text = GetBranding().displayName;
    text->direction = kScrollsLeft;
    // From 12 rows up the font keeps its own size. Below that the number of rows becomes the point
    // size, held between the smallest and the largest pixel font.
    if (matrix.height < kRowsOfUsualFont) {
        text->font.setPointSize(std::clamp(matrix.height, kSmallestPixelFont, kLargestPixelFont));
    }
    effects.push_back(std::move(text));

    const QDir media(QStringLiteral("Media"));
    // The folder is relative to the working directory. Sorting by name makes the choice of the
    // first file repeatable.
    const QStringList animations = media.entryList({QStringLiteral("*.gif")}, QDir::Files, QDir::Name);
    if (!animations.isEmpty()) {
        auto gif = std::make_unique<CMatrixGifEffect>(kAnimationFrameMs);
        gif->file = media.filePath(animations.first());
        effects.push_back(std::move(gif));
    }
    for (size_t i = 0; i < effects.size(); ++i) {
        // The effect keeps a mere reference, so the matrix has to outlive the offers. This comes
        // before Offer, which takes the effect away.
        effects[i]->SetMatrix(&matrix);
        Offer(offers, kMatrices, i, kDefaultMatrixEffects[i], std::move(effects[i]));
    }
}

void OfferMovements(Offers &offers) {
    // Rows 7 and 8 repeat shapes 1 and 2 with a delay between fixtures.
    constexpr struct {
        int shape, phase = 0;
    } kRows[] = {{1}, {2}, {3}, {4}, {5}, {6}, {0}, {1, 25}, {2, 25}, {1}};
    static_assert(std::size(kRows) == std::size(kDefaultPanTiltShapes));
    for (size_t i = 0; i < std::size(kRows); ++i) {
        auto effect = std::make_unique<CPanTiltEffect>();
        effect->phase = kRows[i].phase;
        PanTiltShape &shape = effect->shape;
        shape.type = kRows[i].shape;
        // Fetches the number of control points that belongs to the shape; a type that isn't among
        // the choices leaves the count as it was.
        for (const PanTiltShapeChoice &choice : PanTiltShapeChoices()) {
            shape.controlCount = choice.type == shape.type ? choice.points : shape.controlCount;
        }
        if (i + 1 == std::size(kRows)) {  // the last stands still in the middle
            shape.controlCount = shape.pointsPerControl = 1;
            shape.controls = {{kMiddle, kMiddle}};
        }
        CPanTiltShapeGenerator().SetShape(&shape);
        // Read after the generator has had the shape, since the length depends on the points of
        // the path: 100 points of 40 ms would make a pass of 4000 ms.
        effect->length = effect->pointTime * shape.path.size();
        Offer(offers, kPanTilts, i, kDefaultPanTiltShapes[i], std::move(effect));
    }
}

}  // namespace

std::vector<DefaultEffectOffer> OfferDefaultEffects(const Profiles &profiles, CMatrix *matrix, bool newFixtures) {
    Offers offers;
    if (newFixtures) {
        OfferPresets(offers, profiles);
        OfferColors(offers, profiles);
    }
    if (matrix) {
        OfferForMatrix(offers, *matrix);
    }
    // A single profile with a pan/tilt pair is enough for all ten movements.
    if (newFixtures && AnyProfile(profiles, [](const auto &one) { return !one.tables.pairs.empty(); })) {
        OfferMovements(offers);
    }
    return offers;
}

// The offers hold unique pointers, so a caller has to move the list in, and each scene becomes the
// owner of its effect.
void AddDefaultEffects(std::vector<DefaultEffectOffer> offers, int columns) {
    CEffectPlayback &playback = GetShow()->effectPlayback;
    int column = 0, row = playback.NextEffectSceneRow();
    for (DefaultEffectOffer &offer : offers) {
        CEffectScene &scene = playback.AddEffectScene(column, row, columns);
        scene.name = offer.name;
        scene.effects.Append(std::move(offer.effect));
    }
}
