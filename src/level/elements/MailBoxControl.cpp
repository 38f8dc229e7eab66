#include "level/elements/MailBoxControl.h"

void MailBoxControl::update(float /*dt*/) {}

void MailBoxControl::checkMailBoxClose() {}
