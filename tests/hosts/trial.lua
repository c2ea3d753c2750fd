-- What the trials in Ardour share.

function expect(condition, text)
   if not condition then error("FAILED: " .. text) end
end

-- Its number in the list, and the one that its automation has.
function findParameter(plugin, name)
   local instance = plugin:to_insert():plugin(0)
   for number = 0, instance:parameter_count() - 1 do
      local port = instance:nth_parameter(number, false)
      if instance:parameter_label(port) == name then return number, port end
   end
   expect(false, "the parameter " .. name)
end

-- Within half a minute.
function eventually(condition, text)
   for _ = 1, 600 do
      if condition() then return end
      ARDOUR.LuaAPI.usleep(50000)
   end
   expect(false, text)
end

-- New tracks in no group, stereo unless it says otherwise. From Ardour 9 on, that has a type, too.
function makeTracks(session, count, inputs)
   local hasType, noGroup = pcall(function() return ARDOUR.RouteGroup() end)
   return session:new_audio_track(inputs or 2, 2, hasType and noGroup or nil, count, "Track", ARDOUR.PresentationInfo.max_order,
                                  ARDOUR.TrackMode.Normal, true)
end

-- Runs the step that the command names, and prints that it is done, or why not.
function run(steps)
   AudioEngine:set_backend("None (Dummy)", "", "")
   local isDone, failure = pcall(steps[arg[1]])
   print(isDone and "done: " .. arg[1] or failure)
   -- Ardour reads the names of MIDI instruments meanwhile, and aborts where it has to end before that.
   local function readsNames()
      return io.popen("cat /proc/$PPID/task/*/comm"):read("a"):find("MIDNAMLoader")
   end
   while readsNames() do ARDOUR.LuaAPI.usleep(50000) end
   quit()
end
