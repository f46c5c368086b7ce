#pragma once

// Every class of the simulation by name: headers need no more of each other.

// Stars, sectors and what stands or flies there

// Ships, modules, fights and minds

// Players, alliances, orders and missions
