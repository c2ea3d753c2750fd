# Embeds the texts of this folder in the room io, as rows {name, text} of "ZyDocuments.inc".

file(GLOB documents CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*.txt)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${documents})
set(rows "")
foreach(document IN LISTS documents)
    get_filename_component(name ${document} NAME_WLE)
    file(READ ${document} text)
    string(STRIP "${text}" text)
    string(APPEND rows "{\"${name}\", R\"document(${text})document\"},\n")
endforeach()
file(GENERATE OUTPUT ZyDocuments.inc CONTENT "${rows}")
