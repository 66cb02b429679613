import type { RecordedStep } from './records.ts'

const anyOf = (...names: readonly string[]): RegExp => new RegExp(names.join('|'), 'iu')

/** The browsers' names for the field for addresses, in the languages of the interface. */
const addressField = anyOf(
  'address bar|address field|address and search (?:bar|field)|enter (?:web )?address|smart search field',
  'search or (?:enter|type)(?: a)?(?: web)? (?:address|url)|omnibox|location bar',
  'adress(?:leiste|zeile|feld)|adress- und such(?:leiste|feld)|adresse eingeben|intelligentes suchfeld',
  "barre d[’']adresses?|saisi(?:r|ssez) une adresse|champ de recherche intelligent",
  'barra de direcciones|(?:introduc|ingres|escrib)\\p{L}* (?:una |la )?direcci[oó]n|campo de b[uú]squeda inteligente',
  'barra degli indirizzi|inserisci(?: un)? indirizzo|campo di ricerca (?:smart|intelligente)',
  'アドレス(?:と)?(?:検索)?バー|URL ?を入力|スマート検索フィールド',
  '地址(?:和搜索)?栏|输入网址|智能搜索栏',
)
const newTab = anyOf('new tab|neuer tab|nouvel onglet|nueva pestaña|nuova scheda|新しいタブ|新(?:建)?标签页')
const webAddress =
  /^(?:(?:https?|file):\/\/\S+|www\.\S+|localhost(?::\d+)?(?:\/\S*)?|(?:[a-z\d-]+\.)+[a-z]{2,}(?::\d+)?(?:[/?#]\S*)?)$/i
const switchesApp = /^(?:alt|cmd|win|ctrl)\+(?:shift\+)?tab$/i
const taskBar = anyOf(
  'running windows?|pinned|ausgeführtes? fenster|angeheftet|fenêtres? en cours d|épinglé',
  'ventanas? en ejecución|anclad[oa]|finestr[ae] in esecuzione|実行中のウィンドウ|ピン留め|运行(?:的)?窗口|已固定',
)
const navigationKeys = /(?:^|\+)[tnld]$/i

const read = ({ toolArgs }: RecordedStep, name: string) => String(toolArgs[name] ?? '')

export const isAddressField = (name = ''): boolean => addressField.test(name)

/** The whole address when somebody typed one, else null. */
export const readWebAddress = (text: string): string | null => {
  const address = text.trim()
  if (!webAddress.test(address)) return null
  return /^[a-z\d+.-]+:\/\//i.test(address) ? address : `https://${address}`
}

/** Keys that take the person to the field for addresses, or open a tab with one. */
export const isNavigationShortcut = (step: RecordedStep | undefined): boolean =>
  (step?.toolName === 'shortcut' && navigationKeys.test(read(step, 'keys'))) ||
  (step?.toolName === 'press' && read(step, 'key') === 'F6')

/** Whether a step only led to the page that the other one opens. */
export const isNavigationStart = (step: RecordedStep, opening: RecordedStep): boolean => {
  const [app, other] = [read(step, 'app'), read(opening, 'app')]
  if (app && other && app !== other) return false
  if (step.toolName === 'open_app' || step.toolName === 'navigate') return true
  if (step.toolName !== 'click') return isNavigationShortcut(step)
  const target = read(step, 'target')
  return !target || isAddressField(target) || newTab.test(target) || /tab(?: ?item)?$/i.test(target)
}

/** Whether a step only brought another program to the front. */
export const isAppSwitch = (step: RecordedStep): boolean =>
  (step.toolName === 'shortcut' && switchesApp.test(read(step, 'keys'))) ||
  (step.toolName === 'click' && taskBar.test(read(step, 'target')))
