#include "tests/engine/gallery.h"

#include <dlfcn.h>
#include <link.h>

// Graphics drivers keep some memory until the program ends. The leak checker can tell that only while
// they are loaded, so they stay.
void engine::keepDriversLoaded() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}
