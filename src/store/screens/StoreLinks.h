#pragma once

// The web pages that the subscriptions' popups lead to. Their addresses are settings of the build.
enum class StoreLink { PrivacyPolicy, TermsOfUse, HowToCancel, ManageSubscriptions };

void openStoreLink(StoreLink link);
