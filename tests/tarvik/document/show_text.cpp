/*
 * Turns the records of a show into lines such as "fadeIn = 300", so that two records can be
 * compared as lists of strings. The Text overloads write single values, ADD puts the name of the
 * field before them, and the Describe functions collect the lines of one record. DescribeShow
 * walks the whole content, calls the others for the nested records and puts a prefix before their
 * lines. Links to fixtures, matrices and scenes are written as ids or names, because the addresses
 * of equal records differ between two loaded shows. The order of the lines is part of the
 * comparison.
 */
#include "tests/tarvik/document/show_text.h"

#include <type_traits>

#include "tarvik/document/show_content.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

// Takes only numbers and enums. Without this limit the template would be an exact match for a
// CFixture * that isn't const, and would win over the overload for const CFixture * below.
template <class T, class = std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>>>
QString Text(T value) {
    if constexpr (std::is_enum_v<T>) {
        return QString::number(int(value));
    } else {
        // Ten digits keep a 32-bit integer exact, so 900000 stays "900000". A bool becomes "0" or
        // "1", and 2.5f becomes "2.5".
        return QString::number(double(value), 'g', 10);
    }
}
// The quotes make an empty text visible and show spaces at the ends of a name.
QString Text(const QString &value) {
    return '"' + value + '"';
}
// An invalid colour has its own word, because name() would give the same text for it as for black.
QString Text(const QColor &value) {
    return value.isValid() ? value.name() : QStringLiteral("none");
}
QString Text(const QPoint &value) {
    return QStringLiteral("(%1, %2)").arg(value.x()).arg(value.y());
}
// The bottom right corner of a QRect is its last point inside, so a rectangle at (0, 0) of 320 by
// 200 is written as "(0, 0)(319, 199)".
QString Text(const QRect &value) {
    return Text(value.topLeft()) + Text(value.bottomRight());
}
QString Text(const QDate &value) {
    return value.toString(Qt::ISODate);
}
// The default format has hours, minutes and seconds; milliseconds take no part in the comparison.
QString Text(const QTime &value) {
    return value.toString();
}
QString Text(const Rgbw &value) {
    return QStringLiteral("%1 %2 %3 %4").arg(value.red).arg(value.green).arg(value.blue).arg(value.white);
}
QString Text(const GroupLayout &value) {
    return Text(value.position) + Text(value.scale) + '/' + Text(value.drawMode);
}
QString Text(const Mask::Channel &value) {
    return QStringLiteral("%1.%2=%3").arg(value.universe).arg(value.address).arg(value.level);
}
QString Text(const CTriggerSet &value) {
    return value.ToSettingsText() + ' ' + Text(value.value) + Text(value.autoRelease) + Text(value.onOff) +
           Text(value.midiFeedBack);
}
// A missing link becomes "-", which no number can produce, so a link that got lost differs from
// each valid id.
QString Text(const CFixture *value) {
    return value ? QString::number(value->id) : QStringLiteral("-");
}
QString Text(const CMatrix *value) {
    return value ? QString::number(value->id) : QStringLiteral("-");
}
// The name goes through the QString overload and gets quotes, so a scene that is called "-" still
// differs from a null pointer.
QString Text(const CScene *value) {
    return value ? Text(value->name) : QStringLiteral("-");
}
// The list template below sees only overloads declared before it, since argument-dependent lookup
// doesn't search an unnamed namespace for these global types. This declaration lets lists of
// CellSelection work, while the body, placed after the template, can use the template for its
// cells.
QString Text(const CellSelection &value);
// Page and scene are followed without a test, so an entry must have both. The page name keeps
// scenes with the same name on different pages apart.
QString Text(const CFadingButton::Entry &value) {
    return value.page->name + '/' + value.scene->name;
}
// Works for links to any kind of target that has a name. Here too, page and target must not be
// null.
template <class Target>
QString Text(const ButtonLink<Target> &value) {
    return value.page->name + '/' + value.target->name + ' ' + Text(value.start);
}
// The second parameter admits only types with begin(). QString has one as well, but a plain
// function wins over a template that fits equally well, so a name isn't split into characters. An
// empty list gives "[]", and a list of lists gives nested brackets.
template <class List, class = decltype(std::declval<List>().begin())>
QString Text(const List &list) {
    QStringList texts;
    for (const auto &item : list) {
        texts += Text(item);
    }
    return '[' + texts.join(' ') + ']';
}
QString Text(const CellSelection &value) {
    return Text(value.fixture) + ':' + Text(value.cells);
}

