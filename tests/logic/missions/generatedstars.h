#pragma once

/// Makes stars of every level and size from many seeds, each twice, and names the seed of one that breaks a rule.
void CheckRedStars(int numSeeds);
void CheckWhiteStars(int numSeeds);
void CheckBlueStars(int numSeeds);
