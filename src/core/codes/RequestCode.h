#pragma once

// The six-digit code that goes with a request: HOTP (RFC 4226) of the counter, which is the request's
// client time in seconds, under a key given as base32 text of 1 to 160 characters. -1 for a key that
// can't be used. From any thread.
int generateCode(const char* key, unsigned long counter);
