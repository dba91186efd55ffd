/*
 * Plays random evenings at the desk twice, once for each of two people who want the same looks but
 * switch them in different ways, and compares the light. MakeEvening derives the whole course from
 * a seed, Play carries it out for one person and notes the light at rest, and Differs compares the
 * two. When they disagree, Shorten drops what isn't needed before Tell puts the rest into words. A
 * second test measures how long a scene stays lit for each way that switches.
 */
#include <numeric>
#include <sstream>

#include "tests/tarvik/shell/evening/many_ways.h"

// Two people want the same from the desk, and carry it out in different ways. The light has to be the same.

namespace {

constexpr int kRest = 48;  // ticks in which all fades end

/// One look goes, another comes, or both. Or neither, and all stays as it is.
struct Deed {
    int out = ManyWays::kNone, in = ManyWays::kNone;
    std::array<const Way *, 2> ways{};  // of the one and of the other
    int wait = kRest;                   // ticks until the next one
};

struct SceneSettings {
    int fadeIn = 0, fadeOut = 0;
    Release release = Release::Nothing;
    // Stays 0 in the random evenings; the test of duration sets it to 1, so that the scene ends by
    // itself.
    int loops = 0;
};

struct Evening {
    std::array<SceneSettings, ManyWays::kSceneLooks> scenes;
    std::vector<Deed> deeds;
};

// Both ways of a deed have to be set by now. A deed with neither look is told by its ways and its
// wait alone.
std::string Tell(const Evening &evening) {
    std::ostringstream out;
    char name = 'A';
    for (const SceneSettings &scene : evening.scenes) {
        out << name++ << " fades in for " << scene.fadeIn << " ms, out for " << scene.fadeOut
            << " ms, and releases by rule " << int(scene.release) << "\n";
    }
    for (const Deed &deed : evening.deeds) {
        out << (deed.out < 0 ? "" : std::string{char('A' + deed.out)} + " off ")
            << (deed.in < 0 ? "" : std::string{char('A' + deed.in)} + " on ") << "by " << deed.ways[0]->name << " / "
            << deed.ways[1]->name << ", then " << deed.wait * kTickMs << " ms\n";
    }
    return out.str();
}

struct OneLight : ManyWays {
    using Lights = std::vector<std::vector<int>>;

    void Begin(const std::array<SceneSettings, kSceneLooks> &scenes) {
        // The desk outlives a single play, so the show is loaded anew for each person. Otherwise
        // the second would start from what the first left behind.
        Open(show);
        // Runs up to and including kSceneLooks, the number that the effect looks share. Opening a
        // show doesn't move the faders, and their last places would differ between the two people.
        for (int look = 0; look <= kSceneLooks; ++look) {  // all faders are down
            Fader(look, false);
            Dmx(look, false);
        }
        for (int look = 0; look < kSceneLooks; ++look) {
            CScene &scene = SceneOf(look);
            const SceneSettings &settings = scenes[size_t(look)];
            scene.fadeIn = scene.customFadeIn = settings.fadeIn;
            scene.fadeOut = scene.customFadeOut = settings.fadeOut;
            scene.release = settings.release;
            scene.loops = qint16(settings.loops);
        }
    }

    void Do(const Deed &deed, const Way &way) {
        if (way.does == Way::CrossFades || way.does == Way::ChangesNothing) {
            for (int look = 0; look < kSceneLooks; ++look) {
                // For a way that has to change nothing, each scene is checked for the opposite of
                // its state: the lit ones to go, the others to come. A fade that went through by
                // mistake would then show in all of them.
                const bool isOn = IsOn(look), isAny = way.does == Way::ChangesNothing;
                SceneOf(look).checkedOut = look == deed.out || (isAny && isOn);
                SceneOf(look).checkedIn = look == deed.in || (isAny && !isOn);
            }
            return (this->*way.act)(kNone, false);
        }
        // First the one goes, then the other comes. Asking IsOn before each press keeps a look
        // that is already right from being toggled away, and for an effect it also selects the par
        // that the press is meant for.
        for (const auto &[look, on] : {std::pair(deed.out, false), std::pair(deed.in, true)}) {
            // The first press may only end a fade-out at once.
            for (int press = 0; look != kNone && IsOn(look) != on && press < 3; ++press) {
                (this->*way.act)(look, on);
                // The press has to take effect before IsOn is asked again.
                Pass(1);
            }
        }
    }

    /// What is lit whenever all has come to rest.
    Lights Play(const Evening &evening, size_t person) {
        Begin(evening.scenes);
        Lights lights;
        for (const Deed &deed : evening.deeds) {
            Do(deed, *deed.ways[person]);
            Pass(deed.wait);
            // During a fade the two may rightly differ by some ticks, so only light at rest is
            // noted.
            if (deed.wait >= kRest) {
                lights.push_back(Light());
            }
        }
        // Evenings may end with a short wait. This adds a last entry, so there is at least one to
        // compare even if no deeds are left.
        Pass(kRest);
        lights.push_back(Light());
        return lights;
    }

    // Costly: two whole evenings, each with the show opened anew. Shorten calls it for every
    // change that it tries.
    bool Differs(const Evening &evening) { return Play(evening, 0) != Play(evening, 1); }

