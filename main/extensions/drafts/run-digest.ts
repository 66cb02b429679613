import type { AiHistorySession } from '#shared/ai-history'
import { inOneLine } from '#shared/lib'
import { compilePlan } from './compile-plan.ts'
import { collectFileMentions } from './file-mentions.ts'
import { cutTo } from './step-values.ts'
import { contentOf, stepsOf, type TaughtStep } from './taught-session.ts'

const LONGEST_DIGEST = 10_000
const MOST_STEPS = 40
const LONGEST_ARGS = 200
const LONGEST_RESULT = 300
const LONGEST_THOUGHT = 300
const MOST_THOUGHTS = 1500

const RECORDED =
  'RECORDED: the user did this by hand while it was recorded. Its exact steps are added to the skill automatically as tool calls, so do not list the clicks. Say what the task is for, which typed values or search terms are inputs that change each time, and how to tell it worked.'

const argsOf = ({ toolArgs = {} }: TaughtStep): string => {
  try {
    const pairs = Object.entries(toolArgs).map(
      ([key, value]) => `${key}=${typeof value === 'string' ? inOneLine(value) : JSON.stringify(value)}`,
    )
    return cutTo(pairs.join(', '), LONGEST_ARGS)
  } catch {
    return ''
  }
}

const stepLine = (step: TaughtStep, index: number): string => {
  const { toolName, resultSummary, producedContentId, consumedContentIds = [] } = step
  const done = `${index + 1}. ${toolName ? `[${toolName}]` : ''} ${argsOf(step)}`
  const result = resultSummary ? ` → ${cutTo(inOneLine(resultSummary), LONGEST_RESULT)}` : ''
  const produced = producedContentId ? ` (produced ${producedContentId})` : ''
  const used = consumedContentIds.length > 0 ? ` (used ${consumedContentIds.join(', ')})` : ''
  return (done + result + produced + used).trim()
}

const thoughtsOf = (steps: readonly TaughtStep[]): readonly string[] => {
  let characters = 0
  const thoughts: string[] = []
  for (const { thinking = '' } of steps) {
    const thought = cutTo(inOneLine(thinking), LONGEST_THOUGHT)
    characters += thought.length
    if (characters > MOST_THOUGHTS) break
    if (thought) thoughts.push(thought)
  }
  return thoughts
}

const section = (title: string, lines: readonly string[]): readonly string[] =>
  lines.length > 0 ? [[`${title}:`, ...lines].join('\n')] : []

/** What the model reads of a session: what was wanted, what was done, and what came of it. */
export const buildRunDigest = (session: AiHistorySession): string => {
  const { workflowGoal, workflowPlan = [] } = session.metadata
  const all = stepsOf(session)
  const steps = all.slice(0, MOST_STEPS)
  return cutTo(
    [
      `GOAL: ${workflowGoal || session.title || 'Untitled task'}`,
      ...section(
        'PLAN',
        workflowPlan.map(({ title, toolName }) => `- ${title}${toolName ? ` (${toolName})` : ''}`),
      ),
      ...section('STEPS', steps.map(stepLine)),
      ...(compilePlan(all) ? [RECORDED] : []),
      ...section(
        'KEY REASONING',
        thoughtsOf(steps).map((thought) => `- ${thought}`),
      ),
      ...section(
        'FILES REFERENCED',
        collectFileMentions(steps).map((name) => `- ${name}`),
      ),
      ...section(
        'CONTENT LEDGER',
        contentOf(session).map(
          ({ id, kind, label, url }) => `- ${id} [${kind}] ${label}${url ? ` (${url})` : ''}`,
        ),
      ),
    ].join('\n\n'),
    LONGEST_DIGEST,
  )
}