// Needs a local QStringList called lines and a Text overload for the value. The label is what
// follows the last '.' and then the last '>' of the expression: scene.button.column gives "column"
// and group->sceneRect gives "sceneRect". Different fields can share a label, as block.length and
// block.media.length do, and then only their order tells them apart.
#define ADD(value) lines += QString(#value).section('.', -1).section('>', -1) + " = " + Text(value)

// The prefix is repeated on each line, so a single differing line still names its record when two
// lists are compared.
void AddPrefixed(QStringList &lines, const QString &prefix, const QStringList &more) {
    for (const QString &line : more) {
        lines += prefix + ' ' + line;
    }
}

// Both DescribeScene and DescribeEffectScene start with these lines, so a field added here is
// compared for both kinds of scene.
QStringList DescribeCommon(const CScene &scene) {
    QStringList lines;
    ADD(scene.name);
    ADD(scene.fadeIn);
    ADD(scene.fadeOut);
    ADD(scene.loops);
    ADD(scene.priority);
    ADD(scene.button.column);
    ADD(scene.button.row);
    ADD(scene.button.size);
    ADD(scene.speed);
    ADD(scene.dimmer);
    ADD(scene.phasing);
    ADD(scene.paused);
    ADD(scene.blackOut);
    ADD(scene.beamOn);
    ADD(scene.liveColor);
    ADD(scene.color);
    ADD(scene.playInCurPage);
    ADD(scene.triggers[CScene::StartTrigger]);
    return lines;
}

// DescribeShow calls this directly and not for the items of a list, so it may stand after the list
// template.
QString Text(const PresetConfig &value) {
    return QStringLiteral("%1 %2 %3 %4 %5 %6 %7")
        .arg(value.channel)
        .arg(value.channelIndexType)
        .arg(value.posX)
        .arg(value.posY)
        .arg(value.displayType)
        .arg(value.displaySize)
        .arg(value.presetDisplayType);
}

QStringList DescribeMatrix(const CMatrix &matrix) {
    QStringList lines;
    ADD(matrix.id);
    ADD(matrix.columns);
    ADD(matrix.rows);
    ADD(matrix.groupLayouts);
    // Each entry adds the same three labels again, so the order of the fixtures in the matrix
    // counts in the comparison.
    for (const CMatrix::Entry &entry : matrix.fixtures) {
        ADD(entry.fixture);
        ADD(entry.rect);
        ADD(entry.key);
    }
    return lines;
}

// Writes one line for each fixture in the step: its name in the show, then its levels. Fixture 5
// with the levels 255, 0 and 0 gives "5 255 0 0".
QStringList DescribeStep(const CStepRenderer &step) {
    QStringList lines;
    ADD(step.fade);
    ADD(step.wait);
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        QString line = Text(&writer.Fixture());
        // A record for a single channel is named by its place in the patch, so address 10 of
        // universe 2 starts its line with "2.10" in place of an id.
        if (writer.Fixture().IsChannelRecord()) {
            line = QStringLiteral("%1.%2").arg(writer.Fixture().Universe()).arg(writer.Fixture().Address());
        }
        for (int i = 0; i < writer.Count(); ++i) {
            line += ' ' + QString::number(writer.Level(i));
        }
        lines += line;
    }
    return lines;
}

}  // namespace

// Leaves out the profile. DescribeShow adds a line with its path, mode and counts, so comparing
// these lines alone doesn't tell two profiles apart.
QStringList DescribeFixture(const CFixture &fixture) {
    QStringList lines;
    // The label keeps the brackets of the call: "Universe() = 1".
    ADD(fixture.Universe());
    ADD(fixture.Address());
    ADD(fixture.id);
    ADD(fixture.matrixId);
    ADD(fixture.angle);
    ADD(fixture.invertPan);
    ADD(fixture.invertTilt);
    ADD(fixture.displayName);
    ADD(fixture.defaultPicture);
    ADD(fixture.name);
    ADD(fixture.picture);
    ADD(fixture.nameColor);
    ADD(fixture.groupLayouts);
    ADD(fixture.defaultPresetValues);
    ADD(fixture.defaultPresetStates);
    return lines;
}

