import type {
  CommandThrottleRules,
  IncompatibleActionGroup,
  MacroEvent,
  MacroStepRule,
  RequiredPauseRule,
  ThrottleAction,
} from '#shared/devices'

const isStep = (action: ThrottleAction, step: MacroEvent): boolean => {
  if (step.eventType !== action.eventType) return false
  if (action.deviceTypeCustomActionId)
    return step.deviceTypeCustomActionId === action.deviceTypeCustomActionId
  return !action.key || (step.keys?.includes(action.key) ?? false)
}

/** The first group whose actions all occur in these steps, in whatever order. */
export const validateIncompatibleActions = (
  steps: readonly MacroEvent[],
  groups: readonly IncompatibleActionGroup[],
): IncompatibleActionGroup | undefined =>
  groups.find(
    ({ actions }) =>
      actions.length > 0 && actions.every((action) => steps.some((step) => isStep(action, step))),
  )

const pauseBetween = (before: MacroEvent, after: MacroEvent, rules: readonly RequiredPauseRule[]): number =>
  rules
    .filter(
      ({ actionA, actionB, bidirectional }) =>
        (isStep(actionA, before) && isStep(actionB, after)) ||
        (bidirectional && isStep(actionB, before) && isStep(actionA, after)),
    )
    .reduce((longest, { minimumPauseMilliseconds: pause }) => Math.max(longest, pause), 0)

/** The steps with the pauses that some pairs of neighbours need between them. */
export const enforceRequiredPauses = (
  steps: readonly MacroEvent[],
  rules: readonly RequiredPauseRule[],
): MacroEvent[] =>
  steps.reduce<MacroEvent[]>((result, step, index) => {
    const before = steps[index - 1]
    const pause = before ? pauseBetween(before, step, rules) : 0
    if (before?.eventType === 'Pause') {
      if ((before.holdTimeMilliseconds ?? 0) < pause)
        result.splice(-1, 1, { ...before, holdTimeMilliseconds: pause })
    } else if (pause > 0) result.push({ eventType: 'Pause', holdTimeMilliseconds: pause })
    result.push(step)
    return result
  }, [])

type Bounds = readonly [min: number, max: number]

const boundsOf = (min: number | null | undefined, max: number | null | undefined): Bounds | undefined =>
  typeof min === 'number' && typeof max === 'number' ? [Math.min(min, max), Math.max(min, max)] : undefined

/** Here only a missing value fits everything: an empty key must itself be among the step's keys. */
const isRuleOf = (step: MacroEvent, rule: MacroStepRule): boolean =>
  step.eventType === rule.eventType &&
  (typeof rule.key !== 'string' || (step.keys?.includes(rule.key) ?? false)) &&
  (typeof rule.deviceTypeCustomActionId !== 'string' ||
    step.deviceTypeCustomActionId === rule.deviceTypeCustomActionId)

const jitterOf = (step: MacroEvent, rules: CommandThrottleRules): Bounds | undefined => {
  const own = rules.macroStepRules?.find((rule) => isRuleOf(step, rule))
  return (
    boundsOf(own?.holdTimeJitterMinMilliseconds, own?.holdTimeJitterMaxMilliseconds) ??
    (step.eventType === 'Pause'
      ? boundsOf(rules.pauseTimeJitterMinMilliseconds, rules.pauseTimeJitterMaxMilliseconds)
      : boundsOf(rules.holdTimeJitterMinMilliseconds, rules.holdTimeJitterMaxMilliseconds))
  )
}

/** The steps with their hold and pause times varied within the device's bounds. */
export const applyMacroJitter = (
  steps: readonly MacroEvent[],
  rules: CommandThrottleRules,
  random: () => number = Math.random,
): MacroEvent[] =>
  steps.map((step) => {
    const time = step.holdTimeMilliseconds ?? 0
    const [min, max] = jitterOf(step, rules) ?? [0, 0]
    if (time <= 0 || max <= 0) return { ...step }
    const jitter = Math.floor(random() * (max - min + 1)) + min
    return { ...step, holdTimeMilliseconds: Math.max(0, time + jitter) }
  })
