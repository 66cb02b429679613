import { inOneLine } from '#shared/lib'
import { isBrowserApp } from '#shared/screen-summary'
import {
  isAddressField,
  isAppSwitch,
  isNavigationShortcut,
  isNavigationStart,
  readWebAddress,
} from './navigation.ts'
import {
  MOST_RECORDED_STEPS,
  type NarrationSegment,
  type RecordedChange,
  type RecordedClick,
  type RecordedElement,
  type RecordedEvent,
  type RecordedKey,
  type RecordedScroll,
  type RecordedStep,
} from './records.ts'
import { describe, isSameElement, quoted, shortcutLabel, stepOf } from './steps.ts'

export interface CondenseOptions {
  readonly maxSteps?: number
  /** Turns of the wheel within this time are one step. */
  readonly scrollCoalesceMs?: number
  /** Names the modifiers as people know them: "darwin" has other ones. */
  readonly platform?: string
}

const defaults: Required<CondenseOptions> = {
  maxSteps: MOST_RECORDED_STEPS,
  scrollCoalesceMs: 1500,
  platform: '',
}
const DOUBLE_CLICK_MS = 500
/** Later events may still take so many steps back, so that more of them than are wanted must be known. */
const SPARE_STEPS = 20

/** Two clicks on these are two presses, not a double click. */
const pressedTypes = /button|check|radio|menu|slider|spinner|link|tab(?!le)/i
/** The blank bar and Enter press these as a click does, and a name is found again where a number of tabs isn't. */
const keyedTypes = /button|check|radio|link|menu ?item|tab ?item/i
/** Here a blank is a character, and elsewhere it presses what has the focus. */
const textTypes = /edit|text|combo|search|document|window|pane|custom|terminal/i

/** A text that is still being typed. */
interface TypingRun {
  readonly text: string
  readonly element: RecordedElement | undefined
  readonly isMasked: boolean
  readonly startedAt: number
}

/** How far the events have been followed. It is never changed, so that events can be followed on trial. */
export interface Walk {
  readonly steps: readonly RecordedStep[]
  readonly typing?: TypingRun | undefined
  /** What had the focus last. */
  readonly focused?: RecordedElement | undefined
  readonly app?: string | undefined
  /** The title of the window or page in front. */
  readonly view?: string | undefined
  /** When something last added to the last step. */
  readonly lastAt: number
  readonly clicked?: RecordedElement | undefined
}

export const emptyWalk: Walk = { steps: [], lastAt: 0 }

const add = (walk: Walk, step: RecordedStep): Walk => ({
  ...walk,
  steps: [...walk.steps, step],
  lastAt: step.timestamp,
  clicked: undefined,
})

const replaceLast = (walk: Walk, step: RecordedStep, lastAt = walk.lastAt): Walk => ({
  ...walk,
  steps: [...walk.steps.slice(0, -1), step],
  lastAt,
})

/** Takes steps back that only led to the next one. */
const dropLast = (walk: Walk, isNeedless: (step: RecordedStep) => boolean): Walk => {
  const kept = walk.steps.findLastIndex((step) => !isNeedless(step)) + 1
  return kept === walk.steps.length ? walk : { ...walk, steps: walk.steps.slice(0, kept) }
}

const appOf = (walk: Walk, element: RecordedElement | undefined) => element?.appName ?? walk.app

const endTyping = (walk: Walk): Walk => {
  const { typing } = walk
  if (!typing) return walk
  const done: Walk = { ...walk, typing: undefined }
  const element = typing.element ?? walk.focused
  // A window that shows nothing of its inside, such as a terminal, has no field that could be found by its name.
  const into = element?.controlType === 'Window' ? '' : describe(element)
  const where = into && ` into ${into}`
  const place = {
    into,
    fieldId: element?.automationId,
    section: element?.section,
    app: appOf(walk, element),
  }
  if (typing.isMasked)
    return add(done, stepOf('type', `Typed a password${where} (not recorded)`, typing.startedAt, place))
  if (!typing.text.trim()) return done
  const section = element?.section ? ` in ${element.section}` : ''
  const title = `Typed ${quoted(typing.text)}${where}${section}`
  return add(done, stepOf('type', title, typing.startedAt, { text: typing.text, ...place }))
}

/** Brings a program to the front, unless it is there. Whoever only passes through another one doesn't need that. */
const enterApp = (
  walk: Walk,
  { appName: app, domain }: RecordedElement = {},
  epochMs: number,
  screen?: string,
): Walk => {
  if (!app || app === walk.app) return walk
  const led = dropLast({ ...walk, app }, (step) => isAppSwitch(step) || step.toolName === 'open_app')
  if (led.steps.at(-1)?.toolArgs.app === app) return led
  return add(led, stepOf('open_app', `Opened ${app}`, epochMs, { app, domain, screen }))
}

