export const en = `
-: a an the i im ive id ill me my mine myself we us our you your youre it its he she they them their that
  thats which who whom what whats whatever where wheres when whenever why how hows is are was were be been am
  do does did done doing has have had having can could may might must shall should will would wouldnt shouldnt
  couldnt let lets get gets got getting go goes going went gone_through want wants wanted wish need needs like
  likes use uses used using try tries trying tried keep keeps kept find finds found know knows show shows
  showing seem seems happen happens mean_to look looks looking thing things stuff something anything some any
  one ones two few lot lots bit little more less much many most every each both all at in on into onto of off
  out up down to from for with about by as if or and but so too very really just only still even ever also
  already yet now then than there here while during before after until since because though although well okay
  ok hello hi hey please thanks sorry way ways possible able manage supposed someday once twice away around
  over under between instead else same such no yes not_sure work works worked working function functions
  suddenly always constantly all_the_time again_and_again anyway actually first right_now moment time day
  current currently list part kind sort type_of help helps explain tell answer question questions wondering
  own_way enable enabled activate activated active turn turns turned set sets ready_made ready made ask asks
  raise raising raised tilting shake shaking doing_that give gives giving take takes taking best good better
  bad great together by_hand choose trick whether neither difference somewhere eyes useful good_for ago minute
  stay stays screen lock exact bring three four five six seven eight nine ten minutes hour hours seconds
  touching touch easier alone page pages notice rename renames call calls called name_one look_for seen sees
  saw speak_up come comes came coming leave leaves left_off stand sit sitting sits lie lies walk run_into
  begin begins begun end_up hold holds held carry carries brings brought buy_in pay_attention pass passes pull
  pulls remember remembers remind reminds save saves saved send_it serve serves sound_more sounds_more spend
  start_to talk_about think thinks thought treat understand_how visit wait_for watch watches wear win worry
  catch check checks checking drop drops enter enters exist exists expect fall falls fix fixes follow follows
  grow guess handle handles hope imagine include join lead live matter mention miss notices offer order own
  pick plan prefer prepare prevent protect prove provide reach reaches realize receive recommend reduce refer
  refuse relate rely remain remains replace reply report require rest return returns say see_if solve stick
  suggest support suppose surprise test trust wonder worth old new young long short high low early late easy
  hard simple strange normal usual usually often sometimes never_mind next last_one later soon today tomorrow
  tonight morning evening week month year virtual real different certain special extra total main next_to mean
  means on_the_phone phone_call by_accident accidentally by_mistake managing view viewing edit editing reset
  resetting fill fill_in mode poss yourself on_my_behalf fixing necessarily office
assistant: assistant assistants agent
dictate: dictat* speech_to_text voice_typing write_what_i_say type_what_i_say writes_what_i_say
  types_what_i_say writes_down_what_i_say what_i_say_into_text
voice: voice voices vocal voice_control spoken_commands by_talking by_speaking out_loud by_voice with_my_voice
  with_voice using_my_voice by_speech with_only_my_voice just_by_talking speech_recognition speech_control
speak: say says said saying speak* spoke talk talks talking tell
hear: hear hears hearing heard listen* pick_up gets_every catch catches catching
overhear: eavesdrop* spy spies spying overhear* wiretap* snoop* listening_all_the_time always_listening
  listening_to_everything listening_to_me_all_the_time
understand: understand* understood recogni* react reacts reacting respond* misunder* misheard mishear*
  reaction reply get_me ignor* notice notices noticed
nothing: nothing not never doesnt dont isnt wont cant cannot didnt no_longer stopped fails without refuses
  wasnt havent hasnt ignores ignored ignore
microphone: microphone* mic mics headset headsets
camera: camera cameras webcam*
face: face faces facial grimac* mouth cheek* tongue_out see_me see_my_face
expression: eyebrow* brow brows smile smiles smiling smile_at wink* blink* facial_expression* frown*
head: head heads neck nod* tilt*
pointer: pointer* cursor* arrow
mouse: mouse mice
click: click* mouse_click* press presses pressing tap taps tapping push
button: button* link links icon icons checkbox*
panel: panel panels sidebar side_bar overlay norvantas_window little_window floating_window
side: side sides edge left_side right_side other_side corner left right
hide: hide hides hiding hidden cover covers covering in_the_way blocks_my blocks_the disappear* shrink
  smaller_panel fold collapse dismiss annoys annoying
move: move moves moving put drag dragging reposition
shortcut: shortcut* hotkey* key_combination* key_combo* keyboard_command* instead_of_talking
  instead_of_speaking instead_of_saying
hotkey: alt_p alt_x alt_d alt_v
key: keyboard keys key keypress ctrl_s ctrl_c ctrl_v ctrl enter return_key
command: command commands phrase phrases order orders
control: control controls controlling operate* steer steering navigate
program: app apps program programs application* software
own: own custom customi* make_up personali* invent my_commands
create: create* creating make making add adding adds define set_up build teach_it write_my_own
change: chang* replac* adjust* switch swap different_one reassign remap modify pick set_to configure choose
  rename renames
delete: delete* deleting remove* erase* clear get_rid wipe close_my cancel_my
account: account accounts subscription signed_up sign_up i_registered_with i_signed_up_with
password: password* passcode
signin: sign_out log_out logout sign_off sign_in signed_in log_in login logged signing_in logging_in
  signing_out logging_out
email: email emails e_mail e_mails mail mails newsletter*
organization: organization* organisation*
team: team teams company colleague* coworker* co_worker* teammate* employee* staff member members boss manager
invite: invit* join bring_in
skill: skill skills
marketplace: marketplace extension extensions add_on* plugin* made_by_others made_by_other_people
others: others other_people other_users somebody_else someone_else people community else_made two_people
  several_people sister brother mother father mum mom dad wife husband son daughter friend friends family
  neighbor neighbour
somebody: anybody anyone somebody someone who_can else_get third_part* strangers human who_gets who_sees
  who_else
install: install* get_more download downloaded downloading
share: share* sharing publish* offer sell give_away pass_on copy_of a_copy give_a_project pass
connector: connector* mcp integration*
connect: connect* link_up link_my hook* pair pairing sync* integrate plug_in link_norvanta
service: calendar calendars service services online_shop todo_list cloud_drive crm google_calendar
  outlook_calendar
project: project projects
schedule: schedul* recurring repeat* recur*
everyday: every_day every_morning every_week every_night every_evening every_month daily weekly monthly
  every_monday every_friday each_day each_week each_morning at_eight every_hour certain_time nightly
  each_night
task: task tasks job jobs work chore chores errand something_done
whole: whole entire complete completely everything start_to_finish several_steps all_my all_the
automate: automate automates automating automation* workflow*
entrust: entrust hand_over hand_off hand_a delegate* leave_a do_for_me do_a do_things_for take_over take_care
  let_it_do leave_it_to
model: model models
slow: slow slowly slower slowness so_long too_long very_long this_long takes_long take_long taking_long
  long_time ages forever lag lags laggy sluggish takes_a_while speed_up faster waiting minutes_to
memory: memory free_up ram storage disk disc space gigabyte*
crash: crash* freez* frozen froze stuck hang hangs hung not_responding broken
language: language languages
tongue: english german french spanish italian japanese chinese polish turkish portuguese dutch russian
  mandarin
letters: letters font fonts text_size type_size lettering print readable read_it easier_to_read
bigger: bigger larger big large enlarge* small smaller tiny size increase zoom shrink resize how_big
dark: dark_mode dark_theme night_mode dark darker light_mode light_theme theme black_background black
see: see seeing sight eyesight contrast colo*rs colo*r readable bright glare
sounds: sound tone noise
text: text texts paragraph* sentence sentences passage* words wording writing_i
write: write writes writing wrote written generat* compos* draft* typed types type typing
selected: selected select selection highlighted highlight marked mark_up
reword: rewrite* rewrit* reword* rephras* improve* polish* correct* polite* politer formal friendlier
  nicer_wording proofread* rework sound_better spelling_mistake* grammar typos spelling_errors fix_my_writing
shorten: shorten* shorter summar* sum_up condense
translate: translat*
gone: gone lost lose missing disappeared vanish* nowhere where_did where_has went swallowed never_appeared
  didnt_appear not_appear didnt_show never_showed cant_find cannot_find dont_find forgot forgotten forget
  not_inserted wasnt_inserted not_typed wasnt_typed
earlier: yesterday earlier last_week last_month last_time previous* old older before past long_ago a_while_ago
  last_night
history: history
chat: chat chats conversation*
again: again find_it find_again look_up get_back back recover restore continue reread bring_back come_back
stop: stop stops stopping end ending cancel cancels abort quit halt interrupt emergency turn_off switch_off
pause: pause pausing mute for_a_while a_while a_minute break for_a_moment quiet silent shut_up hush
first_ask: ask_me asking_me ask_before ask_first ask_permission approv* without_asking permission permissions
  my_consent confirm confirmation check_with_me my_okay my_approval
danger: danger* safe safely safety harm* break_something go_wrong trust rogue damage pay buy order_something
  pays buys spends
privacy: privacy private confidential secret personal_data my_data
internet: internet online cloud server servers upload* web wifi net offline connection plane flight airplane
  no_signal uploaded upload
send: sent send sends leave leaves leak* transmit* go_anywhere end_up stored store kept keep saved
  what_happens_to
record: record records recorded recording recordings film filmed filming films keep_what_i store_what_i
  remember_what_i_say keep_my_voice
game: game games gaming videogame* gamepad joystick play_with virtual_controller game_controller
play: play playing plays
computer: windows macos computer* pc laptop* machine macbook desktop two_computers two_laptops both_computers
another: another other_computer second other_laptop different_computer two two_computers two_laptops
  both_computers also_on as_well_on
device: phone phones tablet* device devices smartphone* ipad iphone android tv television on_my_laptop
remote: remote remotely from_afar from_the_sofa from_another_room
start: start starts starting open opens opening launch* run runs running come_up comes_up begin opened started
  launched reopen reopens
itself: automatic* automatically by_itself on_its_own autostart itself without_me
boot: boot boots booting bootup startup start_up restart* reboot* autostart switch_on_my
  switch_on_the_computer turn_on_my_computer turn_on_my_pc turn_on_the_computer turn_my_computer_on
  turn_my_pc_on switch_my power_on power_up log_into_my_computer at_login at_logon at_log_in when_i_log_in
  login_at starting_my_computer start_my_computer computer_starts computer_starts_up windows_starts pc_starts
  as_soon_as_i_log_in when_i_log_on
always: every_program every_app all_programs all_apps any_program any_app every_application any_application
  everywhere wherever whatever_program no_matter_which
api: api http script scripts endpoint* developer* my_own_program own_program my_code from_code
  programmatically python_script my_python
call: call calls calling invoke talk_to_norvanta access
teach: teach* taught demonstrat* show_it_how show_norvanta show_the_assistant watch_me watch_how learn_how
  learn_from learns repeat_it imitate repeat_what show_you learn_by_watching learn_from_me watching_me
  pick_it_up
fast: fast faster quick* speed sensitiv* too_much jumpy fastest
drift: drift* wander* jitter* jitters shak* shaky runs_away moves_away creeps slides jumps_around keep_still
  hold_still keeping_still sit_still moving_by_itself moves_by_itself slid* sliding pulls
wrong: wrong* mistake* incorrect* misspell* misheard mishear* misunder* garbled nonsense gibberish
  every_second_word half_of_what every_other_word half_the_words half_my_words instead_of something_different
  something_else different_from_what not_what_i_said
term: word words vocabulary term terms name names spell spelling jargon
punctuation: punctuation comma commas full_stop period question_mark new_line new_paragraph next_line
  line_break exclamation_mark colon quotation_marks
hands: hands_free handsfree without_hands without_my_hands no_hands use_my_hands using_my_hands disab* paraly*
  arm arms wrist wrists fingers hand hands rsi
where: where_is where_are where_did where_has wheres
first_steps: first_steps get_started getting_started beginner* begin_with tutorial* tour tours introduc*
  new_here overview where_do_i_start where_do_i_begin guide manual instructions just_installed
ai: ai artificial_intelligence
sayable: what_can_i_say everything_i_can_say what_do_i_say things_i_can_say what_to_say what_i_can_say
  all_i_can_say what_should_i_say what_commands_are_there which_commands_are_there all_commands
  all_the_commands list_of_commands every_command what_i_have_to_say what_i_must_say
byvoice: by_voice with_my_voice with_voice using_my_voice by_speaking by_talking by_speech with_only_my_voice
  just_by_talking
theirs: my_order my_booking this_page this_website this_site of_my_email of_my_mail
elsewhere: best cheapest in_word word_document ms_word microsoft_word in_teams on_teams windows in_edge
  in_notes in_mail in_numbers in_pages macos my_job search_history browser_history browsing_history python
features: features functions capabilities capable possibilities what_is_norvanta what_can_norvanta
  what_does_norvanta do_for_me what_can_you_do what_can_you_actually_do what_are_you_for what_do_you_do
  what_are_you_good_for what_else_can_you_do what_can_i_use_you_for what_are_you_actually_for
  what_are_you_here_for
window: window
close: close closes closing minimize maximize
file: file files folder folders downloads
importing: import importing export exporting
restrict: blocked restrict* limit* only_one_folder access_to off_limits forbid allowed allow allows forbidden
field: text_field text_fields text_box input_field field box
several: several two_buttons two_links both_called same_name identical more_than_one multiple
menu: menu menus settings_page display interface tabs tab
consume: eats eating eat hogs hogging uses_up takes_up fills
scroll: scroll scrolls scrolling
wake: wake wakes wake_up
search: look_for looking_for search browse where_can_i_get where_do_i_get where_can_i_find where_do_i_find
  where_do_i_look where_can_i_see
background: background waiting_in
weekday: monday tuesday wednesday thursday friday saturday sunday next_week tomorrow_morning at_noon once
number: number numbers numbered
glasses: glasses
asked: asked asked_before asked_for
sort: tidy sort sorts organize organise clean_up
quit: quit quitting exit exits close_down shut_down shut_norvanta close_norvanta leave_an leave_the
update: update* updating upgrade* newest_version latest_version new_version version versions up_to_date
uninstall: uninstall* deinstall*
offline: offline without_internet without_the_internet without_an_internet_connection
  without_internet_connection without_wifi
llm: language_model language_models llm llms
beeps: sounds beep* tones chime* sound_effects
undo: undo take_back took_back revert
automode: auto_mode mode_auto
owncommand: own_command* own_phrase* own_words own_voice_command* up_my_own my_own_words
writings: letter letters poem* postcard* email_for_me
shop: shop store
purpose: whats_a whats_an what_is_a what_are_the in_here_for used_for
`
