#pragma once

#include "client/view/info/inforows.h"
#include "logic/ships/moduledata.h"

/// In a sentence or two.
std::string DescribeModule(const LogicModuleData& module);
/// What a module of that level does in that kind of star, line by line.
void AddModuleStats(const LogicModuleData& module, int level, LogicModuleData::StarType star, InfoRows& rows);
