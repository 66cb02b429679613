export const de = `
-: der die das den dem des ein eine einen einem einer eines ich mich mir mein meine meinen meinem meiner wir
  uns unser unsere unseren du dich dir dein deine sie ihr ihre ihren ihm ihn es er man wer wen wem was wo
  woher wohin womit wofur wozu wodurch worauf warum wieso weshalb wann wie welche welcher welches welchen
  welchem ist sind war waren sein bin bist wird werden wurde werde hat habe haben hatte hast kann kannst
  konnen konnt konnte soll sollte muss musst mussen mochte will wollen darf durfen lasst lass lasse lassen
  geht gehen gehe ging macht mache machen gemacht tut tun tue gibt gibts finde finden findet bekomme bekommen
  bekommt kriege kriegt kriegen komme kommt kommen brauche braucht brauchen nutze nutzen benutze benutzen
  verwende verwenden funktioniert funktionieren funktionierte klappt klappen lauft laufen steht stehen bleibt
  bleibe halte halt halten hole holen sorge sorgen sehe_ich stelle_ich schaffe schaffen versuche versuchen
  weiss wissen zeige zeigt hilfe hilft helfen frage aktiviere aktivieren aktiviert schalte schalten schaltet
  einschalten anschalten ein_schalten etwas alles einmal mal nochmal und oder aber doch nur noch schon auch so
  sehr ganz_einfach ganz_ganz viel viele mehr wenig jetzt gerade eben immer_wieder dauernd standig plotzlich
  obwohl sobald wahrend wenn falls dass damit dafur davon daran darauf dabei dazu darin bevor nachdem bis seit
  mit von vom zu zum zur in im ins an am auf aus bei beim fur uber um unter vor nach durch gegen ohne_dass als
  denn weil da dort hier_im hin her rein raus ab ein_aus bitte danke hallo ja nein moglich richtig gut besser
  am_besten einfach dinge sachen sache geben gelten gilt uberhaupt eigentlich lege legen extra zwei drei paar
  voll liste stuck anfassen beruhren drehe drehen hebe heben anheben hochzieh* zusammen sofort von_hand
  gebrochen trotzdem gleich gleichen heissen unterschied wahle immer erst fange irgendwo nirgendwo offen
  bildschirm woran passiert passieren genau sperre woanders anderswo dasteht gelaufen vier funf sechs sieben
  acht neun zehn minute minuten stunde stunden sekunden anruhren allein alleine selber seite_nicht bringe gern
  benenn* umbenenn* schaue schaut trete tritt beitret* klingt nennt sitzt liegt liegen zieht fangt bringt
  tragt trifft denkt wartet passt pruft reicht speicher_ich sucht teil_mit uberleg* vergleich* verlier*
  vermeid* verpass* verschwend* versteh_ich vertrag* wechsel_ich wunder* wunsch* zahl_ich merkt meint erwart*
  erklar* erreich* erreicht erhalt* bestell* betracht* entscheid* gewinn* handel* losen lost nehme nimm nimmt
  ruft schick_ich setze setzt stimm_ab tausch_ich unterscheid* alt alte neu_machen jung lang lange kurz_mal
  hoch niedrig fruh spat leicht schwer einfacher schwierig normal ublich oft manchmal selten spater bald heute
  morgen abend woche monat jahr echt anders bestimmt* besonder* nach_neuen statt vorne davor neu neue neuen
  neuer neues neben bedeutet kleine klingen nennen sitzen ziehen bringen tragen denken glaube hoffe warte
  warten passen prufen spart suche suchen merken rufen nehmen am_telefon telefoniere telefonieren aus_versehen
  versehentlich weiter verhindere verhindern vermeiden letzte letzten letztes verwalte verwalten bearbeite
  bearbeiten zurucksetzen teste testen ausfullen ausfulle modus anzeigen anzeige bleiben brauchst kommst
  machst gehst siehst merkst wirst willst mochtest funktionierst hilfst stellst unbedingt lage mitmachst ran
  rausfinden rauskriegen zwingend buro stelle_von an_meiner_stelle gleiche
assistant: assistent* agent agenten
dictate: diktier* diktat* vordiktier* reindiktier* eindiktier* schreibt_was_ich_sage schreibt_was_ich_spreche
  aufschreibt_was_ich_sage
voice: stimme stimmen per_stimme mit_der_stimme mit_meiner_stimme mit_stimme sprachsteuer* sprachbefehl*
  sprachkommando* sprachbedien* sprachein* per_sprache mit_sprache durch_sprechen zuruf
speak: sage sag sagen sagt gesagt rede reden redet gerede spreche sprechen spricht gesprochen sprech
hear: hort horen hore horst gehort zuhor* zugehor* mithor* mitgehor* mithort zuhort lausch* lauscht hinhor*
  bekommt_nur mitbekomm*
overhear: belausch* abhor* abgehor* spionier* ausspion* mitles* die_ganze_zeit_mit hort_alles_mit
  horst_du_alles horst_du_immer horst_du_mir_die_ganze_zeit_zu
understand: versteh* versteht verstand* verstand erkenn* erkannt reagier* reaktion kapier* ignorier* begreif*
  antwortet missversteh* merkt bemerkt
nothing: nicht nichts nie niemals kein keine keinen ohne mehr_nicht ignoriert
microphone: mikro mikros mikrofon* headset*
camera: kamera kameras kamerasteuer* webcam*
face: gesicht* mimik mund grimasse* wange* siehst_du_mich
expression: augenbraue* augenbrauen braue* lacheln lachle lachelst zwinker* blinzel* stirnrunzel*
  gesichtsausdr*
head: kopf kopfes kopfbeweg* kopfmaus nicken nicke hals neige neigen kopfdreh* kopfneig* kopfhalt* kopfneigung
pointer: zeiger mauszeiger* cursor* pfeil
mouse: maus maus* kopfmaus
click: klick* mausklick* klicke anklick* angeklick* druck drucke drucken antipp* tippen_auf draufdruck*
button: knopf knopfe schaltflache* button* buttons link links symbol symbole
panel: panel panels bedienfeld* seitenleiste leiste
side: seite rand ecke linke rechte rechts bildschirmrand andere_seite nach_links nach_rechts
hide: verdeck* verdeckt ausblend* versteck* im_weg stort einklapp* wegklapp* ausgeblendet uberdeck* nervt
  blende verstecke
move: verschieb* beweg* verleg* verschob* schieben setzen schiebe schiebt
shortcut: tastenkurzel* tastenkombi* kurzbefehl* hotkey* shortcut* kurzel statt_zu_reden statt_zu_sprechen
  anstatt_zu_sprechen anstatt_zu_reden
hotkey: alt_p alt_x alt_d alt_v
key: tastatur* taste tasten strg strg_s strg_c enter eingabetaste
command: befehl* sprachbefehl* kommando* sprachkommando*
control: steuer* sprachsteuer* bedien* gesteuert lenken
program: app apps programm programme programmen anwendung* software programms programmes
own: eigen eigene eigenen eigener eigenes selbst individuell* erfinden erfind* ausdenken
create: erstell* anleg* lege legen angelegt hinzufug* hinzuzufug* fuge definier* einricht* festleg*
change: ander* geandert umstell* umstelle stelle_ich stellt wechs* anpass* verstell* umbeleg* andere_taste
  einstell* tauschen umander* auswahl* wahle wahlen benenn* umbenenn*
delete: losch* gelosch* entfern* loszuwerden kundig* schliesse_ich_mein loswerden
account: konto kontos benutzerkonto* account nutzerkonto* registrier* angemeldet_bin
password: passwort* kennwort*
signin: abmeld* abgemeldet melde_ich_mich melde_mich ausloggen auslogg* anmeld* einlogg* logge angemeldet
  einzulogg*
email: e_mail* mail mails email* newsletter* mailadresse*
organization: organisation*
team: team firma firmen kolleg* mitglied* unternehmen betrieb mitarbeiter* chef chefin vorgesetzte*
invite: einlad* eingelad* einzulad* lade_ich beitret* hinzuhol* dazuhol*
skill: skill skills fahigkeit fahigkeiten
marketplace: marktplatz erweiterung* plugin* von_anderen_gemacht* von_anderen_leuten_gemacht*
others: andere_leute anderen andere anderer leuten fremde fremden community nutzern zwei_leute mehrere_leute
  zwei_personen schwester bruder mutter vater mama papa sohn tochter freund freunde freundin freunden familie
  nachbar*
somebody: jemand jemanden wer_kann dritte dritten irgendwer wer_hort mensch wer_bekommt wer_sieht
install: installier* herunterlad* runterlad* herunterzulad*
share: teile teilen geteilt veroffentlich* weitergeb* anbieten kopie* weitergeben gebe_ich_jemandem gebe_ich
  gebe_ich_ein gebe_ich_meine
connector: konnektor* mcp integration*
connect: verbind* verbund* verknupf* anbind* koppel* synchronisier* anschliess*
service: kalender* dienst dienste online_kalender google_kalender outlook_kalender
project: projekt projekte projekten projekts projektordner
schedule: zeitplan* geplant* plane planen eingeplant* regelmassig* wiederkehrend* wiederhol*
everyday: jeden_tag jeden_morgen jeden_montag jeden_abend jeden_freitag jede_woche taglich wochentlich
  monatlich jeden_monat morgens abends bestimmte_zeit bestimmten_zeit jede_nacht nachts
task: aufgabe aufgaben arbeit arbeiten auftrag auftrage
whole: ganz ganze ganzen ganzes komplett* gesamt* vollstandig* mehrere_schritte alle_meine alle_dateien
automate: automatisier* automatisierung* arbeitsablauf*
entrust: uberlass* ubergeb* ubergebe abgeb* abnehm* erledig* ubernehm* ubertrag* ubernimmt
model: modell modelle modells
slow: langsam* langsamer so_lange zu_lange sehr_lange ewig* trodel* lahm* braucht_lange dauert schneller_mach*
  lange_braucht warte_ewig
memory: speicher speicherplatz arbeitsspeicher platz festplatte platz_brauchst
crash: absturz* sturzt abgesturzt hangt hangen_geblieben aufgehangt aufhangt eingefroren friert
language: sprache sprachen anzeigesprache bediensprache
tongue: englisch* deutsch* franzosisch* spanisch* italienisch* japanisch* chinesisch* polnisch* turkisch*
  portugiesisch* russisch*
letters: schrift schriften schriftgrosse* buchstabe* textgrosse* schriftart
bigger: grosser* gross grosse grossen vergrosser* klein kleiner winzig* hochstell* verkleiner*
dark: dunkel* dunkl* dunkles_design dunkle_design nachtmodus dark_mode helles_design farbschema schwarz
see: sehe sehen sehschwach* kontrast* farbe farben lesbar*
sounds: ton gerausch* klang klange piept klingelt
text: text texte texts textes texten satz satze satzes absatz absatze passage* formulierung*
write: schreib* geschrieben* verfass* generier* tippt getippt aufschreib* aufsetz* formulier* tippen
selected: markiert* markier* ausgewahlt* auswahl
reword: umformulier* umzuformulier* verbesser* korrigier* umschreib* umgeschrieben hoflich* freundlicher
  uberarbeit* rechtschreib* tippfehler* grammatik*
shorten: kurze kurzen gekurzt kurzer kurzt verkurz* zusammenfass* fasse zusammenzufass* zusammengefasst
translate: ubersetz* ubersetzt
gone: weg verschwunden verloren verschwindet nirgends nirgendwo fehlt hin_ist abgeblieben geblieben
  nicht_angekommen nicht_erschienen finde_nicht nicht_mehr_finden finde_den_text_nicht nicht_finden vergessen
  nicht_eingefugt
earlier: gestern vorgestern fruher* letzte_woche letzten_monat letztes_mal vorhin alte alten neulich damals
  heute_nacht altes altem
history: verlauf verlaufs historie
chat: chat chats gesprach* unterhaltung*
again: wieder wiederfind* wiederzufind* wiederherstell* zuruck zuruckhol* nachles* weiterfuhr* fortsetz*
  nochmal
stop: stopp* stoppe beend* beende abbrech* brech* anhalt* angehalten aufhor* hor_auf unterbrech* schalte_aus
  ausschalt* abschalt* hore_ich_auf
pause: pause pausier* stumm* kurz kurz_mal eine_weile moment_lang weghoren schweigen ruhig still leise
first_ask: frag*_mich frage*_vorher nachfrag* ohne_zu_fragen ungefragt bestatig* erlaubnis erlaub* genehmig*
  zustimm* um_erlaubnis vorher_fragen fragt nachzufragen
danger: gefahrlich* gefahr sicher sicherheit schaden kaputt* vertrauen bezahl* kauft
privacy: datenschutz privat* vertraulich* geheim* personliche_daten meine_daten privatsphare
internet: internet online cloud server* hochlad* hochgeladen offline netz wlan ins_netz internetverbindung
  flugzeug flug funkloch
send: geschickt schickt schicken gesendet sendet senden ubertrag* ubermittel* landet landen gespeichert
  speichert weitergegeben verlasst verlassen angekommen was_passiert_mit was_geschieht_mit
record: aufnehm* aufnahme* aufgenommen aufzeichn* aufgezeichnet zeichnet nimmt_auf mitschneid* filmt filmen
  filme gefilmt aufnimmt speicherst behaltst merkst_du_dir_was
game: computerspiel* videospiel* spiele_mit spiel spiele spielen spielst zocken gamen gamepad joystick
  spielcontroller
play: spiele spielen spielst zocken
computer: windows macos computer* rechner* pc laptop* notebook zwei_computern zwei_rechnern beiden_computern
another: anderen anderer anderes zweiten zweiter zweites weiteren fremden zwei_computern zwei_rechnern
  beiden_computern auch_auf auch_am
device: handy handys telefon gerat gerate geraten tablet* smartphone* fernseher
remote: fernsteuer* aus_der_ferne fernbedien* vom_sofa
start: start* gestartet offne* offnen geoffnet aufgeh* geht_auf hochkomm* aufrufen
itself: automatisch* von_selbst von_allein* autostart allein
boot: hochfahr* hochgefahren neustart* neu_starte autostart booten anmache angeht anschmeiss* rechnerstart
  systemstart rechner_einschalt* computer_einschalt* pc_einschalt* rechner_anschalt* computer_anschalt*
  computer_anmach* pc_anmach* schalte_den_computer schalte_den_rechner
always: jedem_programm allen_programmen allen_apps jeder_app uberall egal_in_welch* egal_welch*
  programmubergreif*
api: api skript skripte schnittstelle* entwickler* eigenes_programm eigenen_programm meinem_programm
  programmcode
call: aufruf* ansprech* anspreche zugreif* dich_rufen
teach: beibring* beigebracht vormach* vormache zeige_ich zusehen zuschauen anlern* abschau* lernt_es abguck*
  nachmach* bringe_ich bringe_ich_ihm dir_zeige dir_einmal_zeige es_dir_einmal vormache* vormachen zuschaust
  lernst_du zusiehst abschaust
fast: schnell schneller schnelle geschwindigkeit empfindlich* rasant* rast schnellst* schnellsten
drift: wandert wandern driftet abdrift* wackel* zitter* stillhalt* ruhig_halt* stillhalte haut_ab lauft_weg
  zappel* springt rutsch* gleitet
wrong: falsch* fehler* verkehrt unsinn kauderwelsch jedes_zweite_wort nur_die_halfte die_halfte statt anstatt
  etwas_anderes was_anderes etwas_ganz_anderes schlecht
term: wort worter worte eigennamen name namen begriff* fachbegriff* fachworter
punctuation: satzzeichen komma kommas punkt_setz* zeilenumbruch neue_zeile fragezeichen ausrufezeichen
  doppelpunkt anfuhrungszeichen
hands: ohne_hande freihandig hande_frei nicht_bewegen behindert* gelahmt arm arme handgelenk* finger hande
  hand
where: wo_ist wo_sind wo_bleibt wo_steckt
first_steps: erste_schritte anfang* anfange einsteig* einfuhrung uberblick anleitung* loslegen tour touren
  einstieg handbuch womit_fange anfangen fange_ich_an gerade_erst
ai: ki kunstliche_intelligenz
sayable: ich_sagen_kann kann_ich_sagen kann_ich_alles_sagen muss_ich_sagen was_sage_ich sagen_darf
  welche_befehle_gibt_es welche_kommandos_gibt_es alle_befehle alle_sprachbefehle liste_der_befehle
  befehlsliste sagen_muss ich_sagen_muss
byvoice: per_stimme mit_der_stimme mit_meiner_stimme per_sprache durch_sprechen mit_sprache mit_stimme
theirs: meine_bestellung meiner_bestellung meine_buchung diese_seite dieser_seite diese_website
  meinem_mailkonto meinem_e_mail_konto meiner_mail meiner_e_mail
elsewhere: windows macos teams beste besten bestes billigste* browserverlauf suchverlauf python mein_job
  meinen_job
features: funktionen moglichkeiten was_kann_norvanta was_ist_norvanta alles_kann kann_norvanta_alles
  was_kannst_du kannst_du_alles kannst_du_eigentlich_alles wofur_bist_du wozu_bist_du was_machst_du
  wofur_kann_ich_dich was_kannst_du_eigentlich wofur_bist_du_eigentlich wozu_bist_du_eigentlich
window: fenster fensters
close: schliess* geschlossen minimier* maximier* zumach*
file: datei dateien ordner ordners downloads
importing: import* export*
restrict: gesperrt einschrank* beschrank* verbiet* zugriff zugreif* verboten erlaubt_nicht
field: textfeld* eingabefeld* feld
several: mehrere zwei_knopfe gleich_heissen gleichen_namen
menu: menu menus oberflache reiter
consume: frisst verbraucht belegt
scroll: scroll* blatter*
wake: weck* aufweck* aufwach*
search: such* schaue schauen woher wo_finde wo_bekomme wo_gibt
background: hintergrund*
weekday: montag dienstag mittwoch donnerstag freitag samstag sonntag einmalig montags freitags
number: zahl zahlen nummer nummern ziffer*
glasses: brille
asked: gefragt gebeten
sort: aufraum* sortier* ordne ordnen
quit: beend* schliess* zumach* herunterfahr*
update: aktualisier* update* neue_version neuen_version neueste_version neuesten_version version
  auf_den_neuesten_stand
uninstall: deinstallier* herunterbekomm* runterbekomm* runter
offline: offline ohne_internet ohne_internetverbindung ohne_wlan
llm: sprachmodell*
beeps: tone toene signalton* piep* signaltone piepst piepen gepiepse
undo: ruckgangig zurucknehmen nehme_zuruck
automode: auto_modus modus_auto automatikmodus
owncommand: eigene_befehle eigenen_befehl eigene_satze eigene_worter eigene_kommandos
writings: brief briefe briefen gedicht gedichte
shop: laden shop geschaft
purpose: wozu_ist wofur_ist wozu_sind wofur_sind was_ist_ein was_sind
`
