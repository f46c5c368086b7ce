#pragma once

#include "client/view/info/inforows.h"
#include "logic/ships/moduledata.h"

/// What it does, in a sentence.
std::string DescribeModule(const LogicModuleData& module);
/// How to use it and what it costs. Empty: there is nothing to add.
std::string AdviseOnModule(const LogicModuleData& module);
/// What a module of that level does in that kind of star, line by line.
void AddModuleStats(const LogicModuleData& module, int level, LogicModuleData::StarType star, InfoRows& rows);
