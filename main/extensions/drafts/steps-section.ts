import type { AiHistorySession } from '#shared/ai-history'
import { STEPS_HEADING } from '#shared/extensions'
import { inOneLine } from '#shared/lib'
import type { PlanSegment } from '#shared/recorder'
import { compilePlan } from './compile-plan.ts'
import { collectFileMentions } from './file-mentions.ts'
import { cutTo, readArg } from './step-values.ts'
import { stepsOf, type TaughtStep } from './taught-session.ts'

const MOST_SENTENCES = 40
const LONGEST_TEXT = 80
/** One call of the assistant's tool. */
const BATCH_CALLS = 30
/** From so many on the rest is only in the file: the instructions have to fit a small model. */
const MOST_CALLS = 120

const COMPILED_INTRO = `How the user did this task once, recorded and compiled into your own tools. To repeat it, run
each batch under "To run it" with ONE run_ui_steps call, in order, instead of planning each click.
Typed text and search terms are what the user entered while recording: use the current request's
values where it gives different ones, and skip a batch whose result is already on screen. If
run_ui_steps stops at a step, it says where the screen is: do that step another way, then run the
rest of the batch.`

const REFERENCE_INTRO = `How the user did this task once. Use it as a REFERENCE for what to do and which app, page, control
and field are involved, and reach the same result with the most direct tool. Clicking finds a
control by its name, and typing goes to whatever is focused — so focus a field (click it) before
typing into it. When several controls share a name, the recorded id tells you which one.
\`references/steps.json\` has the full recorded list.`

const describe = (step: TaughtStep): string => {
  const valued = (name: string) => readArg(step, name)
  const title = inOneLine(step.title)
  const either = (value: string, sentence: (value: string) => string, otherwise: string) =>
    value ? sentence(value) : title || otherwise
  const withId = (name: string, id: string) => (valued(id) ? `${name} (id: ${valued(id)})` : name)
  const place = valued('section') && ` in ${valued('section')}`
  const screen = valued('screen') && ` The screen shows: ${valued('screen')}.`

  switch (step.toolName) {
    case 'click': {
      const verb = valued('clicks') === '2' ? 'Double-click' : 'Click'
      return either(
        valued('target'),
        (target) => `${verb} ${withId(target, 'targetId')}${place}.`,
        'Click the control.',
      )
    }
    case 'type': {
      const text = valued('text') ? `"${cutTo(valued('text'), LONGEST_TEXT)}"` : 'the value'
      const field = valued('into')
      return field
        ? `Click the ${withId(field, 'fieldId')} field${place}, then type ${text}.`
        : `Type ${text}.`
    }
    case 'open_url':
      return either(valued('url'), (url) => `Open ${url} in the web browser.${screen}`, 'Open the web page.')
    case 'search':
      return either(
        valued('query'),
        (query) => `Search the web for "${cutTo(query, LONGEST_TEXT)}".`,
        'Search the web.',
      )
    case 'press':
      return either(valued('key'), (key) => `Press ${key}.`, 'Press the key.')
    case 'shortcut':
      return either(valued('keys'), (keys) => `Press ${keys}.`, 'Use the keyboard shortcut.')
    case 'open_app':
      return either(valued('app'), (app) => `Open ${app}.${screen}`, 'Open the app.')
    case 'navigate':
      return either(valued('to'), (to) => `Go to ${to}.${screen}`, 'Navigate to the page.')
    case 'scroll':
      return either(valued('direction'), (direction) => `Scroll ${direction}.`, 'Scroll.')
    default:
      return title || step.toolName || 'Do the next action.'
  }
}

/** The calls in pieces that the assistant can run one by one, and between them what it has to do itself. */
export const buildRunSection = (plan: readonly PlanSegment[]): readonly string[] => {
  const lines = ['### To run it']
  let batches = 0
  let written = 0
  for (const segment of plan) {
    if ('gap' in segment) {
      lines.push('', `Then do this yourself: ${inOneLine(segment.gap)}`)
      continue
    }
    for (let start = 0; start < segment.calls.length; start += BATCH_CALLS) {
      if (written >= MOST_CALLS) return [...lines, '', 'The rest of the plan is in `references/steps.json`.']
      const calls = segment.calls.slice(start, start + BATCH_CALLS)
      written += calls.length
      batches++
      const list = calls.map(({ tool, args }) => `  ${JSON.stringify({ tool, args })}`).join(',\n')
      lines.push('', `Batch ${batches}: run_ui_steps with steps =`, '```json', '[', list, ']', '```')
    }
  }
  return lines
}

/** What stands in a skill's instructions about the steps that it was made from; null without any. */
export const buildStepsMarkdown = (session: AiHistorySession): string | null => {
  const steps = stepsOf(session)
  if (steps.length === 0) return null
  const plan = compilePlan(steps)
  const files = collectFileMentions(steps)
  const others = steps.length - MOST_SENTENCES
  return [
    STEPS_HEADING,
    '',
    plan ? COMPILED_INTRO : REFERENCE_INTRO,
    ...(files.length > 0 ? ['', `Files this process worked with: ${files.map(inOneLine).join(', ')}.`] : []),
    '',
    ...steps.slice(0, MOST_SENTENCES).map((step, index) => `${index + 1}. ${describe(step)}`),
    ...(others > 0 ? [`…and ${others} more step(s) — see \`references/steps.json\`.`] : []),
    ...(plan ? ['', ...buildRunSection(plan)] : []),
  ].join('\n')
}
