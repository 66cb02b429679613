/** How an instruction to save a file reads in one language. */
interface Wording {
  readonly save: string
  readonly file: string
  /** Makes an instruction say the opposite. */
  readonly not: string
}

const english: Wording = {
  save: 'save|write|create',
  file: 'file|report|document|markdown',
  not: "(?:never|not|don['’]t|no)(?:\\s+\\S+){0,2}\\s+(?:save|write|create)",
}
const others: readonly Wording[] = [
  {
    save: 'speicher(?:e|n|t)|sicher(?:e|n)|schreib(?:e|en|t)?|erstell(?:e|en|t)',
    file: '\\S*datei|\\S*bericht|\\S*dokument',
    not: 'nicht|nie|niemals|keine?[nrsm]?|ohne',
  },
  {
    save: 'guard(?:a|e|ar|as)|escrib(?:e|a|ir|es)|cre(?:a|e|ar|as)',
    file: 'archivo|fichero|informe|documento',
    not: 'no|nunca|sin|ning[uú]n',
  },
  {
    save: 'enregistre[rz]?|sauvegarde[rz]?|écri(?:s|re|vez)|crée[rz]?',
    file: 'fichier|rapport|document',
    not: "ne|n['’]\\S*|pas|jamais|sans|aucun",
  },
  {
    save: 'salva(?:re)?|scriv(?:i|ere|a)|crea(?:re)?',
    file: 'file|rapporto|relazione|documento',
    not: 'non|mai|senza|nessun',
  },
]
const unspaced: readonly Wording[] = [
  { save: '保存|書[くいき]|作成', file: 'ファイル|レポート|報告書|文書|ドキュメント', not: 'ない|ません' },
  { save: '保存|写|创建|生成', file: '文件|报告|文档', not: '不|别|勿' },
]

const word = (words: string): string => `(?<![\\p{L}\\p{Nd}])(?:${words})(?![\\p{L}\\p{Nd}])`
const inAnyOrder = (one: string, other: string): string => `${one}.*${other}|${other}.*${one}`

const ending = '\\.(?:md|txt|docx|xlsx|pptx|pdf|csv|html|json)'
const before = `${word('as|into|named|called|als|unter|como|comme|sous|dans|come')}\\s+|[为到成]\\s*`
const behind = '["”」]?\\s*(?:として|という名前で)'
/** The name under which something is saved, or its ending alone. Other files that are named may only be read. */
const newName = `(?:${before})(?:["“„«「][^"”»」]+|(?:an? )?\\S*)${ending}|${ending}${behind}`

/** Lines that ask for a file, each with what takes that back. */
const rules: readonly { readonly asks: RegExp; readonly not: RegExp }[] = [
  { asks: `${word(english.save)}.*(?:${word(english.file)}|${newName})`, not: word(english.not) },
  ...others.map(({ save, file, not }) => ({
    asks: inAnyOrder(word(save), `(?:${word(file)}|${newName})`),
    not: word(not),
  })),
  ...unspaced.map(({ save, file, not }) => ({
    asks: inAnyOrder(`(?:${save})`, `(?:${file}|${newName})`),
    not,
  })),
].map(({ asks, not }) => ({ asks: new RegExp(asks, 'iu'), not: new RegExp(not, 'iu') }))

/** Whether following these instructions leaves a file behind. */
export const asksForFile = (instructions: string): boolean =>
  instructions.split('\n').some((line) => rules.some(({ asks, not }) => asks.test(line) && !not.test(line)))
