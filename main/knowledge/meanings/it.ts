export const it = `
-: il lo la i gli le l un uno una di del dello della dei degli delle d a al allo alla ai agli alle da dal
  dallo dalla dai in nel nella nei nelle con su sul sulla sui per tra fra io mi me mio mia tu ti te tuo tua si
  se suo sua ci ce ne noi nostro nostra nostri nostre voi vostro lui lei loro che chi cosa cos quale quali
  qual come dove dov quando quanto quanta perche e ed o ma anche se_non sono sei siamo essere era stato stata
  ho hai ha abbiamo hanno avere posso puo possono puoi potere potrei potrebbe devo deve voglio vuole volere
  vorrei faccio fa fanno fare fai fatto fatta fatte fatti facendo faccia va vado vanno andare via metto
  mettere uso usa usare utilizzo utilizzare serve servono servire funziona funzionano funzionare trovo trova
  trovare so sapere aiuto aiuta aiutare mostra attivo attiva attivare attivato modo maniera possibile cose
  qualcosa tutto tutta tutti_quanti bene meglio molto molti piu meno ancora gia solo_per solo_una ora adesso
  allora poi mentre prima_di dopo appena fino senza_che sotto sopra qui li la_dove due tre poco po
  nessun_problema nemmeno neanche volta ogni_volta sempre_piu ciao grazie favore domanda elenco toccare
  toccando alzando alzare alzo entrare_in quello quella quelli quelle cio insieme subito rotto lo_stesso
  a_mano differenza sempre troppo accend* succede succedere resta schermo acceso blocco bloccare scegliere
  altrove nell male_la far quattro cinque sette otto nove dieci minuto minuti ore secondi pagina pagine ogni
  prende rinomin* divent* rendo rende davanti dietro seguo tengo tiene do dare danno conosc* prefer* prepar*
  protegg* ricord* sent_o attravers* controll_o vecchi_o giovan* presto tardi difficil* semplic* normal*
  spesso oggi domani sera mattina settimana mese anno divers* special* principal* formal* vengono viene stare
  sto sta stanno raggiung* nuovo nuova nuovi nuove significa accanto tempo guardo guardare entro entrare entra
  penso pensare credo spero seguire tenere prendo prendere porto portare lascio lasciare vinco resto restare
  leggo leggere manca carico noto sembra tocco vivo vecchio vecchia lungo lunga corto corta alto alta basso
  al_telefono per_sbaglio per_errore senza_volere evitare evito impedire impedisco ultimo ultima provare provo
  gestire gestisco reimpostare reimposto riempire riempio compilare compilo modalita restano rimangono devi
  sai servi stai preciso cui vuoi riesci alcun per_forza ufficio dell_ufficio al_posto_mio al_mio_posto stesso
  stessa usarti averti chiedo
assistant: assistente agente
dictate: dettare dettat* dettando dettavo detti dettarti dettargli si_detta dettassi scriv*_quello_che_dico
  scriv*_cio_che_dico
voice: voce vocale vocali vocalmente parlando a_voce con_la_voce con_la_mia_voce
speak: dico dire dici parlo parlare parlargli parlarti parla detto parlato
hear: sente senti sentire sentirmi sentito ascolt* coglie prende_solo
overhear: spia spiare spiarmi origlia* spiato tutto_il_tempo ascolti_sempre mi_ascolti_tutto_il_tempo
  mi_stai_ascoltando
understand: capisc* capire capito capirmi riconosc* reagisc* reagire rispond* ignora reazione accorge
nothing: non niente nulla mai nessun nessuna senza ignora
microphone: microfono microfoni cuffie
camera: fotocamera webcam telecamera videocamera riprende riprendi
face: faccia facce viso smorfi* bocca faccial* mi_vedi
expression: sopraccigli* sorrid* sorriso sorrisi occhiolino ammicc* battere_le_palpebre sbatt* gesti_del_viso
head: testa collo inclin* annuire annuisco annuendo
pointer: puntator* cursor* freccetta freccia
mouse: mouse topo
click: clic clicc* premere premo premi schiaccia*
button: pulsant* bottone bottoni link icon*
panel: pannello pannelli barra_laterale
side: lato lati bordo angolo sinistra destra
hide: copre nascond* intralcia coprire coperto chiudere_il_pannello sparire ridurre fastidio nascondo
move: spost* muov* muovere mettere giro girare muova
shortcut: scorciatoi* combinazione_di_tasti invece_di_parlare
hotkey: alt_p alt_x alt_d alt_v
key: tastiera tasti tasto ctrl ctrl_s invio
command: comando comandi ordine ordini
control: controll* comandare pilotare gestire usare_il_computer
program: programma programmi applicazion* app software
own: miei mie propri proprio personalizz* personali personale invent* mio_comando
create: creare creo creato aggiung* definire impostare
change: cambi* modific* regol* sostitu* impost* configurare metto scelg* rinomin*
delete: elimin* cancell* rimuov* rimuovere chiudere_il_mio disiscriv* tolgo togliere tolgono
account: account profilo_utente mio_conto registrato registrata mi_sono_registrat* mi_sono_iscritt*
password: password parola_d_ordine
signin: disconnett* esco uscire_da uscire_dal accedere accedo accesso login logout
email: email e_mail mail posta newsletter
organization: organizzazion*
team: azienda squadra team collegh* collega membr* gruppo ditta capo
invite: invit* entrare_a unirmi
skill: competenza competenze abilita
marketplace: marketplace estensione estensioni componenti_aggiuntivi plugin fatte_da_altri fatti_da_altri
others: altri altre_persone altrui comunita due_persone piu_persone sorella fratello madre padre mamma papa
  figlio figlia amico amica amici famiglia vicino vicina
somebody: qualcuno chi_puo terzi chi_ascolta nessuno chi_vede
install: install* scaric*
share: condivid* pubblic* offrire copia copie passare_a
connector: connettor* mcp integrazion*
connect: colleg* connett* sincronizz* agganciare
service: calendario calendari agenda servizi servizio google_calendar calendario_di_google
project: progetto progetti
schedule: pianific* programmare ricorrent* periodic* ripet*
everyday: ogni_giorno ogni_mattina ogni_settimana ogni_lunedi ogni_sera ogni_mese tutti_i_giorni
  tutte_le_mattine tutte_le_settimane quotidian* settimanal* ogni_notte tutte_le_notti
task: attivita compito compiti lavoro lavori faccend*
whole: inter* complet* da_capo_a_fondo vari_passaggi tutti_i tutte_le
automate: automatizz* automazion*
entrust: affid* deleg* far_fare far_svolgere svolg* occuparsi si_occupi occupi_di
model: modello modelli
slow: lent* tanto_tempo troppo_tempo cosi_tanto ci_mette ci_metti una_vita velocizz* un_eternita
memory: memoria spazio disco archiviazione
crash: blocca bloccato crash* impalla* impianta* congela*
language: lingua lingue
tongue: inglese tedesco francese spagnolo italiano giapponese cinese portoghese
letters: caratteri carattere font lettere scritte dimensione_del_testo
bigger: grande grandi ingrand* piccol* dimension* aument* rimpicciol*
dark: scuro scura modalita_notte tema_chiaro sfondo_nero nero buio
see: vedo vedere vista contrast* color* leggibil* vede vedono
sounds: suono rumor* suona fischia
text: testo testi frase frasi paragraf* brano brani
write: scriv* scritt* redig* gener* digit* battere
selected: selezion* evidenzi*
reword: riscriv* riformul* miglior* corregg* piu_gentile rivedere rielabor* ortografia grammatica errori_di
shorten: accorc* riassu* abbrevi* sintetizz*
translate: tradu*
gone: sparit* perso persa scompars* comparso comparsa comparse nessuna_parte finito finita dove_e_and*
  non_trovo non_lo_trovo dimentic* non_e_stato_inserito
earlier: ieri precedent* vecchi* settimana_scorsa mese_scorso ultima_volta l_altro_giorno stanotte
history: cronologia
chat: conversazion* chat
again: ritrov* recuper* di_nuovo riprendere rileggere rivedere tornare torna torni
stop: smett* smetto ferma_la fermare fermo annull* interromp* terminare disattiv* spegn* finire bloccare
  speng*
pause: pausa un_momento un_po silenzi* un_attimo tacere zitto silenzio
first_ask: mi_chied* senza_chieder* chiedere_prima conferm* permess* autorizz* approv* consenso chiedermi
  senza_il_mio
danger: pericol* sicur* dann* rompere fidar* pagare comprare
privacy: privacy privat* riservat* miei_dati dati_personali segret*
internet: internet online cloud nuvola server offline rete connessione wifi aereo caricat*
send: invia* inviat* inviare trasm* mandat* finisc* salvat* conserva* va_a_finire esce arrivato arrivata
  che_fine_fanno che_fine_fa cosa_succede_a cosa_succede_alle cosa_succede_ai
record: registr* filmando filma filmare conservi salvi
game: gioco giochi videogioc* giocare gamepad joystick
play: giocare gioco giocarci
computer: windows macos computer pc portatile due_computer due_pc
another: altro secondo un_altro altra due_computer due_pc anche_sul anche_su
device: telefono telefoni cellulare dispositiv* tablet smartphone
remote: distanza remoto remota
start: avvi* apr* parta parte partire lanciare apert* riapr*
itself: automatic* automaticamente da_solo da_sola
boot: accensione riavvi* avvio_del accendo_il_computer accendo_il_pc accendo_il_mio accendere_il_computer
  accendere_il_pc accende_il_computer accendo_il_portatile
always: tutti_i_programmi tutte_le_app tutte_le_applicazioni ogni_programma ogni_app qualsiasi_programma
  qualunque ovunque dappertutto
api: api script sviluppator* mio_programma mio_codice
call: richiamare chiamare interrogare chiamarti richiamarti
teach: insegn* mostrare_a mostrargli guardandomi imit* ripeta te_lo_faccio_vedere ti_faccio_vedere impari
  ti_mostro
fast: veloc* rapid* sensib*
drift: scappa* scivola deriva trema salta si_muove_da ferma fermo scivol*
wrong: sbagli* error* male una_parola_su_due la_meta meta invece e_non_a qualcos_altro un_altra_cosa
term: parola parole nome nomi vocabolario termine termini
punctuation: punteggiatura virgol* a_capo punto_interrogativo punto_esclamativo due_punti virgolette
hands: senza_mani senza_usare_le_mani mani_libere disabil* braccio braccia mano mani polso dita
where: dove_e dove_sono dov_e
first_steps: primi_passi cominci* iniziare inizio introduzione panoramica guida tutorial manuale
  appena_installato da_dove
ai: ia intelligenza_artificiale
sayable: posso_dire devo_dire si_puo_dire bisogna_dire quali_comandi_ci_sono tutti_i_comandi
  elenco_dei_comandi lista_dei_comandi quello_che_devo_dire cosa_devo_dire
byvoice: con_la_voce a_voce parlando con_la_mia_voce
theirs: mio_ordine mia_prenotazione questa_pagina questo_sito dalla_mia_email dalla_mia_mail dalla_mia_posta
elsewhere: windows macos teams migliore migliori cronologia_di_ricerca cronologia_di_navigazione python
features: funzioni funzionalita puo_fare sa_fare capace cosa_sai_fare a_cosa_servi sai_fare cosa_puoi_fare
  cosa_fai_tu a_che_servi a_che_cosa_servi
window: finestra finestre
close: chiud* ridurre_a massimizzare
file: file cartell* download
importing: importare importo esportare esporto
restrict: bloccata_dal* bloccato_dal* limit* restring* viet* accesso_a accesso accedere permette
field: campo campi campo_di_testo
several: diversi parecchi due_pulsanti stesso_nome
menu: menu interfaccia schede
consume: mangia occupa consuma
scroll: scorr* girare_pagina voltare_pagina
wake: svegli* risvegli*
search: cerc* trov*
background: secondo_piano in_background
weekday: lunedi martedi mercoledi giovedi venerdi sabato domenica
number: numero numeri numerin*
glasses: occhiali
asked: chiesto
sort: ordinare riordin* sistemare
quit: uscire esco chiudere chiudo
update: aggiorn* versione versioni
uninstall: disinstall*
offline: offline senza_internet senza_connessione senza_wifi
llm: modello_linguistico modelli_linguistici modello_di_linguaggio
beeps: suoni bip beep segnali_acustici
undo: annullare annullo annulla
automode: modalita_auto modalita_automatica
owncommand: comandi_miei miei_comandi propri_comandi mie_frasi frasi_mie
writings: lettera lettere poesia poesie
shop: negozio
purpose: a_cosa_serve a_cosa_servono cos_e_un cosa_sono
`
