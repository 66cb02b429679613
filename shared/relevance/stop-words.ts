/** Words that stand in every other goal and say nothing of what it is about, in the languages that people use. */
const english = [
  'about after again all also and any are been before but can could each every from had has have her here his how into its just many may might more most much must not once only onto other our out over please shall should some than that the their them then there these they this those under very was were what when where which who whom why will with would you your yours',
  'add ask create do find get give help last let like make need new next now open put read show tell today use user using want write',
]
const others = [
  'aber alle allem allen alles als auch auf aus bei bin bis bitte damit dann das dass dein deine dem den der des die dies diese diesen dieser dieses doch dort durch ein eine einem einen einer eines erstelle für gib habe haben hat hier hilf ich ihm ihn ihr ihre ist jede jeden jeder kann können mache machen mehr mein meine meinem meinen meiner mir mit nach neue neuen nicht noch nur nutze oder öffne ohne schreib schreibe schreiben schreibt sein seine sich sie sind soll über und uns unsere vom von vor wann warum was wenn wer werden wie wird wir wurde zeig zeige zum zur zwischen',
  'abre algo algún aquí como con crea cuando cuál cual dame del desde donde ella ellos entre era eres escribe escribir esta estas este esto estos está están estar hace hacer hasta haz las los más mis muestra mucho muy nos nueva nuevo nuestro otra otro para pero por porque puede puedes que qué quiero quién ser sin sobre son sus también tengo tiene todas todo todos una unas unos usa usar usted',
  'aide alors après aussi autre avant avec avoir cela ces cet cette ceux chaque comme crée créer dans depuis des deux donc écris écrire écrit elle elles est êtes être fais faire fait font ils les leur leurs lui mais mes moi mon montre même notre nos nous nouveau nouvelle ont ouvre par pas peut peux plus pour pourquoi quand que quel quelle qui quoi sans ses son sont sous sur très tous tout toute toutes une utilise vers veux vos votre vous',
  'alla alle allo anche apri che chi ciò come con cosa così crea creare dai dal dalla degli dei del della delle dello deve dopo dove ecco ella fai fammi fare fino gli hai hanno loro ma mia mie miei mio molto mostra negli nei nel nella noi non nostra nostro nuova nuovo ogni per perché però più poi prima puoi può qualche quando quanto quella quelle quelli quello questa queste questi questo scrivere scrivi scrive senza sia siamo sono sopra sotto sta sua sue sugli sui sul sulla suo tra tua tuo tutte tutti tutto una uno usa usare voglio vuoi',
  'これ それ あれ この その あの ここ する して した です ます ください お願い ため よう こと もの から まで ある いる なる 私 的 了 我 你 您 他 她 它 们 我们 你们 是 在 有 和 与 把 被 给 请 要 会 能 可以 一个 这 那 这个 那个 什么 怎么 帮 帮我 一下 使用 用',
]

const setOf = (lists: readonly string[]): ReadonlySet<string> =>
  new Set(lists.flatMap((list) => list.split(' ')))

export const stopWords = setOf([...english, ...others])
/** For those who are stricter with English words. */
export const stopWordsBesideEnglish = setOf(others)
