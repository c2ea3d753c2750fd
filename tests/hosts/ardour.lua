-- Four steps of one trial, each in a process of its own: "save" makes a session whose tracks carry the plug-in in
-- either format and moves a parameter on each; "reopen" loads the session and finds it all again; "automate"
-- plays it while the trigger for the next preset rises twice on each track, and saves it; "widen" plays mono tracks in
-- a session of its own, and makes them stereo meanwhile.
-- usage: ardourN-lua ardour.lua save|reopen|automate|widen SESSION_FOLDER

dofile(debug.getinfo(1).source:match("@(.*/)") .. "trial.lua")

local folder = arg[2]
local formats = {
   {
      type = ARDOUR.PluginType.VST3,
      id = "54617276656C6F6E5A7951725A795172",
      sideChainEffect = "54617276656C6F6E5A7953635A795363",
   },
   { type = ARDOUR.PluginType.LXVST, id = "1517900146", sideChainEffect = "1517900643" },
}
local trackCount = 4
local movedParameter = 3

local function valueOf(track)
   return 0.125 * track
end

local function save()
   local session = create_session(folder, "mix", 48000)
   expect(session, "a new session")
   local tracks = makeTracks(session, trackCount)
   local number = 0
   for track in tracks:iter() do
      number = number + 1
      local format = formats[number % #formats + 1]
      local plugin = ARDOUR.LuaAPI.new_plugin(session, format.id, format.type, "")
      expect(not plugin:isnil(), "an instance of " .. format.id)
      track:add_processor_by_index(plugin, 0, nil, true)
      ARDOUR.LuaAPI.set_processor_param(plugin, 0, 1)
      ARDOUR.LuaAPI.set_processor_param(plugin, movedParameter, valueOf(number))
   end
   expect(number == trackCount, trackCount .. " tracks")
   -- The host hands new values over with the next block.
   ARDOUR.LuaAPI.usleep(500000)
   session:save_state("")
   close_session()
end

local function reopen()
   local session = load_session(folder, "mix")
   expect(session, "the saved session")
   local number = 0
   for track in session:get_tracks():iter() do
      number = number + 1
      local plugin = track:nth_plugin(0)
      expect(not plugin:isnil(), "the plug-in on track " .. number)
      expect(plugin:to_insert():plugin(0):name() == "ZyQuorlith", "its name")
      local value = ARDOUR.LuaAPI.get_processor_param(plugin, movedParameter, true)
      expect(math.abs(value - valueOf(number)) < 1e-6, "track " .. number .. " has " .. value)
   end
   expect(number == trackCount, trackCount .. " tracks")
   close_session()
end

local function automate()
   local session = load_session(folder, "mix")
   expect(session, "the saved session")
   local halfSecond = 24000
   for track in session:get_tracks():iter() do
      local plugin = track:nth_plugin(0)
      local number, port = findParameter(plugin, "Preset trigger - next")
      local automation, points = ARDOUR.LuaAPI.plugin_automation(plugin, number)
      for index, value in ipairs({ 0, 1, 1, 0, 0, 1, 1 }) do
         points:add(Temporal.timepos_t((index - 1) * halfSecond // 2), value, false, false)
      end
      local parameter = Evoral.Parameter(ARDOUR.AutomationType.PluginAutomation, 0, port)
      plugin:to_automatable():automation_control(parameter, false):set_automation_state(ARDOUR.AutoState.Play)
   end
   session:request_roll(ARDOUR.TransportRequestSource.TRS_UI)
   while session:transport_sample() < 6 * halfSecond do ARDOUR.LuaAPI.usleep(50000) end
   session:save_state("")
   close_session()
end

-- One that begins with a single input, plays it, and has the plug-in.
local function makeMonoTrack(session, format, id, isStrict)
   for track in makeTracks(session, 1, 1):iter() do
      track:set_strict_io(isStrict)
      track:monitoring_control():set_value(1, PBD.GroupControlDisposition.NoGroup)
      track:input():nth(0):connect("system:capture_1")
      local plugin = ARDOUR.LuaAPI.new_plugin(session, id, format.type, "")
      expect(not plugin:isnil(), "an instance of " .. id)
      track:add_processor_by_index(plugin, 0, nil, true)
      return track, plugin
   end
end

-- Gives it so many channels, of which only the last one has a signal. Ardour makes two for the VST 3, and for the VST 2
-- one that it doesn't connect.
local function connectSideChain(track, plugin, width)
   local audio, insert = ARDOUR.DataType("audio"), plugin:to_insert()
   if insert:sidechain_input():isnil() then track:add_sidechain(plugin) end
   local input = insert:sidechain_input()
   while input:n_ports():n_audio() > width do input:remove_port(input:nth(width), nil) end
   while input:n_ports():n_audio() < width do input:add_port("", nil, audio) end
   for channel = 0, width - 1 do input:nth(channel):disconnect_all() end
   input:nth(width - 1):connect("system:capture_1")
   local map, trackWidth = ARDOUR.ChanMapping(), track:n_inputs():n_audio()
   for channel = 0, trackWidth - 1 do map:set(audio, channel, channel) end
   for channel = 0, width - 1 do map:set(audio, 2 + channel, trackWidth + channel) end
   insert:set_input_map(0, map)
end

local function widen()
   AudioEngine:set_device_name("DC -6dBFS (+.5)")
   local session = create_session(folder .. "-mono", "mono", 48000)
   expect(session, "a new session")
   local function isHeard(track, channel, level)
      return track:peak_meter():meter_level(channel, ARDOUR.MeterType.MeterPeak) > (level or -6) - 1
   end
   for _, format in ipairs(formats) do
      for _, isStrict in ipairs({ true, false }) do
         local title = format.id .. (isStrict and ", strict" or ", flexible")
         local track = makeMonoTrack(session, format, format.id, isStrict)
         -- Its latency is the number of channels that it treats.
         local counterTrack, counter = makeMonoTrack(session, format, format.sideChainEffect, true)
         eventually(function() return isHeard(track, 0) and isHeard(track, 1) == not isStrict end, title .. " in mono")
         eventually(function() return counter:signal_latency() == 1 end, title .. " treats one channel")
         connectSideChain(counterTrack, counter, 2)
         eventually(function() return isHeard(counterTrack, 0, -12) end, title .. ", the right of a side-chain in mono")
         for _, each in ipairs({ track, counterTrack }) do
            each:input():add_port("", nil, ARDOUR.DataType("audio"))
         end
         track:input():nth(1):disconnect_all()
         eventually(function() return isHeard(track, 0) and not isHeard(track, 1) end, title .. " in stereo")
         eventually(function() return counter:signal_latency() == 2 end, title .. " treats two channels")
         connectSideChain(counterTrack, counter, 2)
         eventually(function() return not isHeard(counterTrack, 0) and isHeard(counterTrack, 1) end, title .. ", its right")
         connectSideChain(counterTrack, counter, 1)
         eventually(function() return isHeard(counterTrack, 0) and isHeard(counterTrack, 1) end, title .. ", a mono side-chain")
      end
   end
   close_session()
end

run({ save = save, reopen = reopen, automate = automate, widen = widen })
