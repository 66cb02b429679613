import type { RecordedStep } from './records.ts'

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

/** The name at the beginning of a control's description, as in `"Save" button`. */
const nameIn = (description: string): string => /^"(.*)"/s.exec(description)?.[1]?.trim() ?? ''

const call = (tool: string, args?: Readonly<Record<string, string>>): RecordedCall => ({
  tool,
  ...(args && { args }),
})
const press = (shortcut: string) => call('keyboard_shortcut', { shortcut })
const gap = (text: string): Compiled => ({ calls: [], gap: text })

const compileClick = (read: (name: string) => string): Compiled => {
  const name = nameIn(read('target'))
  const app = read('app')
  if (!name) return gap(`The recording clicked a control with no name${app && ` in ${app}`}.`)
  if (read('button') === 'middle') return gap(`The recording middle-clicked "${name}".`)
  const click = call('click_element', { elementName: name })
  if (read('clicks') === '2') return { calls: [click, press('Enter')] }
  return { calls: read('button') === 'right' ? [click, press('Shift+F10')] : [click] }
}

const compileTyping = (read: (name: string) => string, before: RecordedCall | undefined): Compiled => {
  const text = read('text')
  const field = nameIn(read('into'))
  if (!text)
    return gap(
      `A password was typed${field && ` into "${field}"`}. It was not recorded, so ask the user to type it.`,
    )
  const isInField = before?.tool === 'click_element' && before.args?.elementName === field
  return {
    calls: [
      ...(field && !isInField ? [call('click_element', { elementName: field })] : []),
      call('type_text', { text }),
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
const compileStep = ({ toolName, toolArgs }: RecordedStep, before?: RecordedCall): Compiled | null => {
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
      return compileClick(read)
    case 'type':
      return compileTyping(read, before)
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
  for (const step of steps) {
    const result = compileStep(step, compiled.at(-1)?.calls.at(-1))
    if (result) compiled.push({ title: step.title, ...result })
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
