#pragma once

#include <QStringList>

#include "tarvik/model/fixtures/custom_channel.h"
#include "tarvik/model/timeline/time_line_set.h"

class ShowContent;

// Writes down what a show file has to keep, one line for each value: "fadeIn = 300". Two records are alike when their
// lines are.

QStringList DescribeFixture(const CFixture &fixture);
QStringList DescribeGroup(const CGroup &group);
QStringList DescribeScene(const CScene &scene);
QStringList DescribeEffectScene(const CEffectScene &scene);
QStringList DescribeButton(const CTriggerButtonData &button);
QStringList DescribeTimeLine(const CTimeLineData &timeLine);
QStringList DescribeChannel(const CCustomChannel &channel);
/// All of it, each line with the place of its record before it.
QStringList DescribeShow(const ShowContent &content);
