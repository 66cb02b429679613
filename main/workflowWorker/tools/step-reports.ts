import type { WorkflowStatusUpdate } from '#shared/workflow'
import type { CallNotes } from './context.ts'
import type { ToolRefusal } from './tool.ts'
import { displayToolArgs, type ToolCall } from './tool-call.ts'

export type TellStep = (status: Omit<WorkflowStatusUpdate, 'requestId' | 'timestamp'>) => void

/** Tells people of each call as a step of the run, from its beginning to its end. */
export class StepReports {
  readonly #tell: TellStep
  readonly #begun = new Set<string>()

  constructor(tell: TellStep) {
    this.#tell = tell
  }

  hasBegun(id: string): boolean {
    return this.#begun.has(id)
  }

  begin({ id, name, args }: ToolCall): void {
    if (this.#begun.has(id)) return
    this.#begun.add(id)
    this.#tell({
      status: 'executing-start',
      toolName: name,
      toolCallId: id,
      message: displayToolArgs(args),
    })
  }

  /** The call isn't made, and the step says why. */
  refuse(call: ToolCall, { status, details = {} }: ToolRefusal): void {
    this.begin(call)
    this.#tell({ status, toolName: call.name, toolCallId: call.id, message: JSON.stringify(details) })
  }

  end(
    { id, name, args }: ToolCall,
    {
      saved,
      consumedIds,
      produced,
      producedFilePath,
      producedIsDirectory,
      resultSummary,
      hasGoneWrong,
      isDeclined,
    }: CallNotes,
    isFailed: boolean,
  ): void {
    this.#tell({
      status: 'executing-complete',
      toolName: name,
      toolCallId: id,
      ...(producedFilePath !== undefined && { producedFilePath }),
      ...(producedIsDirectory !== undefined && { producedIsDirectory }),
      // What the model reads of a no is nothing for the person who said it.
      ...(isFailed && isDeclined ? { isDeclined } : resultSummary !== undefined && { resultSummary }),
      // Those that it was made with: the person may have changed them.
      message: displayToolArgs(args),
      ...((isFailed || hasGoneWrong) && { isFailed: true }),
      ...(saved.length > 0 && { contentItems: saved }),
      ...(consumedIds.size > 0 && { consumedContentIds: [...consumedIds] }),
      ...(produced && { producedContent: produced.text, producedContentId: produced.id }),
    })
  }
}
