import type { AiHistorySession, ModelTraceEntry } from '#shared/ai-history'
import { type Attachment, fileNameFromPath } from '#shared/files'
import type { ContentLedgerItem, WorkflowDisplayContext } from '#shared/workflow'
import { attachContentRefsToSteps } from './content-refs.ts'
import type { PanelHistoryTurn, ShownStep } from './records.ts'

/** Texts of the conversation with the model, found by their call, else in the order of their tool's calls. */
class TraceTexts {
  readonly #byCall = new Map<string, string>()
  readonly #byTool = new Map<string, string[]>()

  add(text: string, toolName: string, callId?: string): void {
    if (callId) this.#byCall.set(callId, text)
    this.#byTool.set(toolName, [...(this.#byTool.get(toolName) ?? []), text])
  }

  take({ toolCallId = '', toolName = '' }: ShownStep): string | undefined {
    return this.#byCall.get(toolCallId) ?? this.#byTool.get(toolName)?.shift()
  }
}

const readTrace = (trace: readonly ModelTraceEntry[]) => {
  const thoughts = new TraceTexts()
  const results = new TraceTexts()
  for (const { role, content, reasoning, toolCalls = [], toolCallId, name } of trace) {
    const thought = role === 'assistant' && reasoning?.trim()
    if (thought) for (const call of toolCalls) thoughts.add(thought, call.name, call.id)
    if (role === 'tool' && content.trim()) results.add(content.trim(), name ?? 'unknown', toolCallId)
  }
  return { thoughts, results }
}

/** What was stored may come from another version, or be damaged. */
const isStep = (value: unknown): value is ShownStep =>
  typeof value === 'object' && value !== null && 'id' in value && 'title' in value

/** The steps of a run from an earlier day, as they were shown then. */
export const restoreStepsForDisplay = ({ metadata }: AiHistorySession): readonly ShownStep[] => {
  const { thoughts, results } = readTrace(metadata.modelTrace ?? [])
  const steps = (metadata.workflowSteps ?? []).filter(isStep).map(
    (step): ShownStep => ({
      ...step,
      thinking: step.thinking?.trim() || thoughts.take(step),
      // What the model reads of a no is nothing for the person who said it.
      resultSummary:
        step.status === 'declined' ? undefined : step.resultSummary?.trim() || results.take(step),
      // The run ended without it.
      status: step.status === 'running' ? 'failed' : step.status,
      restored: true,
    }),
  )
  return attachContentRefsToSteps(steps, (metadata.contentItems ?? []) as readonly ContentLedgerItem[])
}

/** Begins what the assistant was told of the attachments, behind the person's own words. */
const ATTACHMENTS = 'The user attached the following files and folders to use as context.'

/** The person's own words and attachments, out of what the assistant got. */
export const splitStoredGoalForDisplay = (
  text: string,
): { readonly prompt: string; readonly attachments?: readonly Attachment[] } => {
  const end = text.indexOf(ATTACHMENTS)
  if (end < 0) return { prompt: text.trim() }
  const attachments = text
    .slice(end)
    .split('\n')
    .flatMap((line): Attachment[] => {
      const [, kind, path = ''] = /^\s*- (File|Folder):(.*)$/.exec(line) ?? []
      return path.trim()
        ? [
            {
              path: path.trim(),
              name: fileNameFromPath(path.trim()),
              kind: kind === 'File' ? 'file' : 'folder',
            },
          ]
        : []
    })
  return { prompt: text.slice(0, end).trim(), ...(attachments.length > 0 && { attachments }) }
}

const askedTurns = ({ messages }: AiHistorySession): PanelHistoryTurn[] =>
  messages.flatMap(({ role, content, timestamp, attachments = [], context }, index) => {
    if (role !== 'user' || !content.trim()) return []
    const goal = splitStoredGoalForDisplay(content)
    const next = messages[index + 1]
    const reply = next?.role === 'assistant' ? next.content.trim() : ''
    return {
      prompt: goal.prompt,
      timestamp: Date.parse(timestamp),
      steps: [],
      ...(reply && { reply }),
      attachments: attachments.length > 0 ? attachments : goal.attachments,
      context: context as WorkflowDisplayContext | undefined,
    }
  })

/** A conversation from an earlier day, with each step under the question that it belongs to. */
export const restorePanelHistoryTurns = (session: AiHistorySession): readonly PanelHistoryTurn[] => {
  const steps = restoreStepsForDisplay(session)
  const turns = askedTurns(session)
  if (turns.length === 0) {
    if (steps.length === 0) return []
    const { messages, metadata, title, updatedAt } = session
    const asked = metadata.workflowGoal ?? messages.find(({ role }) => role === 'user')?.content ?? ''
    const prompt = splitStoredGoalForDisplay(asked).prompt || title.trim()
    return [{ prompt, steps, timestamp: Date.parse(updatedAt) || Date.now() }]
  }
  const stepsOf = turns.map((): ShownStep[] => [])
  for (const step of steps) {
    const turn = turns.findLastIndex(({ timestamp }) => timestamp <= step.timestamp)
    stepsOf[Math.max(0, turn)]?.push(step)
  }
  return turns.map((turn, index) => ({ ...turn, steps: stepsOf[index] ?? [] }))
}
