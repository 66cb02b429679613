import type { BuiltInToolName } from '#shared/automation'
import { inOneLine, systemClock } from '#shared/lib'
import { buildScreenText, describeUiState, type ScreenRef } from '#shared/screen-summary'
import { noteReadingInFront } from '../../consent/index.ts'
import { contentPreview, savedContentOf } from '../../content/index.ts'
import { failed, isAppOrDomainBlocked, type ToolContext, type ToolOutcome } from '../../tools/index.ts'
import {
  ALL_CONTROLS,
  captureScreen,
  OUTLINE_NODES,
  SHOWN_CHARS,
  TEXT_NODES,
  UI_STEP_RETRY_MS,
} from '../capture.ts'
import { screenRefsOf } from '../screen-refs.ts'
import { type FoundTarget, findPlanTarget } from './find-plan-target.ts'
import {
  describePlanStep,
  type Expectation,
  hasTarget,
  limitOf,
  type PlanStep,
  type PlanTarget,
  planTarget,
} from './steps.ts'
import { unmetExpectation } from './unmet-expectation.ts'

/** The longest text that one step reads: a plan may read several. */
const PLAN_READ_MAX_CHARS = 1500
/** A program or a page may take so long to come. */
const PLAN_STATE_MS = 10_000
const LOOK_AGAIN_MS = 500
const BROWSER_SETTLE_MS = 5000
const LEAST_OUTLINE_CHARS = 1200

const short = { maxElements: 40, maxChars: 2500 }

const failure = (problem: string): ToolOutcome => failed(`Error: ${problem}`)

/**
 * Opens a page where the next steps can use it: in the browser that the person sees. Norvanta's own works out of
 * sight.
 */
export const openPageOnScreen = async (
  { callTool, screen }: ToolContext,
  args: Readonly<Record<string, unknown>>,
): Promise<ToolOutcome> => {
  const { changeCount } = screen
  const opened = await callTool('open_in_default_browser', args)
  if (!opened.isFailed) await screen.waitForChange(changeCount, BROWSER_SETTLE_MS)
  return opened
}

/** Opens a program into whose window the next steps go. They may not go on in the one before it. */
export const openAppInFront = async (
  { callTool }: ToolContext,
  args: Readonly<Record<string, unknown>>,
): Promise<ToolOutcome> => {
  const opened = await callTool('open_app', args)
  return opened.isPending ? { ...opened, isFailed: true } : opened
}

/** A place alone names no field: its first control may be a button. */
const fieldOf = (target: PlanTarget): PlanTarget =>
  target.name || target.role || !(target.within || target.after) ? target : { ...target, role: 'field' }

/** Takes the steps of one plan, each on the screen as it is then. */
export class PlanRun {
  readonly #context: ToolContext
  readonly #done: string[] = []
  readonly #reads: string[] = []
  /** Finds a control by the ref that it had when the model wrote the plan: later outlines give others. */
  readonly #findByRef: (ref: string) => ScreenRef | undefined

  constructor(context: ToolContext) {
    this.#context = context
    this.#findByRef = screenRefsOf(context).keep()
  }

  noteDone(line: string): void {
    this.#done.push(line)
  }

