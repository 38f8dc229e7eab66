#pragma once

#include <string>

// What every request tells the game server about this device. The start-up fills the values in; texts
// are empty until then.
extern std::string OpendUDID; // the identity of the device
extern std::string G_Platform;
extern std::string G_PackageName;
extern std::string G_AppVersion;
extern std::string G_SystemVersion;
extern std::string G_DeviceModle;
extern std::string G_DeviceEmail;
extern std::string G_Country; // code; replaced when the server has looked the address up
extern int G_TimeZone;
extern int G_DataVersion; // of the hot update, as the app started

extern std::string Url_HttpClient; // base address of the game server, empty until it is confirmed
extern std::string PublicKey;      // the login key: the player is logged in while there is one
