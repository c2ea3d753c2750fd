# For the trials in Ardour: its program with the version, such as "ardour8", or the end of the trial where there is none.
ardour=$(basename "$(find /usr/bin -name 'ardour*-lua' | sort -V | tail -1)" -lua)
[ -n "$ardour" ] || exit 77
export LD_LIBRARY_PATH=/usr/lib/$ardour
