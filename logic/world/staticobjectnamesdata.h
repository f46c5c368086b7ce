#pragma once

#include "logic/core/datarow.h"

/// A name for planets, or for players who have not chosen theirs.
struct LogicStaticObjectNamesData : LogicData {};
