import type { RecordedStep } from './records.ts'
import { nameIn } from './steps.ts'

/** A call of one of the assistant's tools. */
interface RecordedCall {
  readonly tool: string
  readonly args?: Readonly<Record<string, string>>
}

/** What the assistant does to repeat a step, or why it has to find out by itself. */
export interface CompiledRecordedStep {
  readonly title: string
  readonly calls: readonly RecordedCall[]
  /** The calls carry something that the person typed, which may be another text next time. */
  readonly recordedInput?: true
  readonly gap?: string
}

/** Calls that can be made one after the other, or a step between them that can't be repeated blindly. */
export type PlanSegment =
  { readonly calls: readonly RecordedCall[] } | { readonly gap: string; readonly title: string }

type Compiled = Omit<CompiledRecordedStep, 'title'>

const clipboardTools: Readonly<Record<string, string>> = {
  c: 'copy_selection',
  v: 'paste_content',
  a: 'select_all_text',
}

/** After these the keyboard is still in the field that was written in. */
const stayingTools: ReadonlySet<string> = new Set(['type_text', ...Object.values(clipboardTools)])
const stayingKeys = /^(?:(?:ctrl|cmd|shift|alt|option)\+)*(?:left|right|home|end|backspace|delete|[xyz])$/i

/** A click on anything else may open it, or go into the middle of a page. */
const fields = /(?:edit|text|combo ?box|search|spinner|")$/i

const call = (tool: string, args?: Readonly<Record<string, string>>): RecordedCall => ({
  tool,
  ...(args && { args }),
})
const press = (shortcut: string) => call('keyboard_shortcut', { shortcut })
const gap = (text: string): Compiled => ({ calls: [], gap: text })

/** A page changes so fast that its title may be all that is left where somebody has pressed a link. */
const compileClickOnPage = (next: RecordedStep | undefined): Compiled | null =>
  next?.toolName === 'navigate' ? gap(`The recording went on to "${next.toolArgs.to}".`) : null

const compileClick = (read: (name: string) => string, next: RecordedStep | undefined): Compiled | null => {
  const target = read('target')
  const name = nameIn(target)
  const isOnPage = /document$/i.test(target) && !read('button')
  // A click into the middle of it would press whatever stands there.
  if (isOnPage && (next?.toolName === 'navigate' || read('clicks') !== '2')) return compileClickOnPage(next)
  const app = read('app')
  if (!name) return gap(`The recording clicked a control with no name${app && ` in ${app}`}.`)
  if (read('button') === 'middle') return gap(`The recording middle-clicked "${name}".`)
  const click = call('click_element', { elementName: name })
  // In a text it selects a word, and Enter would send the form.
  if (read('clicks') === '2' && /(?:edit|text|document)$/i.test(target))
    return gap(`The recording selected text in "${name}" with the mouse.`)
  if (read('clicks') === '2') return { calls: [click, press('Enter')] }
  return { calls: read('button') === 'right' ? [click, press('Shift+F10')] : [click] }
}

/** The last call that took the keyboard somewhere. */
const lastMove = (calls: readonly RecordedCall[]): RecordedCall | undefined =>
  calls.findLast(({ tool, args }) => !stayingTools.has(tool) && !stayingKeys.test(args?.shortcut ?? ''))

const compileTyping = (
  read: (name: string) => string,
  text: string,
  before: readonly RecordedCall[],
): Compiled => {
  const into = read('into')
  const field = fields.test(into) ? nameIn(into) : ''
  if (!text.trim())
    return gap(
      `A password was typed${field && ` into "${field}"`}. It was not recorded, so ask the user to type it.`,
    )
  // Another click would set the cursor into the middle of what stands there.
  const move = lastMove(before)
  const isInField = move?.tool === 'click_element' && move.args?.elementName === field
  return {
    calls: [
      ...(field && !isInField ? [call('click_element', { elementName: field })] : []),
      // Dictation begins each text with a blank, which only belongs between two of them.
      call('type_text', { text: before.at(-1) === move ? text.trimStart() : text }),
    ],
    recordedInput: true,
  }
}

const compileShortcut = (keys: string): RecordedCall => {
  const [, letter] = /^(?:ctrl|cmd)\+([cva])$/i.exec(keys) ?? []
  const tool = letter && clipboardTools[letter.toLowerCase()]
  return tool ? call(tool) : press(keys)
}

/** Null for what needs no call, such as a page that opened by itself. */
const compileStep = (
  { toolName, toolArgs }: RecordedStep,
  before: readonly RecordedCall[],
  next: RecordedStep | undefined,
): Compiled | null => {
  const read = (name: string) => String(toolArgs[name] ?? '').trim()
  const ifGiven = (name: string, make: (value: string) => RecordedCall): Compiled | null => {
    const value = read(name)
    return value ? { calls: [make(value)] } : null
  }
  switch (toolName) {
    case 'open_app':
      return ifGiven('app', (appName) => call('open_app', { appName }))
    case 'open_url':
      return ifGiven('url', (url) => call('open_webpage', { url }))
    case 'search': {
      const compiled = ifGiven('query', (query) => call('search_browser', { query }))
      return compiled && { ...compiled, recordedInput: true }
    }
    case 'click':
      return compileClick(read, next)
    case 'type':
      return compileTyping(read, String(toolArgs.text ?? ''), before)
    case 'shortcut':
      return ifGiven('keys', compileShortcut)
    case 'press':
      return ifGiven('key', (key) => press(key.replace(/^Arrow/, '')))
    default:
      return null
  }
}

/** Says which calls of the assistant's tools repeat the steps. Steps that need none are left out. */
export const compileRecordedSteps = (steps: readonly RecordedStep[]): CompiledRecordedStep[] => {
  const compiled: CompiledRecordedStep[] = []
  /** Since the last step that the assistant has to do itself. */
  let before: readonly RecordedCall[] = []
  for (const [index, step] of steps.entries()) {
    const result = compileStep(step, before, steps[index + 1])
    if (!result) continue
    compiled.push({ title: step.title, ...result })
    // Whoever has clicked something is there afterwards.
    const clicked = step.toolName === 'click' && nameIn(String(step.toolArgs.target ?? ''))
    const moved = clicked ? [call('click_element', { elementName: clicked })] : []
    before = result.gap === undefined ? [...before, ...result.calls] : moved
  }
  return compiled
}

/** Joins the calls that follow each other, up to the next step that the assistant has to do by itself. */
export const planSegments = (steps: readonly CompiledRecordedStep[]): PlanSegment[] => {
  const segments: ({ calls: RecordedCall[] } | { gap: string; title: string })[] = []
  for (const { title, calls, gap } of steps) {
    const last = segments.at(-1)
    if (gap !== undefined) segments.push({ gap, title })
    else if (last && 'calls' in last) last.calls.push(...calls)
    else segments.push({ calls: [...calls] })
  }
  return segments
}
