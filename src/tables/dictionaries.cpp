#include "tables/global_configure_table.h"

// The dictionaries of collections.inc. They have a file of their own, since each row type takes the compiler its time.

#define LIST(name, asset, Row, ...)
#define DICTIONARY(name, asset, Row, ...) Dictionary<Row __VA_OPT__(, ) __VA_ARGS__> GlobalConfigureTable::name;
#include "tables/collections.inc"
#undef DICTIONARY

void GlobalConfigureTable::loadDictionaries() {
#define DICTIONARY(name, asset, Row, ...) name.assign(LoadResource<Row>(asset));
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST
}
