# The VST 3 SDK's interfaces. Both the plug-in and our own host use them.
find_path(ZY_VST3_SDK pluginterfaces/vst/ivstaudioprocessor.h REQUIRED PATH_SUFFIXES vst3sdk
    PATHS /usr/share/juce/modules/juce_audio_processors/format_types/VST3_SDK)

add_library(vst3_interfaces STATIC ${CMAKE_SOURCE_DIR}/cmake/vst3-editor-ids.cpp)
if(EXISTS ${ZY_VST3_SDK}/public.sdk/source/vst/vstinitiids.cpp)
    # Debian 12 has no package of their own, only one that carries their sources.
    target_sources(vst3_interfaces PRIVATE
        ${ZY_VST3_SDK}/pluginterfaces/base/coreiids.cpp
        ${ZY_VST3_SDK}/pluginterfaces/base/funknown.cpp
        ${ZY_VST3_SDK}/public.sdk/source/vst/vstinitiids.cpp)
else()
    foreach(library IN ITEMS sdk pluginterfaces)
        find_library(ZY_VST3_${library} ${library} REQUIRED PATH_SUFFIXES vst3sdk)
        target_link_libraries(vst3_interfaces PUBLIC ${ZY_VST3_${library}})
    endforeach()
endif()
target_include_directories(vst3_interfaces SYSTEM PUBLIC ${ZY_VST3_SDK})
target_compile_definitions(vst3_interfaces PUBLIC RELEASE=1)
target_compile_features(vst3_interfaces PUBLIC cxx_std_20)
# Nobody deletes an interface: its object counts references.
target_compile_options(vst3_interfaces PRIVATE -w -fvisibility=hidden INTERFACE -Wno-non-virtual-dtor)