  /** Gives why the plan can't go on, or null. */
  async runPlanStep(step: PlanStep, label: string, itemLabel = ''): Promise<string | null> {
    this.#context.signal.throwIfAborted()
    if (step.do === 'for_each' && !itemLabel) return this.#runPlanForEach(step, label)
    const { text, isFailed } = await this.#runPlanAction(step, itemLabel)
    const name = `step ${label} (${describePlanStep(step)})`
    if (isFailed) return `${name} failed: ${text}`
    this.noteDone(`${label}. ${describePlanStep(step)}: ${inOneLine(text)}`)
    const unmet = step.expect && (await this.#waitForPlanState(step.expect))
    return unmet ? `${name} ran, but ${unmet}.` : null
  }

  /** Reports the steps and readings of the plan, and the screen on which it has ended. */
  async planReport(headline: string, tail: string, isShort: boolean): Promise<string> {
    const before = [
      headline,
      ...(this.#done.length > 0 ? ['', 'Done:', ...this.#done] : []),
      ...(this.#reads.length > 0
        ? ['', 'What was read:', ...this.#reads.map((read, index) => `[${index + 1}] ${read}`)]
        : []),
      '',
    ].join('\n')
    if (this.#reads.length > 0)
      savedContentOf(this.#context).registerContent(this.#context, {
        kind: 'observed',
        label: `Read on the screen: ${contentPreview(this.#reads[0] ?? '', 40)}`,
        text: this.#reads.join('\n\n'),
      })
    const room = Math.max(LEAST_OUTLINE_CHARS, SHOWN_CHARS - before.length - tail.length)
    return [before, await this.#describeScreen(room, isShort), '', tail].join('\n')
  }

  async #describeScreen(maxChars: number, isShort: boolean): Promise<string> {
    const nodes = (await this.#isBlocked()) ? [] : await captureScreen(this.#context, OUTLINE_NODES)
    noteReadingInFront(this.#context)
    const options = isShort ? { ...short, maxChars: Math.min(maxChars, short.maxChars) } : { maxChars }
    return nodes.length > 0
      ? screenRefsOf(this.#context).outline(nodes, options).text
      : `Now in ${describeUiState(this.#context.screen.current)}.`
  }

  async #isBlocked(): Promise<string | null> {
    return (await isAppOrDomainBlocked(this.#context, 'run_ui_plan'))?.text ?? null
  }

  #use(name: BuiltInToolName, args: Readonly<Record<string, unknown>> = {}): Promise<ToolOutcome> {
    return this.#context.callTool(name, args)
  }

  async #runPlanAction(step: PlanStep, itemLabel: string): Promise<ToolOutcome> {
    const { screen, signal } = this.#context
    switch (step.do) {
      case 'open_app': {
        const args = { appName: step.app ?? '' }
        return step.expect ? this.#use('open_app', args) : openAppInFront(this.#context, args)
      }
      case 'open_webpage':
        return openPageOnScreen(this.#context, { url: step.url ?? '' })
      case 'press':
        return this.#use('keyboard_shortcut', { shortcut: step.keys ?? '' })
      case 'click':
        return this.#click(planTarget(step))
      case 'type':
        return this.#type(step)
      case 'read':
        return this.#readForPlan(step.section, itemLabel)
      case 'wait':
        if (!step.expect) await screen.waitForChange(screen.changeCount, UI_STEP_RETRY_MS)
        signal.throwIfAborted()
        return { text: 'Waited.', isFailed: false }
      case 'for_each':
        return failure('for_each cannot be inside another for_each.')
    }
  }

  async #click(target: PlanTarget): Promise<ToolOutcome> {
    if (!hasTarget(target)) return failure('it names no control. Give a name, a role or a ref.')
    const found = await this.#resolvePlanTarget(target)
    if ('error' in found) return failure(found.error)
    const clicked = await this.#use('click_element', { ref: found.target.ref })
    return clicked.isFailed || found.ambiguous === 0
      ? clicked
      : { ...clicked, text: `${clicked.text} (the first of ${found.ambiguous + 1} matches)` }
  }

  async #type(step: PlanStep): Promise<ToolOutcome> {
    const target = fieldOf(planTarget(step))
    const found = hasTarget(target) ? await this.#resolvePlanTarget(target) : null
    if (found && 'error' in found) return failure(found.error)
    const typed = await this.#use('type_text', {
      text: step.text ?? '',
      ...(found && { ref: found.target.ref }),
    })
    if (typed.isFailed || !step.submit) return typed
    const pressed = await this.#use('keyboard_shortcut', { shortcut: 'Enter' })
    return pressed.isFailed ? pressed : { ...pressed, text: `${typed.text} ${pressed.text}` }
  }

  async #runPlanForEach(step: PlanStep, label: string): Promise<string | null> {
    const name = `step ${label} (${describePlanStep(step)})`
    const { ref, ...target } = planTarget(step)
    if (ref && !hasTarget(target)) return `${name} failed: ${ref} is one control. Say the role of all.`
    for (let item = 1; item <= limitOf(step); item++) {
      this.#context.signal.throwIfAborted()
      const found = await this.#resolvePlanTarget({ ...target, role: target.role || 'item', nth: item })
      if ('error' in found) {
        if (item === 1 || !found.isAfterLast) return `${name} failed at item ${item}: ${found.error}`
        this.noteDone(`${label}. there were only ${item - 1} items.`)
        return null
      }
      const itemLabel = `Item ${item} "${contentPreview(found.target.name, 80)}"`
      const opening = `step ${label}, item ${item} (open ${itemLabel})`
      const { text, isFailed } = await this.#use('click_element', { ref: found.target.ref })
      if (isFailed) return `${opening} failed: ${text}`
      this.noteDone(`${label}.${item}. open ${itemLabel}: ${inOneLine(text)}`)
      const unmet = step.expect && (await this.#waitForPlanState(step.expect))
      if (unmet) return `${opening} ran, but ${unmet}.`
      for (const [index, inner] of (step.then ?? []).entries()) {
        const problem = await this.runPlanStep(inner, `${label}.${item}.${index + 1}`, itemLabel)
        if (problem !== null) return problem
      }
    }
    return null
  }

  /** Looks twice: what a step before has opened may still be on its way. */
  async #resolvePlanTarget({ ref, ...target }: PlanTarget): Promise<FoundTarget> {
    const known = ref ? this.#findByRef(ref) : undefined
    if (known) return { target: known, ambiguous: 0 }
    if (ref && !hasTarget(target)) return { error: `there is no ${ref} on the screen. Say its name.` }
    const { screen, signal } = this.#context
    let missing: FoundTarget = { error: 'the screen could not be read' }
    for (const isLast of [false, true]) {
      const blocked = await this.#isBlocked()
      if (blocked !== null) return { error: blocked }
      const { changeCount } = screen
      const nodes = await captureScreen(this.#context, OUTLINE_NODES)
      if (nodes.length > 0) {
        const { refs } = screenRefsOf(this.#context).outline(nodes, ALL_CONTROLS)
        const found = findPlanTarget([...refs.values()], target)
        if ('target' in found) return found
        missing = found
      }
      if (!isLast) await screen.waitForChange(changeCount, UI_STEP_RETRY_MS)
      signal.throwIfAborted()
    }
    return missing
  }

  async #waitForPlanState(expect: Expectation): Promise<string | null> {
    const { screen, signal } = this.#context
    const end = systemClock.now() + PLAN_STATE_MS
    for (;;) {
      const { changeCount } = screen
      const blocked = await this.#isBlocked()
      if (blocked !== null) return blocked
      const unmet = unmetExpectation(await captureScreen(this.#context, OUTLINE_NODES), expect)
      if (unmet === null || systemClock.now() >= end) return unmet
      await screen.waitForChange(changeCount, LOOK_AGAIN_MS)
      signal.throwIfAborted()
    }
  }

  async #readForPlan(section: string | undefined, itemLabel: string): Promise<ToolOutcome> {
    const blocked = await this.#isBlocked()
    if (blocked !== null) return failure(blocked)
    const nodes = await captureScreen(this.#context, TEXT_NODES)
    if (nodes.length === 0) return failure('the screen could not be read.')
    noteReadingInFront(this.#context)
    const { text, nextOffset, sectionFound } = buildScreenText(nodes, {
      section,
      maxChars: PLAN_READ_MAX_CHARS,
    })
    if (!text) return failure(`there is no text in ${section ? `"${section}"` : 'the screen'} here.`)
    const more = nextOffset === null ? '' : ' …(more with read_screen_text)'
    this.#reads.push(`${itemLabel && `${itemLabel}: `}${text}${more}`)
    const note = sectionFound ? '' : ` (there is no section "${section}", so the whole screen)`
    return { text: `Read ${text.length} characters${note}.`, isFailed: false }
  }
}
