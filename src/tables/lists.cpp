#include "tables/global_configure_table.h"

// The lists of collections.inc. They have a file of their own, since each row type takes the compiler its time.

#define DICTIONARY(name, asset, Row, ...)
#define LIST(name, asset, Row, ...) List<Row __VA_OPT__(, ) __VA_ARGS__> GlobalConfigureTable::name;
#include "tables/collections.inc"
#undef LIST

void GlobalConfigureTable::loadLists() {
#define LIST(name, asset, Row, ...) name.assign(LoadResource<Row>(asset));
#include "tables/collections.inc"
#undef LIST
#undef DICTIONARY
}
