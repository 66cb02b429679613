import { isRecord } from '#shared/lib'
import {
  type ContentLedgerItem,
  getWorkflowStepTitle,
  isOneOfStatuses,
  mergeContentLedger,
  REPLY_TOOL,
  referencedContentIds,
  WORKFLOW_BLOCK_STATUSES,
  type WorkflowStatusUpdate,
  type WorkflowStep,
  type WorkflowStepsUpdate,
  type WorkflowToolResult,
} from '#shared/workflow'
import type { Conversation } from '../history/index.ts'

type ToolCall = Pick<WorkflowStatusUpdate, 'toolName' | 'toolCallId'>

const readJson = (text: string | undefined): unknown => {
  try {
    return text === undefined ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}

const readArguments = (text: string | undefined): WorkflowStep['toolArgs'] => {
  const args = readJson(text)
  if (isRecord(args)) return args
  return text === undefined ? undefined : { value: args ?? text }
}

const resultOf = (update: WorkflowStatusUpdate): WorkflowToolResult => ({
  producedFilePath: update.producedFilePath,
  producedIsDirectory: update.producedIsDirectory,
  producedContent: update.producedContent,
  producedContentId: update.producedContentId,
  consumedContentIds: update.consumedContentIds,
  resultSummary: update.resultSummary,
  toolCallId: update.toolCallId,
})

const endOf = ({ isFailed, isDeclined }: WorkflowToolResult): WorkflowStep['status'] => {
  if (isDeclined) return 'declined'
  return isFailed ? 'failed' : 'success'
}

/** What the assistant does in a run, as people see it, after what it did in earlier turns. */
export class RunSteps {
  #steps: readonly WorkflowStep[]
  #contentItems: readonly ContentLedgerItem[]
  readonly #first: number
  readonly #changed = new Set<number>()
  readonly #replies: string[] = []
  #thinking: string | undefined

  constructor({ steps, contentItems }: Pick<Conversation, 'steps' | 'contentItems'>) {
    this.#steps = steps
    this.#contentItems = contentItems
    this.#first = steps.length
    for (const { index } of steps) this.#changed.add(index)
  }

  get all(): readonly WorkflowStep[] {
    return this.#steps
  }

  get contentItems(): readonly ContentLedgerItem[] {
    return this.#contentItems
  }

  /** Those of this run alone. */
  get own(): readonly WorkflowStep[] {
    return this.#steps.slice(this.#first)
  }

  /** What the assistant has said to the person, in order. */
  get replies(): readonly string[] {
    return this.#replies
  }

  /** Something was done that can be seen afterwards: more than talking. */
  get hasToolCompleted(): boolean {
    return this.own.some(({ status, toolName }) => status === 'success' && toolName !== REPLY_TOOL)
  }

  /** Whether this call has not ended yet. */
  isRunning(call: ToolCall): boolean {
    return call.toolName !== undefined && this.#findRunning(call) !== undefined
  }

  follow(update: WorkflowStatusUpdate): void {
    const { status, message } = update
    if (status === 'thinking') this.#thinking = message ?? this.#thinking
    else if (status === 'executing-start') this.#begin(update)
    else if (status === 'executing-complete') {
      this.#contentItems = mergeContentLedger(
        this.#contentItems,
        update.contentItems ?? [],
        referencedContentIds([...this.#steps, update]),
      )
      this.#finish(update, {
        ...resultOf(update),
        status: endOf(update),
        // The person changed them before they agreed.
        ...(message !== undefined && { toolArgs: readArguments(message) }),
        // A table comes with the answer also when the model doesn't name it.
        ...(update.toolName === REPLY_TOOL && {
          producedContent: this.#resolveRecords(update.consumedContentIds?.join(' ')),
        }),
      })
    } else if (isOneOfStatuses(WORKFLOW_BLOCK_STATUSES, status)) {
      const blockParams = readJson(message)
      this.#finish(update, {
        status: 'failed',
        blockStatus: status,
        ...(isRecord(blockParams) && { blockParams }),
      })
    }
  }

  /** Nothing goes on any more. */
  end(status: 'success' | 'failed'): void {
    for (const step of this.own) if (step.status === 'running') this.#replace({ ...step, status })
  }

  /** What the windows don't know yet. */
  takeChanges(): WorkflowStepsUpdate {
    const changed = this.#steps.filter(({ index }) => this.#changed.has(index))
    this.#changed.clear()
    return { count: this.#steps.length, changed }
  }

  #begin({ status, toolName, toolCallId, message, timestamp }: WorkflowStatusUpdate): void {
    const toolArgs = readArguments(message)
    const said = toolName === REPLY_TOOL ? toolArgs?.message : undefined
    const reply = typeof said === 'string' && said.trim() ? said : null
    if (reply !== null) this.#replies.push(reply)
    const index = this.#steps.length
    this.#changed.add(index)
    this.#steps = [
      ...this.#steps,
      {
        id: `step_${index + 1}`,
        index,
        title: reply ?? getWorkflowStepTitle(status, toolName),
        status: 'running',
        toolName,
        toolCallId,
        toolArgs,
        thinking: this.#thinking,
        timestamp,
        ...(toolName === REPLY_TOOL && { producedContent: this.#resolveRecords(toolArgs?.contentRef) }),
      },
    ]
    this.#thinking = undefined
  }

  #finish(call: ToolCall, outcome: Partial<WorkflowStep>): void {
    const step = this.#findRunning(call)
    if (!step) return
    const known = Object.fromEntries(Object.entries(outcome).filter(([, value]) => value !== undefined))
    this.#replace({ ...step, ...known })
  }

  /** Several calls of one tool may run side by side. */
  #findRunning({ toolName, toolCallId }: ToolCall): WorkflowStep | undefined {
    return this.own.findLast(
      (step) =>
        step.status === 'running' &&
        step.toolName === toolName &&
        (toolCallId === undefined || step.toolCallId === undefined || step.toolCallId === toolCallId),
    )
  }

  #replace(step: WorkflowStep): void {
    this.#changed.add(step.index)
    this.#steps = this.#steps.with(step.index, step)
  }

  /** The kept texts that a reply points at by their ids. */
  #resolveRecords(contentRef: unknown): string | undefined {
    if (typeof contentRef !== 'string') return undefined
    const ids = contentRef.split(/[\s,;]+/)
    const texts = ids.flatMap((id) => this.#contentItems.find((item) => item.id === id)?.text.trim() || [])
    return texts.join('\n\n') || undefined
  }
}