    /// Leaves what is needed to see the difference.
    Evening Shorten(Evening evening) {
        // Keeps a change only if the two still differ with it. The evening handed in has to differ
        // already.
        const auto attempt = [&](const std::function<void(Evening &)> &change) {
            Evening changed = evening;
            change(changed);
            evening = Differs(changed) ? changed : evening;
        };
        // From the back, so that erasing a deed doesn't move those still to be tried.
        for (size_t i = evening.deeds.size(); i-- > 0;) {
            attempt([i](Evening &e) { e.deeds.erase(e.deeds.begin() + int(i)); });
        }
        // Gives both people the same way where that doesn't matter. The deeds whose ways still
        // differ are the ones to look at.
        for (size_t i = 0; i < evening.deeds.size(); ++i) {
            attempt([i](Evening &e) { e.deeds[i].ways[0] = e.deeds[i].ways[1]; });
        }
        return evening;
    }
};

bool Suits(const Way &way, const Deed &deed, const Evening &evening) {
    if (deed.out < 0 && deed.in < 0) {
        return way.does == Way::ChangesNothing;
    }
    // One way carries out both halves of a deed, so one effect among them is enough: with out 5
    // and in 1 the larger is 5, and only ways that switch effects remain.
    if (ManyWays::IsEffect(std::max(deed.out, deed.in))) {
        return way.does == Way::SwitchesEffects;
    }
    // A cross-fade ends no others than those that are checked.
    const bool releases = deed.in >= 0 && evening.scenes[size_t(deed.in)].release != Release::Nothing;
    return way.does != Way::ChangesNothing && !(way.does == Way::CrossFades && releases);
}

Evening MakeEvening(unsigned seed) {
    std::mt19937 random(seed);
    // A plain remainder instead of a library distribution: the numbers of mt19937 are laid down by
    // the standard, those of the distributions aren't. So a seed gives the same evening
    // everywhere.
    const auto any = [&random](size_t below) { return int(random() % below); };
    Evening evening;
    for (SceneSettings &scene : evening.scenes) {
        // Fades last 0, 450 or 900 ms, and one scene in five on average gets a release rule from 1
        // to 3.
        scene = {any(3) * 450, any(3) * 450, any(5) ? Release::Nothing : Release(1 + any(3))};
    }
    const auto pick = [&](const Deed &deed) {
        const Way *way;
        // Ends only because kWays has a fitting row for each kind of deed. Taking out the last row
        // of a kind would make this run forever.
        do {
            way = &kWays[any(std::size(kWays))];
        } while (!Suits(*way, deed, evening));
        return way;
    };
    // Chosen for switching on look A, so a habit is never a way that changes nothing. Where it
    // doesn't suit a deed, another way is picked below.
    const std::array<const Way *, 2> habits{pick({ManyWays::kNone, 0}), pick({ManyWays::kNone, 0})};
    const bool hasOnlyHabits = any(2) == 0;
    int last = ManyWays::kNone;
    for (int count = 6 + any(5); count > 0; --count) {
        Deed &deed = evening.deeds.emplace_back();
        deed.in = any(4) ? any(ManyWays::kLooks) : ManyWays::kNone;
        // One time in three the look that came last goes, unless it is the one to come. After B, a
        // deed for C may thus read "B off C on".
        deed.out = any(3) == 0 && last != deed.in ? last : ManyWays::kNone;
        last = deed.in >= 0 ? deed.in : last;
        // Half of the waits last 1 to 20 ticks, so that the next deed may come in the middle of a
        // fade.
        deed.wait = any(2) ? kRest : 1 + any(20);
        for (size_t person = 0; person < habits.size(); ++person) {
            const bool isUsual = (hasOnlyHabits || any(2)) && Suits(*habits[person], deed, evening);
            deed.ways[person] = isUsual ? habits[person] : pick(deed);
        }
    }
    return evening;
}

}  // namespace

TEST_F(OneLight, ComesOfOneWishByWhicheverWay) {
    // Each kind of fault that was there once is found by one of them.
    std::vector<unsigned> seeds{1, 4, 5, 8, 11, 13, 14, 54, 390, 455};
    // With SEED set, a run of consecutive seeds takes the place of the fixed ones.
    if (qEnvironmentVariableIsSet("SEED")) {
        seeds.resize(size_t(EveningLength(30)));
        std::iota(seeds.begin(), seeds.end(), EveningSeed(1));
    }
    for (const unsigned seed : seeds) {
        const Evening evening = MakeEvening(seed);
        if (qEnvironmentVariableIsSet("TRACE")) {
            // Printed before the evening is played, so it is there even if the desk crashes.
            fprintf(stderr, "%u\n%s", seed, Tell(evening).c_str());
        }
        if (Differs(evening)) {
            const Evening shorter = Shorten(evening);
            ADD_FAILURE() << "SEED=" << seed << "\n"
                          << Tell(shorter) << "The one gets " << testing::PrintToString(Play(shorter, 0))
                          << "\nThe other gets " << testing::PrintToString(Play(shorter, 1));
        }
    }
}

TEST_F(OneLight, LastsAsLongByWhicheverWay) {
    for (const int fadeIn : {0, 900}) {
        int usual = 0;
        for (const Way &way : kWays) {
            if (way.does != Way::Switches && way.does != Way::SwitchesEffects) {
                continue;
            }
            // Only A gets settings; the other scenes keep zeros and no release.
            Begin({SceneSettings{fadeIn, 300, Release::Nothing, 1}});
            Do({kNone, 0}, way);
            int lit = 0;
            for (int tick = 0; tick < 3 * kRest; ++tick) {
                Pass(1);
                // Lamp 1, as A leaves its own lamp 0 dark.
                lit += Light()[1] > 0;
            }
            // The first way in the table sets the measure, and the others may be off by up to 4
            // ticks.
            usual = usual ? usual : lit;
            EXPECT_NEAR(lit, usual, 4) << way.name << ", " << fadeIn;
        }
    }
}
