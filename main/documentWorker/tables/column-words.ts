/** What people call columns, in the languages that Norvanta speaks. Hardly anybody has such a word in a cell below. */
const words = new Set(
  [
    'account address age amount answer article author balance birthday brand category city client code colour comment company contact cost country course currency customer date day department description distance duration email employee gender grade guest group height hour id ingredient item kind language list location mail member model month name note number owner paid participant person phone place player point position price product project pupil quantity question qty reason region remark result room sample score shop size sku status stock street student subject supplier task teacher team time title town type unit value visitor volunteer week weight year',
    'adresse alter anzahl artikel aufgabe autor bemerkung beschreibung betrag bezahlt bestand betreff bezeichnung datum dauer einheit empfänger fach farbe frage gast gäste gewicht größe gruppe jahr kategorie klasse konto kosten kunde land lehrer liste mannschaft marke menge mitarbeiter mitglied mitglieder monat name notiz nr nummer ort person position preis produkt projekt punkte raum rolle saldo schüler spieler stadt straße strasse stunde stück tag teilnehmer telefon titel typ uhrzeit verein währung wer wert wo woche wohnort zeit zimmer zutat zweck',
    'année auteur catégorie classe commentaire compte coût devise durée désignation effectif fournisseur heure invité jour libellé lieu membre mois montant nom nombre numéro participant pays personne poids prix produit prénom quantité remarque rue réponse salle semaine solde tâche téléphone titre ville âge élève équipe',
    'alumno apellido artículo año calle cantidad categoría ciudad cliente clase comentario concepto correo coste costo cuenta descripción dirección día duración edad equipo fecha grupo hora importe invitado jugador lugar mes moneda monto nombre nota número país participante persona peso precio pregunta producto profesor punto respuesta sala semana socio tarea teléfono tipo título valor',
    'alunno anno articolo attività autore categoria città cognome commento compito conto data descrizione domanda durata età giorno giocatore gruppo importo indirizzo luogo mese nome numero ora ospite paese partecipante prezzo prodotto quantità regione risposta settimana squadra telefono titolo valuta valore',
    '名前 氏名 品名 商品 項目 内容 種類 分類 日付 日時 曜日 月 年 時間 価格 単価 金額 数量 個数 番号 説明 備考 題名 タイトル 著者 質問 答え 回答 担当 担当者 顧客 会員 住所 都市 国 場所 電話 年齢 点数',
    '姓名 名称 名字 商品 产品 项目 类别 类型 日期 时间 月份 年份 星期 价格 单价 金额 数量 编号 序号 说明 备注 标题 作者 问题 答案 任务 状态 客户 会员 地址 城市 国家 地点 电话 年龄 分数',
  ]
    .join(' ')
    .split(' '),
)
/** Of words that are written as one, such as "Gesamtpreis". */
const endings = /.(?:datum|nummer|preis|betrag|kosten|name|menge|番号|金額|価格|金额|价格|编号)$/
const bracketed = /[([].*/
/** "Prix" counts in "Prix de vente", as "price" does in "Retail price". */
const beforePreposition = /^(\S+)\s+d(?:e|u|es|el|i|ella|ei)?(?:\s|['’]).*/

/** Whether a text is what people usually call a column. */
export const isColumnWord = (text: string): boolean => {
  const name = text.toLowerCase().replace(bracketed, '').replace(beforePreposition, '$1')
  const word = /[\p{L}\p{M}]+(?=[^\p{L}\p{M}\p{N}]*$)/u.exec(name)?.[0] ?? ''
  return (
    [word, word.replace(/[ns]$/, ''), word.replace(/e[ns]$/, '')].some((form) => words.has(form)) ||
    endings.test(word)
  )
}
