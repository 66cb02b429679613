import { z } from 'zod'
import { inOneLine } from '#shared/lib'
import {
  defineTool,
  failed,
  harmless,
  nothing,
  type ToolAnswer,
  type ToolContext,
} from '../../tools/index.ts'
import { UI_STEP_RETRY_MS } from '../capture.ts'
import { openAppInFront, openPageOnScreen, PlanRun } from './plan-run.ts'
import { countPlanActions, uiPlanStepSchema } from './steps.ts'

/** Nobody should have to wait longer for a plan that went wrong at its beginning. */
const MOST_ACTIONS = 100

const GO_ON = 'Go on from this screen: what is done above stays done. Use the refs shown here.'
const WELL_DONE = 'Every step was done. If the goal is reached, call respond_to_user.'

const report = async (plan: PlanRun, problem: string | null): Promise<ToolAnswer> =>
  problem === null
    ? plan.planReport('All steps ran.', WELL_DONE, true)
    : failed(await plan.planReport(`Error: It stopped: ${problem}`, GO_ON, false))

const runUiPlan = defineTool({
  name: 'run_ui_plan',
  input: z.object({ steps: z.array(uiPlanStepSchema).min(1) }),
  // Each step is asked about by itself. The report shows the screen at the end.
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ steps }, context) => {
    const size = countPlanActions(steps)
    if (size > MOST_ACTIONS)
      return failed(
        `Error: This plan has up to ${size} actions, and ${MOST_ACTIONS} is the most. Nothing was done. Plan fewer steps or items.`,
      )
    const plan = new PlanRun(context)
    for (const [index, step] of steps.entries()) {
      const problem = await plan.runPlanStep(step, String(index + 1))
      if (problem !== null) return report(plan, problem)
    }
    return report(plan, null)
  },
})

const UI_STEP_TOOLS = [
  'open_app',
  'open_webpage',
  'search_browser',
  'click_element',
  'type_text',
  'keyboard_shortcut',
  'copy_selection',
  'paste_content',
  'select_all_text',
] as const

const uiStep = z.object({ tool: z.enum(UI_STEP_TOOLS), args: z.looseObject({}).optional() })

/** A control may come a moment later than the step that opens its window. */
const runUiStep = async (context: ToolContext, { tool, args = {} }: z.infer<typeof uiStep>) => {
  const { callTool, screen } = context
  if (tool === 'open_app') return openAppInFront(context, args)
  if (tool === 'open_webpage') return openPageOnScreen(context, args)
  const { changeCount } = screen
  const made = await callTool(tool, args)
  if (!made.isPending) return made
  await screen.waitForChange(changeCount, UI_STEP_RETRY_MS)
  return callTool(tool, args)
}

const runUiSteps = defineTool({
  name: 'run_ui_steps',
  input: z.object({ steps: z.array(uiStep).min(1).max(MOST_ACTIONS) }),
  // Each step is asked about by itself. The report shows the screen at the end.
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ steps }, context) => {
    const plan = new PlanRun(context)
    for (const [index, step] of steps.entries()) {
      context.signal.throwIfAborted()
      const { text, isFailed } = await runUiStep(context, step)
      if (isFailed) return report(plan, `step ${index + 1} (${step.tool}) failed: ${text}`)
      plan.noteDone(`${index + 1}. ${step.tool}: ${inOneLine(text)}`)
    }
    return report(plan, null)
  },
})

export const planTools = [runUiPlan, runUiSteps]
