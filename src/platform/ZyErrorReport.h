#pragma once

using ZyErrorSink = void (*)(const char* utf8);

/// Takes the report of a failure that nobody waits for, and discards it unless a sink is set. Never throws.
void ZyReportError(const char* utf8) noexcept;

/// For tests and developers' programs; a null pointer discards reports again. The sink must not throw.
void ZySetErrorSink(ZyErrorSink sink) noexcept;
