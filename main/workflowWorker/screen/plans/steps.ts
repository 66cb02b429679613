import { z } from 'zod'
import { isRecord } from '#shared/lib'
import { normalizeToolCallArgs } from '../../tools/index.ts'

export const UI_PLAN_ACTIONS = ['open_app', 'open_webpage', 'click', 'type', 'press', 'read', 'wait'] as const

const DEFAULT_LIMIT = 5

const descriptions = {
  ref: 'Instead of a name: its ref on the last outline, such as e4',
  name: "The control's name or label, or the start of it",
  role: 'button, link, field, item, tab, menu item, checkbox…',
  within: 'The section it is in, e.g. "Message list", "Toolbar", "Navigation"',
  nth: 'Which match, counting from 1, when several fit',
  after: 'Only a match listed after the control with this name, e.g. the "Inbox" after "Support"',
  app: 'open_app: the app',
  url: 'open_webpage: the full URL',
  text: 'type: the text to type',
  submit: 'type: press Enter after typing',
  keys: 'press: keys joined by +, e.g. "Ctrl+Shift+S"',
  section: 'read: the section to read; the whole screen when left out',
  expect: 'Where this step should land. The plan waits for it, and stops here if it never happens',
  title: 'Part of the window or page title',
  shows: 'Text or a control name that should be on screen',
}

const text = (name: keyof typeof descriptions) => z.string().optional().describe(descriptions[name])

const fields = {
  ref: text('ref'),
  name: text('name'),
  role: text('role'),
  within: text('within'),
  nth: z.coerce.number().int().min(1).optional().describe(descriptions.nth),
  after: text('after'),
  app: text('app'),
  url: text('url'),
  text: text('text'),
  submit: z.boolean().optional().describe(descriptions.submit),
  keys: text('keys'),
  section: text('section'),
  expect: z
    .object({ app: z.string().optional(), title: text('title'), shows: text('shows') })
    .optional()
    .describe(descriptions.expect),
}

/** A control whose field has a slightly wrong name mustn't get lost: the step would go to another one. */
const repaired = (step: unknown): unknown =>
  isRecord(step) ? normalizeToolCallArgs(step, Object.keys(fields)) : step

/**
 * A step inside a for_each, with the fields of any other step. The model reads them only there, as every request
 * carries the whole description.
 */
const innerStep = z
  .looseObject({ do: z.enum(UI_PLAN_ACTIONS) })
  .transform(repaired)
  .pipe(z.object({ do: z.enum(UI_PLAN_ACTIONS), ...fields }))

const step = z.object({
  do: z.enum([...UI_PLAN_ACTIONS, 'for_each']),
  ...fields,
  limit: z.coerce
    .number()
    .int()
    .min(1)
    .max(20)
    .optional()
    .describe('for_each: how many items, from the top (default 5)'),
  // biome-ignore lint/suspicious/noThenProperty: A list is never taken for a promise.
  then: z.array(innerStep).max(10).optional().describe('for_each: the steps to run while each item is open'),
})

export const uiPlanStepSchema = z.preprocess(repaired, step)

export type PlanStep = z.infer<typeof uiPlanStepSchema>
export type Expectation = NonNullable<PlanStep['expect']>

/** What tells a control from all others when it is looked for. */
export type PlanTarget = Pick<PlanStep, 'ref' | 'name' | 'role' | 'within' | 'nth' | 'after'>

export const planTarget = ({
  do: action,
  ref,
  name,
  role,
  within,
  nth,
  after,
  section,
}: PlanStep): PlanTarget => ({
  ref,
  name,
  role,
  within: within ?? (action === 'read' ? undefined : section),
  nth,
  after,
})

export const hasTarget = ({ ref, name, role, within, after }: PlanTarget): boolean =>
  Boolean(ref || name || role || within || after)

export const limitOf = ({ limit = DEFAULT_LIMIT }: PlanStep): number => limit

/** How much a plan does at most. */
export const countPlanActions = (steps: readonly PlanStep[]): number =>
  steps.reduce(
    (sum, step) =>
      sum + (step.do === 'for_each' ? limitOf(step) * (1 + countPlanActions(step.then ?? [])) : 1),
    0,
  )

export const describeTarget = ({ ref, name, role, within, nth, after }: PlanTarget): string =>
  [
    role || 'control',
    ref,
    name && `"${name}"`,
    within && `in "${within}"`,
    after && `after "${after}"`,
    nth && `(#${nth})`,
  ]
    .filter(Boolean)
    .join(' ')

export const describePlanStep = (step: PlanStep): string => {
  const target = planTarget(step)
  switch (step.do) {
    case 'open_app':
      return `open ${step.app || 'app'}`
    case 'open_webpage':
      return `open ${step.url || 'page'}`
    case 'click':
      return `click ${describeTarget(target)}`
    case 'type':
      return `type "${(step.text ?? '').slice(0, 40)}"${hasTarget(target) ? ` into ${describeTarget(target)}` : ''}`
    case 'press':
      return `press ${step.keys ?? ''}`
    case 'read':
      return step.section ? `read "${step.section}"` : 'read the screen'
    case 'wait':
      return 'wait'
    case 'for_each':
      return `for each of the first ${limitOf(step)} matches for ${describeTarget({ ...target, role: target.role || 'item', nth: undefined })}`
  }
}