interface Typed {
  /** Missing when it went into a password field. */
  readonly text: string | undefined
  readonly element?: RecordedElement
  readonly epochMs: number
}

/** A pause ends no text: some people need many seconds for each letter. */
const type = (walk: Walk, { text, element, epochMs }: Typed): Walk => {
  const { typing } = walk
  const isMasked = text === undefined
  const goesOn = typing && typing.isMasked === isMasked && isSameElement(typing.element, element)
  const before = goesOn ? typing : { text: '', element, isMasked, startedAt: epochMs }
  return {
    ...(goesOn ? walk : enterApp(endTyping(walk), element, epochMs)),
    typing: { ...before, text: before.text + (text ?? '') },
  }
}

/** What was typed into a browser's field for addresses opens a page; null when it went anywhere else. */
const openTyped = (walk: Walk, timestamp: number): Walk | null => {
  const { typing, steps } = walk
  if (!typing || typing.isMasked || !typing.text.trim()) return null
  const element = typing.element ?? walk.focused
  const app = appOf(walk, element)
  const isAddress =
    isAddressField(element?.name) || (isBrowserApp(app ?? '') && isNavigationShortcut(steps.at(-1)))
  if (!isAddress) return null
  const url = readWebAddress(typing.text)
  const query = inOneLine(typing.text)
  const opening = url
    ? stepOf('open_url', `Opened ${url}`, typing.startedAt, { url, app })
    : stepOf('search', `Searched for ${quoted(query)}`, typing.startedAt, { query, app })
  const led = dropLast({ ...walk, typing: undefined }, (step) => isNavigationStart(step, opening))
  return { ...add(led, opening), lastAt: timestamp }
}

const pressKey = (walk: Walk, event: RecordedKey, options: Required<CondenseOptions>): Walk => {
  const { char, keyName, modifiers = [], redacted, element, epochMs } = event
  const isShortcut = modifiers.some((modifier) => modifier !== 'Shift')
  const isPress = char === ' ' && !walk.typing && !textTypes.test(element?.controlType ?? 'text')
  if (redacted || (char && !isShortcut && !isPress))
    return type(walk, { text: redacted ? undefined : char, epochMs, ...(element && { element }) })
  if ((!char && !keyName) || keyName === 'CapsLock') return walk
  const isPlainPress = isPress || (keyName === 'Enter' && modifiers.length === 0)
  if (isPlainPress && element?.name && keyedTypes.test(element.controlType ?? ''))
    return click(walk, { type: 'click', button: 'left', element, epochMs })

  const { typing } = walk
  if (keyName === 'Backspace' && modifiers.length === 0 && typing && (typing.text || typing.isMasked))
    return { ...walk, typing: { ...typing, text: [...typing.text].slice(0, -1).join('') } }
  const opened = keyName === 'Enter' && !isShortcut ? openTyped(walk, epochMs) : null
  if (opened) return opened

  const app = appOf(walk, element)
  const ended = enterApp(endTyping(walk), element, epochMs)
  if (isShortcut || (keyName && modifiers.length > 0)) {
    const keys = shortcutLabel(event, options.platform)
    return add(ended, stepOf('shortcut', `Pressed ${keys}`, epochMs, { keys, app }))
  }
  const key = keyName ?? 'Space'
  return add(ended, stepOf('press', `Pressed ${key}`, epochMs, { key, app }))
}

const clickVerbs = { left: 'Clicked', right: 'Right-clicked', middle: 'Middle-clicked' } as const

const click = (walk: Walk, { element, button, epochMs }: RecordedClick): Walk => {
  // A click on another program's window brings it to the front, which is told later.
  const ended = enterApp(endTyping(walk), element, epochMs)
  // On an empty place, or in a window of ours: there is nothing to say about it.
  if (!element) return ended
  const target = describe(element)
  const what = target || 'something without a name'
  const place = element.section ? ` in ${element.section}` : ''
  const last = ended.steps.at(-1)
  const isDouble =
    button === 'left' &&
    last?.toolName === 'click' &&
    !last.toolArgs.button &&
    isSameElement(ended.clicked, element) &&
    epochMs - ended.lastAt <= DOUBLE_CLICK_MS &&
    !pressedTypes.test(element.controlType ?? '')
  if (isDouble)
    return replaceLast(
      ended,
      { ...last, title: `Double-clicked ${what}${place}`, toolArgs: { ...last.toolArgs, clicks: 2 } },
      epochMs,
    )
  const step = stepOf('click', `${clickVerbs[button]} ${what}${place}`, epochMs, {
    target,
    targetId: element.automationId,
    section: element.section,
    near: element.heading,
    button: button === 'left' ? undefined : button,
    app: appOf(walk, element),
    domain: element.domain,
  })
  return { ...add(ended, step), clicked: element, focused: element }
}

