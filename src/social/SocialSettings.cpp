/*
 * Turns the build's macros into constants with one definition for the whole program.
 */
#include "social/SocialSettings.h"

const char* const WechatAppId = WECHAT_APP_ID;
const char* const WechatAppSecret = WECHAT_APP_SECRET;
const char* const WechatAddress = WECHAT_ADDRESS;
const char* const ShareAddress = SHARE_ADDRESS;
const char* const PartnerAccount = PARTNER_ACCOUNT;
