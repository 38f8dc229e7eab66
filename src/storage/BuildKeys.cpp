/*
 * Gives the two build macros one definition that other code links to.
 */
#include "storage/BuildKeys.h"

const char* const SavePassPhrase = SAVE_PASS_PHRASE;
const char* const ArchivePassword = ARCHIVE_PASSWORD;
