// The names of all countries and territories in the languages of the game, as ICU knows them.
#pragma once

#include <string>
#include <vector>

namespace Brastel {

// Writes a text for each language with the address "CountryNames/fr", in the form in which locale data is
// published as JSON. "HK-alt-short" is the short name of HK.
void BuildCountryNames(const std::vector<std::string>& languages, const std::string& outputFolder);

}
