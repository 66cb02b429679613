import { keysRunCommand, runsLines, textRunsCommand } from '#shared/app-names'
import type { NeededConsent, ToolContext } from '../tools/index.ts'

const QUESTION = 'Run this shell command?'

/** What the assistant has written in terminals, and wherever else lines run, since it last ended one there. */
class TypedLines {
  readonly #lines = new Map<string, string>()
  #place: string | null = null

  /** Looks where the next text or key goes. */
  async look({ callHost }: ToolContext, field?: string) {
    const inFront = await callHost('get-app-in-front').catch(() => null)
    const program = inFront && field !== undefined ? { ...inFront, field } : inFront
    const appName = program?.appName ?? ''
    this.#place = runsLines(program) ? appName : null
    return { program, appName, typed: this.#lines.get(appName) ?? '' }
  }

  add(text: string): void {
    if (this.#place === null) return
    const line = `${this.#lines.get(this.#place) ?? ''}${text}`
    this.#lines.set(this.#place, line.slice(line.search(/[^\r\n]*$/)))
  }
}

const createLines = () => new TypedLines()
/** A line may be written in one run and ended in the next. */
export const typedLinesOf = ({ forConversation }: ToolContext): TypedLines => forConversation(createLines)

/**
 * A text with a line break runs as a command in a terminal. `isArgument` when the person sees it anyway; `field`
 * is the one that is going to get it, unless that has the keyboard already.
 */
export const consentToText = async (
  context: ToolContext,
  text: string,
  { isArgument = false, field }: { readonly isArgument?: boolean; readonly field?: string } = {},
): Promise<NeededConsent | null> => {
  const { program, appName, typed } = await typedLinesOf(context).look(context, field)
  if (!textRunsCommand(program, text)) return null
  const isWhole = isArgument && !typed
  return { question: QUESTION, appName, ...(!isWhole && { shown: { command: `${typed}${text}` } }) }
}

/** Enter runs what stands there, which the person sees as far as the assistant has typed it. */
export const consentToKeys = async (
  context: ToolContext,
  keys: readonly string[],
): Promise<NeededConsent | null> => {
  const { program, appName, typed } = await typedLinesOf(context).look(context)
  if (!keysRunCommand(program, keys, process.platform)) return null
  const isPasting = keys.includes('v') || keys.includes('insert')
  const clipboard = isPasting ? await context.callHost('read-clipboard').catch(() => null) : null
  const pasted = clipboard?.kind === 'text' ? clipboard.text : ''
  return { question: QUESTION, appName, shown: { program: appName, command: `${typed}${pasted}` } }
}

/** A press may run a line that stands there or is on the clipboard, or open a file that is a program. */
export const consentToPress = async (
  context: ToolContext,
  control: string,
): Promise<NeededConsent | null> => {
  const { program, appName, typed } = await typedLinesOf(context).look(context)
  if (!program || !runsLines(program)) return null
  return {
    question: QUESTION,
    appName,
    shown: { program: appName, control, ...(typed && { command: typed }) },
  }
}
