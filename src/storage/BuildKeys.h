#pragma once

// Set by the build: what the save is keyed with, and the password of the configuration archive. The
// pack that ships with the app has to be made with the same two.
extern const char* const SavePassPhrase;
extern const char* const ArchivePassword;
