export const fr = `
-: le la les l un une des du de d au aux je j me m mon ma mes moi tu te t ton ta tes toi il elle on ils elles
  nous notre nos vous votre vos se s son sa ses leur leurs ce c cela ca que qu qui quoi quel quelle quels
  quelles ou comment pourquoi quand combien est es suis sont etait etre ete ai as a avons avez ont avoir avait
  peux peut pouvons pouvez peuvent pouvoir pourrais pourrait dois doit devoir faut faudrait veux veut voudrais
  vouloir fais fait faire font faites va vais vas vont aller met mets mettre marche marchent marcher
  fonctionne fonctionnent fonctionner sert servent servir utilise utiliser utilisation trouver trouve trouvent
  sais savoir viens vient venir arrive arriver tente essaie aide aider montre montrer activer active actives
  allumer_le moyen facon maniere possible chose choses quelque quelques tout toute tous toutes bien mieux tres
  trop_bien si non oui plus moins encore deja aussi juste seulement meme alors donc et mais car parce puis
  pendant avant apres depuis jusque dans sur sous avec sans_cesse pour par en y entre chez vers comme quand_je
  lorsque des_que autant rien_que deux trois peu beaucoup_de creees cree faits levant lever leve hausser
  haussant toucher touchant comporte regler_ca bonjour merci svp s_il_vous_plait question liste lorsqu puisqu
  jusqu ensemble d_un_coup coup casse quand_meme a_la_main difference choisir toujours trop reste restent
  ecran verrouille verrouiller ailleurs quatre cinq six sept huit neuf dix minute minutes heure heures
  secondes seul seule page pages remarque renomm* cherch* regard* sorti devien* devenir rend rendre rends
  rendu pense penser crois croire espere attend* attendre devant derriere joindre rejoin* suivre suit tenir
  tient tiens prend prendre prends pris porter porte paye donner connait connaitre demand_ai expliqu* lire lit
  lis oubli_* parait paraitre part partir prefer* prepar* prevoi* protege* remarqu* retourn* sent sentir_bien
  souvien* travers verifi* vois_je vieux vieil nouveau_ne jeune long longue court courte haut bas tot tard
  facile difficile simple etrange normal souvent parfois bientot aujourd_hui demain soir matin semaine mois
  annee vrai different* certain* special* principal* formel statt nouveau* nouvel* nouvelle* a_cote_d duree
  entrer entrez sort sortir attends donne compte compter garde garder manque manquer monte monter offre sentir
  touche vit vivre rester passe passer allume allument allumer allumes au_telephone sans_faire_expres
  par_erreur par_accident empecher eviter dernier derniere tester teste gerer gere reinitialiser remplir
  remplis mode sers saurais sauras fois forcement ici refaire appuie obligatoire bureau a_ma_place trucs truc
assistant: assistant* agent
dictate: dicter dicte dictes dictez dictee* dictant dictais dicterai ecri*_ce_que_je_dis
voice: voix a_la_voix avec_la_voix avec_ma_voix par_la_voix vocal vocale vocales vocaux a_l_oral oralement
  en_parlant
speak: dis dire dit parle parler parles parlons
hear: entend entends entendre entendu ecoute* ecouter ecoutes oreille saisit capte
overhear: espionn* mouchard* sur_ecoute tout_le_temps ecoutes_tout m_ecoutes_tout_le_temps
understand: comprend* compris reconnai* reconnu* reagi* reagit repond* reponse reaction ignore pige remarque
  remarquer
nothing: pas rien jamais aucun aucune sans ignore
microphone: micro micros microphone* casque
camera: camera cameras webcam*
face: visage* grimace* mimique* bouche joue_gonfl* me_vois
expression: sourcil* sourire sourires souriant souris_a clin_d_oeil clignant cligner froncant froncer geste
  gestes_du_visage
head: tete tetes hochant hocher cou inclin* pencher hochement*
pointer: pointeur* curseur* fleche
mouse: souris
click: cliqu* clic clics appuie appuyer appuy*
button: bouton* lien liens icone*
panel: panneau panneaux barre_laterale volet
side: cote cotes bord coin gauche droite
hide: cache cacher masque masquer gene gener recouvre disparait replier embete
move: deplac* bouger bouge bougeant mettre tourne tourner bouge_pas pousser
shortcut: raccourci raccourcis combinaison_de_touches au_lieu_de_parler plutot_que_de_parler
hotkey: alt_p alt_x alt_d alt_v
key: clavier claviers touche touches ctrl ctrl_s entree
command: commande commandes ordre ordres
control: control* command* commander piloter pilote diriger
program: programme programmes logiciel* application* appli applis
own: propre propres perso persos personnalis* personnel* invent* a_moi sur_mesure
create: creer cree crees ajout* definir fabriquer
change: chang* modifi* regler regle remplac* ajust* configurer basculer passer passe choisi* renomm*
delete: supprim* effac* enlever fermer_mon cloturer resilier vider
account: compte inscrit inscription je_me_suis_inscrit*
password: mot_de_passe mots_de_passe mdp
signin: deconnect* me_connecter se_connecter ma_session identifier
email: email* e_mail* mail mails courriel* newsletter
organization: organisation organisations
team: equipe equipes entreprise collegue* membre* collaborateur* societe boite chef patron
invite: invit* rejoindre faire_entrer
skill: competence competences skill skills
marketplace: place_de_marche extension extensions module_complementaire faits_par_d_autres faites_par_d_autres
  faits_par_d_autres_gens faites_par_d_autres_gens
others: autres d_autres_gens communaute autrui deux_personnes plusieurs_personnes soeur frere mere pere maman
  papa fils fille ami amie amis famille voisin*
somebody: quelqu_un qui_peut tiers des_gens qui_ecoute qui_voit
install: install* telecharg*
share: partag* publi* proposer copie copies transmettre
connector: connecteur* mcp integration*
connect: relier relie reli* connecte connecter brancher branche synchronis* associer lier
service: agenda agendas calendrier* service services google_agenda agenda_google
project: projet projets
schedule: planifi* programmer regulierement recurrent* repet*
everyday: chaque_jour chaque_matin chaque_semaine chaque_lundi chaque_soir tous_les_jours tous_les_matins
  toutes_les_semaines tous_les_lundis tous_les_soirs quotidien* chaque_mois chaque_nuit toutes_les_nuits
task: tache taches travail* boulot
whole: entier entiere complet* integral* de_a_a_z plusieurs_etapes tous_mes toutes_mes tous_les
automate: automatis*
entrust: confier confie deleguer faire_faire s_occupe laisser_faire
model: modele modeles
slow: lent lente lents lentement lenteur* longtemps autant_de_temps tant_de_temps trop_de_temps traine rame
  ramer ramait accelerer mettre_du_temps eternite
memory: memoire espace_disque espace disque place_sur stockage
crash: plante planter plantage bloque fige figee gele crash*
language: langue langues
tongue: anglais* allemand* francais* espagnol* italien* japonais* chinois* polonais* portugais* neerlandais*
  arabe
letters: lettres caracteres police polices taille_du_texte taille_des_caracteres ecriture
bigger: grand grande grands grandes agrandir agrandi* plus_gros gros grossir petit petits petite petites
  taille reduire reduit
dark: sombre sombres mode_nuit theme fond_noir noir en_noir
see: vois voir vue contraste* couleur* lisible*
sounds: son bruit* tonalite bipe sonne sonnerie
text: texte textes phrase phrases paragraphe* passage*
write: ecri* redig* gener* taper tape
selected: selectionn* selection surlign*
reword: reformul* amelior* corrig* reecri* poli polie plus_aimable retravaill* orthographe grammaire fautes
shorten: raccourcir raccourcisse resum* abreg* plus_court condens*
translate: tradui* traduct*
gone: disparu* perdu* nulle_part passe_mon passe_ce passee s_est_pas_affiche envole* volatilis* affiche
  affichee apparu retrouve_pas retrouve_plus trouve_pas trouve_plus oublie oublier pas_ete_insere
earlier: hier avant_hier ancien* precedent* semaine_derniere derniere_fois l_autre_jour vieux cette_nuit
history: historique*
chat: conversation* discussion*
again: retrouver retrouve recuper* revoir reprendre relire a_nouveau revenir revient reviens
stop: arret* stopp* annul* interromp* fin_a mettre_fin terminer desactiv* eteindre couper coupe coupez
pause: pause un_moment un_instant quelques_minutes un_peu taire silence tais couper_la_parole
first_ask: me_demand* sans_demander demande_avant confirm* autoris* permission* approuv* mon_accord mon_avis
  sans_me sans_mon
danger: danger* sur securite abim* casser confiance payer acheter
privacy: confidenti* vie_privee prive privee mes_donnees donnees_personnelles secret
internet: internet en_ligne cloud serveur serveurs hors_ligne reseau connexion wifi avion envoyes_en_ligne
send: envoy* envoie* transm* part_sur finit stock* conserv* garde quitte quitter arrive_dans arrivee
  que_deviennent que_devient
record: enregistr* filme filmer gardes gardez retiens
game: jeu jeux jeux_video manette jouer
play: jouer joue joues
computer: windows macos ordinateur* pc ordi portable deux_ordinateurs deux_pc
another: autre deuxieme second deux_ordinateurs deux_pc aussi_sur
device: telephone* appareil appareils tablette* smartphone*
remote: a_distance depuis_le_canape
start: demarr* ouvr* lanc* s_ouvr* ouvert* rouvr*
itself: automatique* automatiquement tout_seul toute_seule de_lui_meme
boot: demarrage redemarr* mise_en_marche boot allume_l_ordi* allume_mon_ordi* allume_mon_pc allume_le_pc
  allumer_l_ordi* allumer_mon_ordi* allumage
always: tous_les_programmes toutes_les_applications tous_les_logiciels chaque_programme partout
  n_importe_quel*
api: api script scripts developpeur* mon_propre_programme mon_programme mon_code
call: appeler appel interroger utiliser_depuis t_appeler
teach: apprendre_a_norvanta apprendre_a_l enseign* montrer_a montre_a_norvanta en_me_regardant apprenne
  apprendre_une apprenne_a imit* reprodui* te_montre te_montrer apprends_en apprendre_en
fast: vite rapide* vitesse sensib* plus_rapide
drift: deriv* tremble* saute s_eloigne s_en_va tout_seul immobile file_dans gliss*
wrong: faux fausse mauvais* erreur* n_importe_quoi charabia mal un_mot_sur_deux la_moitie au_lieu et_pas_a
  autre_chose betise de_travers
term: mot mots nom noms vocabulaire terme termes
punctuation: ponctuation virgule* point_final a_la_ligne saut_de_ligne point_d_interrogation
  point_d_exclamation deux_points guillemets
hands: sans_les_mains mains_libres sans_mes_mains handicap* paralys* bras main mains poignet* doigts
where: ou_est ou_sont
first_steps: premiers_pas debut* commenc* introduction apercu visite mode_d_emploi tutoriel* guide
  viens_d_installer par_ou
ai: ia intelligence_artificielle
sayable: je_peux_dire puis_je_dire je_dois_dire dois_je_dire faut_il_dire on_peut_dire
  quelles_commandes_y_a_t_il quelles_commandes_existent toutes_les_commandes liste_des_commandes
  ce_que_je_dois_dire
byvoice: a_la_voix avec_la_voix avec_ma_voix par_la_voix a_l_oral en_parlant
theirs: annuler_ma_commande suivre_ma_commande ma_reservation cette_page ce_site de_ma_messagerie
  de_mon_mail de_mes_mails
elsewhere: windows macos teams meilleur* historique_de_recherche historique_de_navigation python
features: fonctions fonctionnalites sait_faire peut_faire capable tu_sers a_quoi_tu_sers sais_faire_quoi
  tu_sais_faire tu_peux_faire_quoi qu_est_ce_que_tu_sais quoi_tu_sers tu_sers_a_quoi a_quoi_sers_tu
window: fenetre fenetres
close: ferm* reduire agrandir_la_fenetre ferme_le
file: fichier* dossier* telechargements
importing: importer importe exporter exporte
restrict: bloque_par limit* restrein* interdi* acces_a accede* acces interdit
field: champ champs champ_de_texte
several: plusieurs deux_boutons meme_nom
menu: menu menus interface onglets onglet
consume: mange bouffe consomme
scroll: defil* tourner_les_pages
wake: reveill*
search: cherch* trouver trouve ou_sont
background: arriere_plan
weekday: lundi mardi mercredi jeudi vendredi samedi dimanche
number: numero numeros chiffre chiffres
glasses: lunettes
asked: demande_avant ai_demande
sort: ranger range trier trie
quit: quitter quitte fermer ferme
update: mise_a_jour mises_a_jour mettre_a_jour a_jour version actualiser
uninstall: desinstall*
offline: hors_ligne sans_internet sans_connexion sans_wifi
llm: modele_de_langage modeles_de_langage modele_de_langue
beeps: sons bips bip signaux_sonores
undo: annuler defaire revenir_en_arriere
automode: mode_auto mode_automatique
owncommand: propres_commandes propres_phrases propres_mots commandes_a_moi
writings: lettre lettres poeme* courrier
shop: boutique magasin
purpose: sert_a_quoi servent_a_quoi a_quoi_sert c_est_quoi
`