// Sub-groups, preset controls and the rectangles that depend on the kind of group are not in here;
// DescribeShow writes them after these lines.
QStringList DescribeGroup(const CGroup &group) {
    QStringList lines;
    ADD(group.name);
    ADD(group.triggers);
    ADD(group.zoom);
    ADD(group.scroll);
    ADD(group.drawGrid);
    ADD(group.magnetGrid);
    ADD(group.drawImageBack);
    ADD(group.linkedPage);
    ADD(group.backColor);
    ADD(group.imageBack);
    ADD(group.imageMode);
    ADD(group.fixtures);
    ADD(group.matrices);
    ADD(group.fixtureCells);
    ADD(group.selectedFixtures);
    ADD(group.selectedMatrices);
    return lines;
}

// Gives only the number of steps. DescribeShow writes their levels through DescribeStep, so a test
// of one scene that cares about them has to compare the steps as well.
QStringList DescribeScene(const CScene &scene) {
    QStringList lines = DescribeCommon(scene);
    ADD(scene.password);
    ADD(scene.standAloneIndex);
    ADD(scene.memory);
    ADD(scene.inFadeInList);
    ADD(scene.inFadeOutList);
    ADD(scene.fadeInId);
    ADD(scene.fadeOutId);
    ADD(scene.checkedIn);
    ADD(scene.checkedOut);
    ADD(scene.fadeInDelay);
    ADD(scene.fadeOutDelay);
    ADD(scene.customFadeIn);
    ADD(scene.customFadeOut);
    ADD(scene.dynamicFadeIn);
    ADD(scene.dynamicFadeOut);
    ADD(scene.jumpMode);
    ADD(scene.jumpTarget);
    ADD(scene.release);
    ADD(scene.releaseScenes);
    ADD(scene.beatMode);
    ADD(scene.button.displayInfos);
    ADD(scene.button.color);
    ADD(scene.button.defaultPicture);
    ADD(scene.button.picture);
    ADD(scene.playSound);
    ADD(scene.soundFile);
    ADD(scene.timeTrigger.hasStart);
    ADD(scene.timeTrigger.startDate);
    ADD(scene.timeTrigger.startTime);
    ADD(scene.triggers[CScene::PauseTrigger]);
    ADD(scene.triggers[CScene::BeamOnTrigger]);
    ADD(scene.triggers[CScene::BlackOutTrigger]);
    ADD(scene.triggers[CScene::SpeedTrigger]);
    ADD(scene.triggers[CScene::DimmerTrigger]);
    ADD(scene.triggers[CScene::PhasingTrigger]);
    // Only the names of the masks go in, since the scene holds pointers to them; DescribeShow
    // writes their channels. The local is called masks because ADD takes its label from the
    // expression.
    QStringList masks;
    for (const Mask *mask : scene.masks) {
        masks += mask->name;
    }
    ADD(masks);
    // Goes through the whole grid and notes just the channels that are set, each as universe and
    // address. With only address 7 of universe 1 active the line is: active = ["1.7"]. With none
    // it is: active = [].
    QStringList active;
    for (int universe = 0; universe < kMaxUniverses; ++universe) {
        for (int address = 0; address < kUniverseChannels; ++address) {
            if (scene.active.Test(universe, address)) {
                active += QStringLiteral("%1.%2").arg(universe).arg(address);
            }
        }
    }
    ADD(active);
    ADD(scene.steps.Count());
    ADD(scene.firstPassLength);
    return lines;
}

// Of the effects only the count is compared, so a change inside one of them doesn't show in these
// lines.
QStringList DescribeEffectScene(const CEffectScene &scene) {
    QStringList lines = DescribeCommon(scene);
    ADD(scene.levelTriggers);
    ADD(scene.effects.Count());
    ADD(scene.dmxLevels);
    // The levels of all profiles go into one list, so each item repeats profile and mode: level
    // 255 of channel 3 in mode 0 ends in "/0 3=255".
    QStringList levels;
    for (const CEffectScene::ProfileLevels &entry : scene.profileLevels) {
        for (const CEffectScene::ProfileLevels::Level &level : entry.levels) {
            levels +=
                QStringLiteral("%1/%2 %3=%4").arg(entry.profile).arg(entry.mode).arg(level.channel).arg(level.level);
        }
    }
    ADD(levels);
    return lines;
}

