#pragma once

// The version of the data files that the hot update keeps current.
inline int G_DataVersion = 0;          // as the app started
inline int G_CurrentDataVersion = 347; // follows an update; this figure until the local manifest is read
