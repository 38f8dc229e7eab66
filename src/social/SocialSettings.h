#pragma once

// Set by the build.
extern const char* const WechatAppId;
extern const char* const WechatAppSecret;
extern const char* const WechatAddress; // of its sign-in service
extern const char* const ShareAddress;  // followed by the name of a share link
extern const char* const PartnerAccount;
