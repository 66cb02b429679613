import type { RecordedStep } from './records.ts'

/** What browsers call the field for addresses. */
const addressField =
  /address bar|address field|address and search (?:bar|field)|enter (?:web )?address|search or (?:enter|type)(?: a)?(?: web)? (?:address|url)|smart search field|omnibox|location bar/i
const newTab = /new tab/i
const webAddress =
  /^(?:(?:https?|file):\/\/\S+|www\.\S+|localhost(?::\d+)?(?:\/\S*)?|(?:[a-z\d-]+\.)+[a-z]{2,}(?::\d+)?(?:[/?#]\S*)?)$/i
const switchesApp = /^(?:alt|cmd|win|ctrl)\+(?:shift\+)?tab$/i
const taskBar = /running windows?|pinned/i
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
