-- Two steps of one trial, each in a process of its own: "make" makes a session with a track for each format of the test
-- effect, and three of its parameters in Touch mode; "play" expects that a user has drawn each of them upwards, that it
-- is back at its old value, and that the plug-in follows the curve.
-- usage: ardourN-lua ardour-touch.lua make|play SESSION_FOLDER

dofile(debug.getinfo(1).source:match("@(.*/)") .. "trial.lua")

local folder = arg[2]
local formats = {
   { type = ARDOUR.PluginType.VST3, id = "54617276656C6F6E5A7954655A795465" },
   { type = ARDOUR.PluginType.LXVST, id = "1517900901" },
}
local names = { "Gain", "Generator - Custom morph", "Envelope - Point 3 Y" }
local seconds = 48000
local longest = 120 * seconds

local function make()
   local session = create_session(folder, "mix", seconds)
   expect(session, "a new session")
   local tracks = makeTracks(session, #formats)
   local number = 0
   for track in tracks:iter() do
      number = number + 1
      local plugin = ARDOUR.LuaAPI.new_plugin(session, formats[number].id, formats[number].type, "")
      expect(not plugin:isnil(), "an instance of " .. formats[number].id)
      track:add_processor_by_index(plugin, 0, nil, true)
      for _, name in ipairs(names) do
         local _, port = findParameter(plugin, name)
         local parameter = Evoral.Parameter(ARDOUR.AutomationType.PluginAutomation, 0, port)
         plugin:to_automatable():automation_control(parameter, true):set_automation_state(ARDOUR.AutoState.Touch)
      end
   end
   session:save_state("")
   close_session()
end

-- Whether the curve has the value within a tenth of a second.
local function passes(curve, time, value)
   for near = time - seconds // 10, time + seconds // 10, seconds // 200 do
      if math.abs(curve:eval(Temporal.timepos_t(math.max(near, 0))) - value) < 0.02 then return true end
   end
   return false
end

local function play()
   local session = load_session(folder, "mix")
   expect(session, "the saved session")
   local lanes, length = {}, 0
   for track in session:get_tracks():iter() do
      local plugin = track:nth_plugin(0)
      for _, name in ipairs(names) do
         local number = findParameter(plugin, name)
         local list = ARDOUR.LuaAPI.plugin_automation(plugin, number)
         local title = track:name() .. ", " .. name
         local first, highest = list:eval(Temporal.timepos_t(0)), 0
         for time = 0, longest, seconds // 100 do
            local value = list:eval(Temporal.timepos_t(time))
            highest = math.max(highest, value)
            if math.abs(value - first) > 0.001 then length = math.max(length, time + seconds) end
         end
         expect(highest > first + 0.05, title .. " was not recorded: " .. first .. " to " .. highest)
         expect(math.abs(list:eval(Temporal.timepos_t(longest)) - first) < 0.001, title .. " did not return")
         table.insert(lanes, { plugin = plugin, number = number, curve = list, title = title, highest = highest, heard = 0 })
      end
   end
   session:request_locate(0, false, ARDOUR.LocateTransportDisposition.MustStop, ARDOUR.TransportRequestSource.TRS_UI)
   session:request_roll(ARDOUR.TransportRequestSource.TRS_UI)
   while session:transport_sample() < length do
      ARDOUR.LuaAPI.usleep(10000)
      for _, lane in ipairs(lanes) do
         local value = ARDOUR.LuaAPI.get_processor_param(lane.plugin, lane.number, true)
         lane.heard = math.max(lane.heard, value)
         local time = session:transport_sample()
         expect(passes(lane.curve, time, value), lane.title .. " has " .. value .. " at " .. time)
      end
   end
   for _, lane in ipairs(lanes) do
      expect(math.abs(lane.heard - lane.highest) < 0.01, lane.title .. " reached only " .. lane.heard)
   end
   close_session()
end

run({ make = make, play = play })
