#pragma once

#include <map>
#include <string>

/// Every picture, model and effect that rows of the data files name, by the path it is looked up with. The value tells
/// a row that names it.
std::map<std::string, std::string> ListPictures();
