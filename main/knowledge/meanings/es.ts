export const es = `
-: el la los las lo un una unos unas de del al a yo me mi mis mio tu te ti tus se su sus le les nos nuestro
  nuestra nuestros nuestras usted ustedes que quien quienes cual cuales como donde adonde cuando cuanto cuanta
  cuantos_son por porque para es son era ser soy esta_ahi estoy estan_ahi he has ha hemos han haber hay habia
  puedo puede pueden puedes poder podria debo debe tengo tiene tienen tener quiero quiere querer quisiera hago
  hace hacen hacer haga hecho hechas hechos haciendo va voy van ir vaya meto mete meter pongo pone uso usa
  usar utilizo utilizar sirve sirven servir funciona funcionan funcionar encuentro encuentra encontrar
  se_puede saber sabe ayuda ayudar ayudame muestra activo activa activar activado manera forma modo modo_de
  posible cosa cosas algo todo toda todos todas bien mejor muy mas menos aun todavia ya tambien solo_para
  solo_una si y o u e pero aunque mientras antes despues desde hasta en con sin_que sobre bajo entre hacia
  aqui ahi alli ahora entonces otra_cosa vez veces una_vez todo_el_rato dos tres poco mucho mucha hola gracias
  favor pregunta lista tocar tocando levantando levantar levanto ojo tanto_para desde_que nada_mas acabo
  apenas junto juntos golpe falta roto igualmente a_mano diferencia siempre abierto_hay demasiado enciend*
  encend* pasa pasar sigue pantalla encendido bloqueo bloquear otro_sitio cuatro cinco seis siete ocho nueve
  diez minuto minutos hora horas segundos pagina paginas cada renombr* salgo sale_bien convert* volverse
  delante detras seguir_igual dar da doy dan dej_que explic* intent* lee leer leo suben prefer* prepar*
  proteg* recuerd* acuerd* sentir_me travers* comprob* joven baj_ot* temprano tarde dificil* simple* normal*
  menudo pronto hoy manana noche semana mes ano verdad* diferente* especial* principal* formal nuevo nueva
  nuevos nuevas significa junto_a tiempo miro mirar entro entrar entra pienso pensar creo espero esperar sigo
  seguir tomo tomar llevo llevar conozco gano ganar quedo quedar queda subo noto parece toco vivo viejo vieja
  larga corto corta alto alta raro rara al_telefono por_telefono sin_querer por_accidente por_error vuelvo_a
  ultimo ultima ultimos evitar evito impedir impido probar pruebo gestionar gestiono editar edito restablecer
  rellenar relleno quedan tienes necesitas sabes haces eres vas fuerza alguna algun sitio contigo esa esos
  llevas quede salga salgas saque a_la_fuerza por_fuerza oficina en_mi_lugar juntas juntar mismo misma
  guardar_juntas
assistant: asistente* agente
dictate: dictar dicta dictas dicto dicte dictes dictado* dictada* dictando dictaba dictarle dictarte dictemos
  escrib*_lo_que_digo
voice: voz voces con_la_voz con_mi_voz por_voz a_viva_voz vocal vocales hablando
speak: digo decir dice dicho hablo hablar habla hablarle hable hablas hablarte hablado
hear: oye oyes oir oido oiga oigo escuch* pilla capta
overhear: espia* espiar todo_el_tiempo escuchando_siempre me_estas_escuchando me_escuchas_todo_el_rato
  me_escuchas_todo_el_tiempo
understand: entiend* entend* reconoc* reaccion* respond* comprend* ignora caso pilla entera no_nota
nothing: no nada nunca ningun ninguna sin ignora
microphone: microfono* micro micros auriculares auricular
camera: camara camaras webcam* camarita
face: cara caras facial* mueca* boca me_ves
expression: ceja* sonreir sonrisa* sonrio sonriendo guin* parpade* fruncir gesto gestos
head: cabeza* cabece* cuello inclin*
pointer: puntero* cursor cursores flecha
mouse: raton ratones
click: clic clics cliqu* pulsar pulso pulse pincho pinchar hacer_clic
button: boton botones enlace* icono*
panel: panel paneles barra_lateral
side: lado lados borde esquina izquierda derecha
hide: tapa tapar oculta ocultar estorba molesta cubre esconder plegar escond* fastidi* oculto escondo
move: mover mueve muevo moviendo desplaz* poner giro girar mueva muevan
shortcut: atajo atajos combinacion_de_teclas en_vez_de_hablar en_lugar_de_hablar
hotkey: alt_p alt_x alt_d alt_v
key: teclado teclas tecla ctrl ctrl_s intro enter
command: comando comandos orden ordenes frase_propia
control: control* manej* dirigir gobernar
program: programa programas aplicacion* app apps
own: propio propios propia propias personaliz* invent* a_medida
create: crear creo anad* agreg* definir hacer_mis hacerme
change: cambi* modific* ajust* reemplaz* configurar pongo poner reasign* elij* elegir escog* renombr*
  cambio_el_nombre
delete: borr* elimin* suprim* dar_de_baja darme_de_baja quitar quito quita
account: mi_cuenta cuenta cuentas cuenta_de registre registr* me_he_registrado me_registre
password: contrasen* clave
signin: cerrar_sesion cierro_sesion iniciar_sesion inicio_sesion sesion
email: correo correos email* e_mail*
organization: organizacion organizaciones
team: empresa companer* colega* miembro* equipo_de_trabajo mi_equipo jefe jefa
invite: invit* unir* unirme incorporar
skill: habilidad habilidades
marketplace: tienda_de_extensiones extension extensiones marketplace complemento* hechas_por_otra_gente
  hechos_por_otra_gente hechas_por_otros hechos_por_otros
others: otros otras otra_gente otras_personas comunidad demas dos_personas varias_personas hermana hermano
  madre padre mama papa hijo hija amigo amiga amigos familia vecin*
somebody: alguien quien_puede terceros quien_escucha nadie quien_ve
install: instal* descarg* bajar bajo
share: compart* public* ofrecer copia copias pasar_le
connector: conector conectores mcp integracion*
connect: conectar conecto conecta conect* vincul* enlazar sincroniz* enganch*
service: calendario* agenda agendas servicio* google_calendar calendario_de_google
project: proyecto proyectos
schedule: programar programo programada* periodic* planific* repet* recurrente*
everyday: cada_dia cada_manana cada_semana cada_lunes cada_noche cada_mes todos_los_dias todas_las_mananas
  todas_las_semanas todos_los_lunes diari* semanal* todas_las_noches
task: tarea tareas trabajo trabajos encargo
whole: enter* complet* varios_pasos de_principio_a_fin todos_mis todas_mis todos_los
automate: automatiz*
entrust: encarg* deleg* encomend* confiar haga_por_mi ocuparse ocupe_de encargarse
model: modelo modelos
slow: lent* tarda tardar tardas tarda_tanto tanto_tiempo mucho_tiempo demora* acelerar eternidad
memory: memoria espacio disco almacenamiento
crash: bloquea bloqueado cuelga colgado congela congelado se_cierra_solo
language: idioma idiomas lengua lenguas
tongue: ingles aleman frances espanol italiano japones chino portugues catalan
letters: letra letras fuente fuentes tamano_del_texto tamano_de_letra
bigger: grande grandes agrand* aument* pequen* tamano ampliar reducir encoger cuanto_ocupa
dark: oscuro oscura modo_nocturno modo_noche fondo_negro modo_claro negro
see: veo ver vista contraste* color* legible*
sounds: sonido ruido* tono tonos suena
text: texto textos frase frases parrafo* pasaje
write: escrib* escrit* redact* gener* teclear
selected: seleccion* marcado marcada marque resalt*
reword: reescrib* reformul* mejor* corrig* correg* pul* mas_amable cortes ortografia gramatica faltas
shorten: acort* resum* abrevi* mas_corto condens*
translate: traduc* traduz*
gone: desaparec* perdid* ninguna_parte ido_a_parar no_aparec* aparec* esfumad* no_encuentro no_lo_encuentro
  olvidado olvide no_se_inserto no_se_ha_insertado
earlier: ayer anteayer anterior* antigu* semana_pasada mes_pasado ultima_vez el_otro_dia anoche
history: historial*
chat: conversacion* chat chats
again: recuper* volver_a encontrar_de_nuevo otra_vez retomar releer vuelva volver vuelve
stop: parar paro pare parado detener deteng* detien* cancel* deje dejar dejo termin* interrump* desactiv*
  apag* finalizar apago
pause: pausa pausar un_rato silenci* un_momento callar calle calla silencio
first_ask: me_pregunt* sin_preguntar* preguntar_antes confirm* permiso* autoriz* aprob* sin_mi consultarme
  pregunta
danger: peligr* segur* danar romper confiar pagar comprar
privacy: privacidad privad* confidencial* mis_datos datos_personales secreto
internet: internet en_linea nube servidor servidores sin_conexion red wifi avion suben subir
send: envi* transmit* acaba acaban va_a_parar guarda guardan almacen* sale llego llega sale_de que_pasa_con
  que_ocurre_con
record: grab* filmando filma guardas almacenas
game: juego juegos videojuego* jugar mando
play: jugar juego juega
computer: windows macos ordenador* computador* pc portatil equipo dos_ordenadores los_dos_ordenadores
another: otro segundo otra dos_ordenadores los_dos_ordenadores tambien_en
device: movil moviles telefono* dispositivo* tableta* smartphone*
remote: distancia remoto remota
start: arranc* arranque abr* inici* ejecut* lanzar abiert* reabr*
itself: automatic* por_si_solo solo sola por_su_cuenta
boot: arranque reinici* prend* enciendo_el_ordenador enciendo_mi_ordenador encender_el_ordenador
  enciendo_el_pc enciendo_el_portatil encienda_el_ordenador encender_el_pc encender_mi
always: todos_los_programas todas_las_aplicaciones cualquier_programa cualquier_aplicacion todas_partes
api: api script scripts desarrollador* mi_propio_programa mi_programa mi_codigo
call: llamar llamo acceder invocar llamarte
teach: ensen* mostrar_a mostrarle viendome imit* repita te_lo_enseno te_enseno aprendes mirandome te_muestro
fast: rapid* velocidad sensib* deprisa
drift: desvia se_va salta tiembl* se_mueve_solo quiet* se_escapa deriva desliz* se_va_siempre
wrong: equivoc* error* incorrect* mal una_de_cada_dos la_mitad mitad en_vez en_lugar y_no_a al_reves
term: palabra* nombre nombres vocabulario termino terminos
punctuation: puntuacion coma comas punto_y_aparte nueva_linea salto_de_linea signo_de_interrogacion
  interrogacion exclamacion dos_puntos comillas
hands: sin_manos manos_libres sin_usar_las_manos las_manos discapac* brazo brazos mano manos muneca* dedos
where: donde_esta donde_estan
first_steps: primeros_pasos empez* empiez* comenz* introduccion guia tutorial* manual acabo_de_instalar
  por_donde_empiezo
ai: ia inteligencia_artificial
sayable: puedo_decir tengo_que_decir hay_que_decir debo_decir se_puede_decir que_comandos_hay
  todos_los_comandos lista_de_comandos lo_que_tengo_que_decir lo_que_digo_para
byvoice: con_la_voz con_mi_voz por_voz hablando a_viva_voz
theirs: mi_pedido mi_reserva esta_pagina este_sitio esta_web de_mi_correo de_mi_email
elsewhere: windows macos teams mejor mejores historial_de_busqueda historial_de_navegacion python
features: funciones capacidades puede_hacer sabe_hacer capaz sabes_hacer para_que_sirves que_sabes
  puedes_hacer que_haces_tu que_eres_capaz para_que_estas
window: ventana ventanas
close: cerrar cierr* minimizar maximizar cerrado
file: archivo* carpeta* fichero* descargas
importing: importar importo exportar exporto
restrict: bloqueada_por bloqueado_por limit* restring* prohib* acceso_a acceso acceder permite
field: campo campos campo_de_texto
several: varios varias dos_botones mismo_nombre
menu: menu menus interfaz pestanas pestana
consume: come ocupa consume
scroll: desplazar bajar_la_pagina subir_la_pagina pasar_la_pagina pasar_paginas
wake: despert*
search: busc* encontrar encuentro consigo conseguir
background: segundo_plano
weekday: lunes martes miercoles jueves viernes sabado domingo
number: numero numeros numerito*
glasses: gafas
asked: pedi pedido pregunte
sort: ordenar ordena organizar clasificar
quit: salir salgo cerrar cierro
update: actualiz* version versiones
uninstall: desinstal*
offline: sin_internet sin_conexion sin_wifi
llm: modelo_de_lenguaje modelos_de_lenguaje modelo_linguistico
beeps: sonidos pitido* pita pitando
undo: deshacer deshago deshace
automode: modo_auto modo_automatico
owncommand: propios_comandos propias_frases mis_comandos propias_palabras mis_propias mis_propios
writings: carta cartas poema* poesia*
shop: tienda
purpose: para_que_sirve para_que_sirven que_es_un que_son
`
