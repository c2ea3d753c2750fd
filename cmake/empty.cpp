// CMake wants a source for every library. The plug-in's needs none: all its code comes from the rooms.
