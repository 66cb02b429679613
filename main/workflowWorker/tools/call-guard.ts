import { isMcpToolName, REPLY_TOOL } from '#shared/workflow'
import type { Tool } from './tool.ts'

/** How often the same may be read before something has been done. */
const MOST_IDENTICAL = 2
const MOST_OF_ONE_TOOL = 4
/** Pressing a key again and again may be meant; at some point it no longer is. */
const MOST_IN_A_ROW = 30

/** Tools that leave a file behind, or may do so by what a program does. A click or a key alone seldom saves one. */
const savingTools: ReadonlySet<string> = new Set([
  ...['write_user_file', 'append_to_file', 'edit_user_file', 'run_command', 'run_skill_script'],
  ...['run_ui_plan', 'run_ui_steps'],
])

/** The codes with which the answer of a refused call begins. */
export const restrictionCodes = {
  'executing-destructive-block': 'DESTRUCTIVE_RESTRICTION',
  'executing-org-block': 'ORGANIZATION_RESTRICTION',
  'executing-permission-block': 'PERMISSION_RESTRICTION',
  'executing-type-focus-block': 'TYPE_FOCUS_RESTRICTION',
} as const

type Values = Readonly<Record<string, unknown>>

/** The same for the same call. */
const callKey = (name: string, input: Values): string => `${name}:${JSON.stringify(input)}`

const count = (counts: Map<string, number>, key: string): number => {
  const times = (counts.get(key) ?? 0) + 1
  counts.set(key, times)
  return times
}

/** Keeps a run from going round in circles, and from doing twice what is done. */
export class CallGuard {
  readonly #blocked = new Set<string>()
  readonly #completed = new Set<string>()
  readonly #identical = new Map<string, number>()
  readonly #perTool = new Map<string, number>()
  #last = { key: '', times: 0 }
  #owesFile: boolean

  /** `owesFile` tells that the goal isn't reached before the run has saved a file. */
  constructor(owesFile = false) {
    this.#owesFile = owesFile
  }

  /** The text that the model reads in the place of a call that isn't made; null for one that is. */
  refuse(tool: Tool, input: Values): string | null {
    const { name, category, isDoneOnce, isGathering } = tool
    const key = callKey(name, input)
    if (this.isBlocked(tool, input))
      return `${restrictionCodes['executing-destructive-block']}:Action already blocked. Do not retry "${name}" with the same parameters. Use respond_to_user to inform the user this action cannot be completed.`
    if (this.#owesFile && name === REPLY_TOOL) {
      // An answer is held back only once: nothing may keep the run from saying that the file can't be made.
      this.#owesFile = false
      return 'NOT FINISHED. A skill that you follow has a file saved, and no file tool has written one yet. Take the steps that are missing, and write the file with write_user_file. If you have saved it in a program, this request needs no file, or it cannot be made, call respond_to_user again: never say that there is one when there is none.'
    }
    this.#last = { key, times: this.#last.key === key ? this.#last.times + 1 : 1 }
    if (name === 'run_ui_plan' && this.#last.times > 1)
      return 'This exact plan just ran; its result above still stands. Change the step it stopped at (use the refs it showed), or act on what it read.'
    if (this.#last.times > MOST_IN_A_ROW)
      return `You have called "${name}" ${MOST_IN_A_ROW} times in a row with these exact arguments. Do something else, or call respond_to_user.`
    if (category === 'observe') {
      const isIdentical = count(this.#identical, key) > MOST_IDENTICAL
      const isFrequent = count(this.#perTool, name) > MOST_OF_ONE_TOOL && !isGathering
      const how = isIdentical ? 'with these exact arguments' : 'several times'
      if (isIdentical || isFrequent)
        return `You have already run "${name}" ${how} and nothing has acted since, so the most recent result above is still current — running it again returns the same thing. Act on what you can already see (click, type, or write the next step), or if every step of your task is done, call respond_to_user.`
    } else if (category !== 'interact') {
      this.#identical.clear()
      this.#perTool.clear()
    }
    return isDoneOnce && this.#completed.has(key)
      ? `This exact "${name}" action already completed successfully earlier in this workflow. Do NOT repeat it. If the goal is now complete, call respond_to_user; otherwise advance to the NEXT step.`
      : null
  }

  /** Nobody is asked about it again. */
  isBlocked({ name }: Tool, input: Values): boolean {
    return this.#blocked.has(callKey(name, input))
  }

  noteBlocked({ name }: Tool, input: Values): void {
    this.#blocked.add(callKey(name, input))
  }

  noteCompleted({ name, category }: Tool, input: Values): void {
    if (savingTools.has(name) || (isMcpToolName(name) && category !== 'observe')) this.#owesFile = false
    this.#completed.add(callKey(name, input))
  }
}
