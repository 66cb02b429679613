import { omit, pick } from 'es-toolkit'
import { z } from 'zod'
import { type Act, consentTo, judge } from '#shared/consent'
import { initializeQueue } from '#shared/lib'
import type { WorkflowToolApproval, WorkflowToolDecision } from '#shared/workflow'
import type { CallGuard } from './call-guard.ts'
import type { RunMemory } from './run-memory.ts'
import type { Tool } from './tool.ts'
import type { ToolCall } from './tool-call.ts'
import { repairArguments } from './tool-names.ts'

/** Waits until the person has decided: in the order of the calls, as far as they have. */
export type Approve = (
  approval: Omit<WorkflowToolApproval, 'requestId' | 'timestamp'>,
) => Promise<readonly WorkflowToolDecision[]>

interface IntendedCall {
  readonly call: ToolCall
  readonly tool: Tool
  readonly acts: readonly Act[]
  /** Is called before the person is asked. */
  readonly onAsk: () => void
}

/** A call that may be made. */
export interface Permission {
  /** As the person has changed it. */
  readonly call: ToolCall
  /** The person saw the call, and agreed. */
  readonly isAgreed: boolean
  /** The only program in which it may be made then. */
  readonly agreedApp?: string
  /** A file whose place it takes has to be kept in the trash. */
  readonly keepsOld: boolean
}

type Decision = Permission | { readonly refusal: string }

/** For devices that don't know what people can be asked about. */
const QUESTION = 'The assistant needs your consent for this.'

const rejected = ({ name }: ToolCall): Decision => ({
  refusal: `The user rejected this "${name}" call. It was not made. Do not try to reach the same by another way.`,
})

/** Leaves out values that the arguments say already: nobody needs to read them twice. */
const withoutRepeats = (shown: Readonly<Record<string, string>>, args: ToolCall['args']) => {
  const said = Object.values(args)
  return Object.fromEntries(
    Object.entries(shown).filter(([name, value]) => name in args || !said.includes(value)),
  )
}

/** What the person reads of a call beside its arguments. */
const factsOf = (acts: readonly Act[]): Readonly<Record<string, string>> =>
  Object.assign({}, ...acts.map(({ shown }) => shown))

/** A window may count down the time that is left for an answer, in any of the languages that people use. */
const timeLeft = /\d+:\d\d|\d+\s*(?:(?:s|secs?|second[eio]?s?|sek(?:unden?)?|segundos?)(?!\p{L})|秒)/giu

/** What must not change while the person is asked. The program is looked at right before the call. */
const lastingFactsOf = (acts: readonly Act[]): Readonly<Record<string, string>> => {
  const { question, ...facts } = omit(factsOf(acts), ['program'])
  return { ...facts, ...(question !== undefined && { question: question.replace(timeLeft, '') }) }
}

/** Whether a call would do something else by now, such as paste another text. */
const isAnother = (now: readonly Act[], agreed: readonly Act[]): boolean => {
  const read = lastingFactsOf(agreed)
  return Object.entries(lastingFactsOf(now)).some(([name, value]) => read[name] !== value)
}

/** Finds out by the table of consent whether a call may be made, and asks the person where it says so. */
export class Permissions {
  readonly #approve: Approve
  readonly #memory: RunMemory
  readonly #guard: CallGuard
  /** One question at a time: a yes may answer the next one, too. */
  readonly #questions = initializeQueue()

  constructor(approve: Approve, memory: RunMemory, guard: CallGuard) {
    this.#approve = approve
    this.#memory = memory
    this.#guard = guard
  }

  async decide(intended: IntendedCall): Promise<Decision> {
    const { verdict } = judge(intended.acts, this.#memory.now)
    return verdict === 'ask' ? this.#questions.run(() => this.#ask(intended)) : this.#settle(intended)
  }

  /**
   * For a call to which the person has just agreed, with the acts of which they read: it isn't asked about again, only
   * refused where nobody is asked, or where it has become another one meanwhile.
   */
  settleAgreed(intended: Pick<IntendedCall, 'call' | 'acts'>, agreed: readonly Act[]): Decision {
    const { call, acts } = intended
    if (!call.isEdited && isAnother(acts, agreed))
      return {
        refusal: `This "${call.name}" call was not made: what it would do has changed since the user agreed to it. Look again, and call it anew if it is still right.`,
      }
    return this.#settle(intended)
  }

  #settle({ call, acts }: Pick<IntendedCall, 'call' | 'acts'>): Decision {
    const { verdict, because, keepsOld } = judge(acts, this.#memory.now)
    if (verdict !== 'refuse') return { call, isAgreed: false, keepsOld }
    const closed = because.find(({ does }) => does === 'closed')
    return {
      refusal: closed
        ? `Error: "${closed.target}" is never opened by the assistant: it is a program, or no web page. Tell the user.`
        : `The user has said no twice, so nobody asks them again in this run, and this "${call.name}" call was not made. Go on without it, or tell the user what is left to do.`,
    }
  }

  async #ask(intended: IntendedCall): Promise<Decision> {
    const { call, tool, acts, onAsk } = intended
    const memory = this.#memory.now
    const { verdict, because, keepsOld } = judge(acts, memory)
    if (verdict !== 'ask') return this.#settle(intended)
    const shown = factsOf(because)
    const agreedApp = because.find(({ appName }) => appName !== undefined)?.appName
    // In another program the same call may be harmless.
    const blocked = { ...call.args, ...shown, ...(agreedApp !== undefined && { agreedApp }) }
    if (this.#guard.isBlocked(tool, blocked)) return rejected(call)
    onAsk()
    const canEdit = Object.keys(shown).length === 0
    // An argument that only the model knows could pass for what is going to be done: "Command: ls".
    const args = tool.schema ? call.args : pick(call.args, Object.keys(tool.input.shape))
    const [decision] = await this.#approve({
      actionRequests: [
        {
          name: call.name,
          args: { ...args, ...withoutRepeats(shown, args) },
          description: QUESTION,
          consents: because.map((act) => consentTo(act, memory)),
        },
      ],
      reviewConfigs: [
        {
          actionName: call.name,
          allowedDecisions: canEdit ? ['approve', 'edit', 'reject'] : ['approve', 'reject'],
          argsSchema: tool.schema ?? z.toJSONSchema(tool.input, { io: 'input', unrepresentable: 'any' }),
        },
      ],
    })
    const edited = decision?.type === 'edit' && canEdit && decision.editedAction.name === call.name
    if (!edited && decision?.type !== 'approve') {
      this.#memory.noteNo()
      this.#guard.noteBlocked(tool, blocked)
      return rejected(call)
    }
    this.#memory.noteYes(because)
    return {
      call: edited
        ? { ...call, args: repairArguments(tool, decision.editedAction.args), isEdited: true }
        : call,
      isAgreed: true,
      keepsOld,
      ...(agreedApp !== undefined && { agreedApp }),
    }
  }
}