QStringList DescribeButton(const CTriggerButtonData &button) {
    QStringList lines;
    ADD(button.name);
    ADD(button.password);
    ADD(button.mode);
    ADD(button.button.column);
    ADD(button.button.row);
    ADD(button.button.size);
    ADD(button.button.displayInfos);
    ADD(button.button.color);
    ADD(button.button.defaultPicture);
    ADD(button.button.picture);
    ADD(button.releaseAll);
    ADD(button.playInCurPage);
    ADD(button.triggers);
    ADD(button.timeTrigger.hasStart);
    ADD(button.timeTrigger.startTime);
    ADD(button.go);
    ADD(button.goTime);
    ADD(button.pause);
    ADD(button.timeLineIndex);
    ADD(button.markerIndex);
    ADD(button.scenes);
    ADD(button.buttons);
    return lines;
}

QStringList DescribeTimeLine(const CTimeLineData &timeLine) {
    QStringList lines;
    ADD(timeLine.name);
    ADD(timeLine.length);
    ADD(timeLine.currentTime);
    ADD(timeLine.viewStart);
    ADD(timeLine.viewWidth);
    ADD(timeLine.playLength);
    ADD(timeLine.loop);
    ADD(timeLine.playFrom);
    ADD(timeLine.keepPlaying);
    ADD(timeLine.lock);
    ADD(timeLine.lockMarker);
    ADD(timeLine.moveMarker);
    // Tracks and blocks are written flat, and only the order ties a block to its track. A block
    // that moves to the next track still shows, because its lines then come after the name of that
    // track.
    for (const CTimeLineTrack &track : timeLine.tracks) {
        ADD(track.name);
        ADD(track.kind);
        ADD(track.display);
        ADD(track.sound);
        ADD(track.wave);
        for (const CTimeBlockData &block : track.blocks) {
            ADD(block.start);
            ADD(block.stop);
            ADD(block.length);
            ADD(block.scene);
            ADD(block.holdsAtEnd);
            // Written by hand because none of the Text overloads takes a page. A block may have no
            // page, which gives "-"; a missing scene is handled by Text itself.
            lines += "page = " + (block.page ? block.page->name : QString("-"));
            ADD(block.media.file);
            ADD(block.media.length);
            ADD(block.media.loop);
            ADD(block.media.stereo);
            ADD(block.media.filter);
            ADD(block.media.filterWidth);
            ADD(block.media.filterShift);
        }
    }
    for (const CTimeMarkerData &marker : timeLine.markers) {
        ADD(marker.time);
        ADD(marker.name);
        ADD(marker.pause);
        ADD(marker.triggers);
    }
    return lines;
}

QStringList DescribeChannel(const CCustomChannel &channel) {
    QStringList lines;
    ADD(channel.type);
    ADD(channel.name);
    ADD(channel.picture);
    ADD(channel.color);
    ADD(channel.minimum);
    ADD(channel.maximum);
    ADD(channel.value);
    ADD(channel.noOverride);
    ADD(channel.triggers);
    // One line for each universe with its addresses as a list, for example "universe 2 [0 1 2]".
    for (const CCustomChannel::Addresses &target : channel.universes) {
        lines += QStringLiteral("universe %1 ").arg(target.universe) + Text(target.addresses);
    }
    // Page and scene must not be null here. Start, stop and level follow their names in this
    // order.
    for (const CCustomChannel::SceneTarget &target : channel.scenes) {
        lines += QStringLiteral("scene %1/%2 %3 %4 %5")
                     .arg(target.page->name, target.scene->name)
                     .arg(target.start)
                     .arg(target.stop)
                     .arg(target.level);
    }
    return lines;
}

