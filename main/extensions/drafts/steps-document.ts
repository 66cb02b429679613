import type { AiHistorySession } from '#shared/ai-history'
import { compilePlan } from './compile-plan.ts'
import { collectFileMentions } from './file-mentions.ts'
import { stepsOf, type TaughtStep } from './taught-session.ts'

const USAGE =
  "A recording of how the user did this task once, compiled into the assistant's own tools. Run each batch in `plan` with one run_ui_steps call, in order; a `gap` is a step to do yourself. Typed text and search terms are what the user entered while recording: use the current request's values where it gives different ones."

/** What the document calls a step's arguments, in its order. */
const fields = {
  target: 'target',
  targetId: 'targetId',
  section: 'section',
  near: 'near',
  clicks: 'clicks',
  field: 'into',
  fieldId: 'fieldId',
  text: 'text',
  url: 'url',
  query: 'query',
  keys: 'keys',
  key: 'key',
  to: 'to',
  direction: 'direction',
  app: 'app',
  domain: 'domain',
  screen: 'screen',
}

const describe = ({ toolName = 'unknown', title, toolArgs = {} }: TaughtStep, index: number) => ({
  n: index + 1,
  action: toolName,
  ...(title && { title }),
  ...Object.fromEntries(
    Object.entries(fields).flatMap(([name, argument]) => {
      const value = toolArgs[argument]
      return value === undefined || value === null || value === '' ? [] : [[name, value]]
    }),
  ),
})

/** Everything that is known of a session's steps, as the file that travels with the skill; null without any. */
export const buildStepsJson = (session: AiHistorySession): string | null => {
  const steps = stepsOf(session)
  if (steps.length === 0) return null
  const files = collectFileMentions(steps)
  const plan = compilePlan(steps)
  return JSON.stringify(
    {
      goal: session.metadata.workflowGoal || session.title || '',
      usage: USAGE,
      ...(files.length > 0 && { files }),
      ...(plan && { plan }),
      steps: steps.map(describe),
    },
    null,
    2,
  )
}
