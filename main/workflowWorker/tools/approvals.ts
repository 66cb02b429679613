import { z } from 'zod'
import type { WorkflowToolApproval, WorkflowToolDecision } from '#shared/workflow'
import type { NeededConsent, Tool } from './tool.ts'
import type { ToolCall } from './tool-call.ts'
import { normalizeToolCallArgs } from './tool-names.ts'

/** Waits until the person has decided: in the order of the calls, as far as they have. */
export type Approve = (
  approval: Omit<WorkflowToolApproval, 'requestId' | 'timestamp'>,
) => Promise<readonly WorkflowToolDecision[]>

interface AskedCall {
  readonly call: ToolCall
  readonly tool: Tool
  readonly question: string
  readonly shown?: NeededConsent['shown']
}

/** Asks the person about calls, and remembers which of them may be made. */
export class Approvals {
  readonly #approve: Approve
  /** By their ids. */
  readonly #allowed = new Set<string>()

  constructor(approve: Approve) {
    this.#approve = approve
  }

  isAllowed({ id }: ToolCall): boolean {
    return this.#allowed.has(id)
  }

  /** Gives the calls as the person has changed them. */
  async ask(asked: readonly AskedCall[]): Promise<readonly ToolCall[]> {
    const tools = new Set(asked.map(({ tool }) => tool))
    const decisions = await this.#approve({
      actionRequests: asked.map(({ call: { name, args }, question, shown }) => ({
        name,
        // The model may have written arguments that the tool doesn't know: they hide nothing.
        args: { ...args, ...shown },
        description: question,
        ...(name !== 'move_path' && {
          consents: [
            { to: name === 'delete_path' ? 'delete' : 'run', target: '', isLasting: false } as const,
          ],
        }),
      })),
      reviewConfigs: Array.from(tools, ({ name, input }) => ({
        actionName: name,
        allowedDecisions: asked.some(({ shown }) => shown)
          ? ['approve', 'reject']
          : ['approve', 'edit', 'reject'],
        argsSchema: z.toJSONSchema(input, { io: 'input', unrepresentable: 'any' }),
      })),
    })
    return asked.map(({ call, tool, shown }, index) => {
      const keys = Object.keys(tool.input.shape)
      const decision = decisions[index]
      const edited = decision?.type === 'edit' && !shown && decision.editedAction.name === call.name
      if (edited || decision?.type === 'approve') this.#allowed.add(call.id)
      else this.#allowed.delete(call.id)
      return edited
        ? { ...call, args: normalizeToolCallArgs(decision.editedAction.args, keys), isEdited: true }
        : call
    })
  }
}
