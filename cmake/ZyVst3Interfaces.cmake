# The VST 3 SDK's interfaces, from the package that carries its sources. Both the plug-in and our own host use them.
find_path(ZY_VST3_SDK pluginterfaces/vst/ivstaudioprocessor.h REQUIRED
    PATHS /usr/share/juce/modules/juce_audio_processors/format_types/VST3_SDK NO_DEFAULT_PATH)

add_library(vst3_interfaces STATIC
    ${CMAKE_SOURCE_DIR}/cmake/vst3-editor-ids.cpp
    ${ZY_VST3_SDK}/pluginterfaces/base/coreiids.cpp
    ${ZY_VST3_SDK}/pluginterfaces/base/funknown.cpp
    ${ZY_VST3_SDK}/public.sdk/source/vst/vstinitiids.cpp)
target_include_directories(vst3_interfaces SYSTEM PUBLIC ${ZY_VST3_SDK})
target_compile_definitions(vst3_interfaces PUBLIC RELEASE=1)
target_compile_features(vst3_interfaces PUBLIC cxx_std_20)
# Nobody deletes an interface: its object counts references.
target_compile_options(vst3_interfaces PRIVATE -w -fvisibility=hidden INTERFACE -Wno-non-virtual-dtor)