const scroll = (
  walk: Walk,
  { scrollDirection: direction, element, epochMs }: RecordedScroll,
  { scrollCoalesceMs }: Required<CondenseOptions>,
): Walk => {
  const ended = endTyping(walk)
  const last = ended.steps.at(-1)
  const goesOn =
    last?.toolName === 'scroll' &&
    last.toolArgs.direction === direction &&
    epochMs - ended.lastAt <= scrollCoalesceMs
  if (goesOn) return { ...ended, lastAt: epochMs }
  const app = appOf(walk, element)
  return add(ended, stepOf('scroll', `Scrolled ${direction}`, epochMs, { direction, app }))
}

const changeApp = (walk: Walk, { element, screen, epochMs }: RecordedChange): Walk => {
  const app = element?.appName
  const ended = { ...endTyping(walk), focused: app ? { appName: app } : undefined, view: element?.name }
  return enterApp(ended, element, epochMs, screen)
}

/** Only pages lead somewhere by themselves: other windows change their titles while people write in them. */
const changeView = (walk: Walk, { element, screen, epochMs }: RecordedChange): Walk => {
  const app = appOf(walk, element)
  const to = element?.name
  const moved: Walk = { ...walk, app, view: to }
  if (!to || to === walk.view || walk.typing || !isBrowserApp(app ?? '')) return moved
  const last = moved.steps.at(-1)
  const domain = element?.domain
  const isOpening = last && ['open_app', 'open_url', 'search'].includes(last.toolName)
  if (isOpening && last.toolArgs.app === app)
    return replaceLast(
      moved,
      stepOf(last.toolName, last.title, last.timestamp, { ...last.toolArgs, domain, screen }),
    )
  const led = dropLast(moved, (step) => step === last && step.toolName === 'navigate')
  return add(led, stepOf('navigate', `Went to ${quoted(to)}`, epochMs, { to, app, domain, screen }))
}

const changeFocus = (walk: Walk, { element }: RecordedChange): Walk => {
  if (!element) return walk
  const hasMoved = walk.typing && !isSameElement(walk.typing.element, element)
  return { ...(hasMoved ? endTyping(walk) : walk), focused: element, app: appOf(walk, element) }
}

const follow = (walk: Walk, event: RecordedEvent, options: Required<CondenseOptions>): Walk => {
  switch (event.type) {
    case 'click':
      return click(walk, event)
    case 'key':
      return pressKey(walk, event, options)
    case 'text':
      return type(walk, { ...event, text: event.redacted ? undefined : event.text })
    case 'scroll':
      return scroll(walk, event, options)
    case 'app-change':
      return changeApp(walk, event)
    case 'view-change':
      return changeView(walk, event)
    case 'focus-change':
      return changeFocus(walk, event)
  }
}

/** Goes on from where former events have led. */
export const followEvents = (
  walk: Walk,
  events: readonly RecordedEvent[],
  options: CondenseOptions = {},
): Walk => {
  const chosen = { ...defaults, ...options }
  let now = walk
  for (const event of events) {
    if (now.steps.length >= chosen.maxSteps + SPARE_STEPS) break
    now = follow(now, event, chosen)
  }
  return now
}

/** The steps so far, as if nothing more came. */
export const stepsOf = (walk: Walk, { maxSteps = defaults.maxSteps }: CondenseOptions = {}): RecordedStep[] =>
  endTyping(walk).steps.slice(0, maxSteps)

/** Folds what somebody did with keys and pointer into one step for each meaningful action. */
export const condenseEvents = (
  events: readonly RecordedEvent[],
  options: CondenseOptions = {},
): RecordedStep[] => stepsOf(followEvents(emptyWalk, events, options), options)

/** The same, with what the person said about each step while they did it. */
export const condenseRecording = (
  events: readonly RecordedEvent[],
  narration: readonly NarrationSegment[],
  options: CondenseOptions = {},
): RecordedStep[] => {
  const { maxSteps = defaults.maxSteps } = options
  // What was said about the first one that is left out, and after it, belongs to none of the others.
  const steps = condenseEvents(events, { ...options, maxSteps: maxSteps + 1 })
  const said = steps.map((): string[] => [])
  for (const { startEpochMs, text } of narration.toSorted(
    (one, other) => one.startEpochMs - other.startEpochMs,
  )) {
    const next = steps.findIndex(({ timestamp }) => timestamp > startEpochMs)
    const at = next < 0 ? steps.length - 1 : Math.max(0, next - 1)
    if (text.trim()) said[at]?.push(text)
  }
  return steps.slice(0, maxSteps).map((step, at) => {
    const thinking = inOneLine(said[at]?.join(' ') ?? '')
    return thinking ? { ...step, thinking } : step
  })
}
