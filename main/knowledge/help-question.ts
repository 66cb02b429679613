const greeting =
  /^(?:hey|hi|ok|okay|so|um|norvanta|hallo|hola|bonjour|salut|ciao|こんにちは|你好|您好)[,!、，！\s]+/u

/** Ways in which people ask how something is done, or complain that it isn't, by language. */
const patterns: readonly RegExp[] = [
  /[?？]$/,
  /^how (do|can|would|should|does|did) (i|we|you|it|norvanta)\b/,
  /^how to\b/,
  /^how (is|are)\b/,
  /^(what|whats|what's) (is|are|does|do|can|happens|about)\b/,
  /^what's\b/,
  /^where (is|are|do|can|does)\b/,
  /^why (is|are|does|doesn't|doesnt|do|don't|dont|isn't|isnt|won't|wont|can't|cant|did)\b/,
  /^(can|could) (i|we|norvanta)\b/,
  /^(is|are) (there|it|norvanta)\b/,
  /^(does|do) (norvanta|it|the)\b/,
  /^do (i|we)\b/,
  /^(should|shall) (i|we)\b/,
  /^which\b/,
  /^(help|explain|teach)\b/,
  /^show me how\b/,
  /^tell me (about|how)\b/,
  /^i (don't|dont|do not|can't|cant|cannot) (know|understand|find|get|figure)\b/,
  /^(is|are) (my|the|this|these)\b/,
  /\b(not|isn't|isnt|doesn't|doesnt|won't|wont|can't|cant|stopped) (work|working|respond|responding|hear|hearing|listen|listening|show|showing|load|loading)\b/,
  /\b(doesn't|doesnt|won't|wont|can't|cant|does not) (understand|recognize|react|type|open|start)\b/,

  /^(wie|was|wo|wohin|warum|wieso|weshalb|welche[rsn]?|wofür|womit|woher)\b/,
  /^(kann|könnte|soll|darf|muss) (ich|man|norvanta)\b/,
  /^(gibt es|hilfe|hilf mir|erkläre?|zeig mir,? wie|sag mir,? wie)\b/,
  /^ich (weiß|verstehe|finde|kann) .*\bnicht\b/,
  /\b(funktioniert|geht|reagiert|antwortet|hört|versteht|lädt|startet|öffnet|erscheint) .*\bnicht\b/,

  /^¿?\s*(cómo|qué|dónde|por qué|cuál(es)?|para qué|puedo|puede norvanta|se puede|hay)(?!\p{L})/u,
  /^(ayuda|explica(me)?|explícame|enséñame|muéstrame cómo|dime cómo)(?!\p{L})/u,
  /^no (sé|entiendo|encuentro|puedo)(?!\p{L})/u,
  /\bno (me |se )?(funciona|responde|escucha|oye|entiende|carga|abre|aparece)\b/,

  /^(comment|pourquoi|où|que|quoi|quel(le)?s?|à quoi|qu'est-ce|est-ce qu|puis-je|peut-on|norvanta peut|y a-t-il)(?!\p{L})/u,
  /^(aide|explique|montre-moi comment|montrez-moi comment|dis-moi comment|dites-moi comment)/,
  /^je (ne )?(sais|comprends|trouve|peux|vois) pas\b/,
  /\bne (me |m'|se |s')?\p{L}+ (pas|plus)\b/u,

  /^(come|cosa|che cosa|cos'è|dove|dov'è|perché|quale|quali|a cosa|posso|si può|norvanta può|c'è|ci sono)(?!\p{L})/u,
  /^(aiuto|spiega(mi)?|mostrami come|dimmi come)(?!\p{L})/u,
  /^non (so|capisco|trovo|riesco)(?!\p{L})/u,
  /\bnon (mi |si )?(funziona|risponde|sente|ascolta|capisce|carica|apre|appare)\b/,

  /どう|どこ|なぜ|どれ|何|とは|方法|やり方|使い方|ですか|ますか|教えて/,
  /(動|聞こえ|反応し|表示され|認識され|開か|入力され)(か)?(ない|ません|なく)/,

  /怎么|怎样|如何|什么|哪里|哪儿|哪个|为什么|能不能|可以.*吗|吗[?？]?$|是否/,
  /(没有?|不|无法)(反应|响应|工作|能用|起作用|显示|听|识别|打开|加载)/,
]

const LONGEST = 200

/** Whether somebody asks about something, rather than wanting it done. */
export const isHelpQuestion = (text: string): boolean => {
  const asked = text.trim().toLowerCase().replace(/[‘’]/g, "'").replace(greeting, '')
  return asked !== '' && asked.length <= LONGEST && patterns.some((pattern) => pattern.test(asked))
}