QStringList DescribeShow(const ShowContent &content) {
    QStringList lines;
    // The fixtures come from the group that holds them all, so allFixturesGroup must be set, and
    // the order inside it decides the order of the lines.
    for (const CFixture *fixture : content.allFixturesGroup->fixtures) {
        const QString prefix = fixture->name;
        AddPrefixed(lines, prefix, DescribeFixture(*fixture));
        // Each fixture needs a profile, as the pointer is followed without a test.
        const CFixtureProfileData &profile = *fixture->profile;
        lines += QStringLiteral("%1 %2 mode %3, %4 channels, %5 beams")
                     .arg(prefix, profile.fixtPath)
                     .arg(profile.currentMode)
                     .arg(profile.GetChannelCount())
                     .arg(profile.GetBeamCount());
    }
    ADD(content.invertedFixtures);
    for (const auto &matrix : content.matrices) {
        AddPrefixed(lines, "matrix", DescribeMatrix(*matrix));
    }
    for (const auto &group : content.groups) {
        const QString prefix = "group " + group->name;
        AddPrefixed(lines, prefix, DescribeGroup(*group));
        // The pointer decides, not the name, so an ordinary group with the same name still gets
        // its commonPos and cropRect written.
        if (group.get() == content.allFixturesGroup) {
            ADD(group->sceneRect);
        } else {
            ADD(group->commonPos);
            ADD(group->cropRect);
        }
        for (const auto &subGroup : group->subGroups) {
            ADD(subGroup->name);
            ADD(subGroup->place.column);
            ADD(subGroup->place.row);
            ADD(subGroup->color);
            ADD(subGroup->triggers);
            ADD(subGroup->fixtures);
        }
        // The controls are kept by profile, so each line names path and mode; the same profile in
        // another mode has its own entries.
        for (const CGroup::ProfileConfigs &entry : group->presetConfigs) {
            for (const auto &config : entry.configs) {
                lines +=
                    QStringLiteral("controls of %1/%2: ").arg(entry.profile->fixtPath).arg(entry.profile->currentMode) +
                    Text(*config);
            }
        }
    }
    // This is where the channels of a mask are compared; the scenes give only its name.
    for (const auto &mask : content.masks) {
        lines += "mask " + mask->name + ' ' + Text(mask->channels);
    }
    for (const auto &page : content.pages) {
        // The fields of a page have no prefix. They stand before its scenes and buttons, so the
        // last page name above a scene tells where it belongs.
        ADD(page->name);
        ADD(page->drawPicture);
        ADD(page->picture);
        ADD(page->displayMode);
        ADD(page->triggers);
        for (const auto &scene : page->scenes) {
            AddPrefixed(lines, scene->name, DescribeScene(*scene));
            // The steps come straight after their scene and share one prefix, so their order in
            // the text is the order in which the scene holds them.
            for (const auto &step : scene->steps) {
                AddPrefixed(lines, scene->name + " step", DescribeStep(*step));
            }
        }
        for (const auto &button : page->buttons) {
            AddPrefixed(lines, button->name, DescribeButton(*button));
        }
    }
    for (const auto &scene : content.effectScenes) {
        AddPrefixed(lines, "effect", DescribeEffectScene(*scene));
    }
    for (const auto &button : content.fadingButtons) {
        ADD(button->name);
        ADD(button->position);
        ADD(button->triggers);
        ADD(button->fadeOut);
        ADD(button->fadeIn);
    }
    for (const auto &preset : content.posPresets) {
        // This line marks the start of each preset, so a preset without entries still counts and
        // two presets can't run into one.
        lines += "position preset";
        for (const CPositionPreset::Entry &entry : preset->entries) {
            lines +=
                QStringLiteral("%1: %2 %3").arg(entry.fixture->id).arg(entry.position.pan).arg(entry.position.tilt);
        }
    }
    const CTimeLineSet &times = content.timeLineSet;
    ADD(times.currentTab);
    ADD(times.playing);
    ADD(times.visible);
    ADD(times.onTop);
    ADD(times.maximized);
    ADD(times.videoRect);
    for (const CTimeLineData &timeLine : times.timeLines) {
        AddPrefixed(lines, "time line", DescribeTimeLine(timeLine));
    }
    ADD(content.commandPositions);
    for (const auto &channel : content.customChannels) {
        AddPrefixed(lines, "channel", DescribeChannel(*channel));
    }
    ADD(content.effectsTriggerSet);
    ADD(content.effectsPicturePath);
    ADD(content.effectsPictureMode);
    ADD(content.effectsPictureOn);
    ADD(content.saAreaBounds);
    ADD(content.saDefaultScenes);
    ADD(content.fixturesLocked);
    ADD(content.artNetNodes);
    return lines;
}
