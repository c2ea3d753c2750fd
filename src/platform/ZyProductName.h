#pragma once

/// The plug-in whose library this is. Its settings' folder, its windows and its threads carry the name.
const char* ZyGetProductName() noexcept;
/// For another plug-in than ZyQuorlith, or a program, before it reads settings, starts threads or opens windows. The
/// name must be a literal.
void ZySetProductName(const char* name) noexcept;
