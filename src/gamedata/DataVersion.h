#pragma once

// The version of the data files, which follows a hot update; this figure until the local manifest is read.
// G_DataVersion (net/RequestFacts.h) keeps the one that the app started with.
inline int G_CurrentDataVersion = 347;
