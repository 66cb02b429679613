import {
  type CommandThrottleRules,
  type Macro,
  type MacroEvent,
  stickPositionOf,
  type ThrottleWarning,
} from '#shared/devices'
import { systemClock } from '#shared/lib'
import { applyMacroJitter, enforceRequiredPauses, validateIncompatibleActions } from './throttle.ts'

type Warn = (warning: ThrottleWarning) => void

const isLimit = (value: number | null | undefined): value is number => typeof value === 'number' && value > 0

/** The macro as the device may get it, or null when it may not get it at all. The given one stays as it is. */
export const shapeMacro = (macro: Macro, rules: CommandThrottleRules, warn: Warn): Macro | null => {
  const { maximumMacroLength, incompatibleActionGroups, requiredPauseBetweenRules } = rules
  let events = macro.events
  if (isLimit(maximumMacroLength) && events.length > maximumMacroLength) {
    events = events.slice(0, maximumMacroLength)
    warn('macroLength')
  }
  if (validateIncompatibleActions(events, incompatibleActionGroups ?? [])) {
    warn('incompatibleActions')
    return null
  }
  // In this order, so that the pauses vary too.
  return {
    ...macro,
    events: applyMacroJitter(enforceRequiredPauses(events, requiredPauseBetweenRules ?? []), rules),
  }
}

const SECOND_MS = 1000
const MINUTE_MS = 60_000

/** Counts what was sent to each device. Refused commands don't count. */
export class SendTimes {
  readonly #times = new Map<string, number[]>()
  readonly #clock: () => number

  constructor(clock: () => number = systemClock.now) {
    this.#clock = clock
  }

  /** Notes one more command for the device, unless that would be too many. */
  note(deviceId: string, rules: CommandThrottleRules): boolean {
    const now = this.#clock()
    const perMinute = (this.#times.get(deviceId) ?? []).filter((time) => now - time < MINUTE_MS)
    const perSecond = perMinute.filter((time) => now - time < SECOND_MS)
    const isTooMany = (limit: number | null | undefined, { length }: number[]) =>
      isLimit(limit) && length >= limit
    if (
      isTooMany(rules.maximumCommandsPerSecond, perSecond) ||
      isTooMany(rules.maximumCommandsPerMinute, perMinute)
    )
      return false
    this.#times.set(deviceId, [...perMinute, now])
    return true
  }
}

const isStickMoved = (step: MacroEvent): boolean => stickPositionOf(step).some(Boolean)

/** Whether macros do nothing but let go of keys and of a gamepad's sticks. */
export const letsGo = (macros: readonly Macro[]): boolean => {
  const steps = macros.flatMap(({ events }) => events)
  return (
    steps.length > 0 &&
    steps.every(
      (step) =>
        step.eventType === 'KeyRelease' ||
        step.eventType === 'StopOutputs' ||
        (step.eventType === 'JoysticksMove' && !isStickMoved(step)),
    )
  )
}

/** The keys that commands of this window have left down on other devices, and the sticks of their gamepads. */
export class HeldKeys {
  readonly #keys = new Map<string, Set<string>>()
  readonly #movedSticks = new Set<string>()

  note(deviceId: string, { events }: Macro): void {
    const held = this.#keys.get(deviceId) ?? new Set<string>()
    this.#keys.set(deviceId, held)
    for (const event of events) {
      const { eventType, keys, isKeyLatch, holdTimeMilliseconds } = event
      if (eventType === 'StopOutputs') held.clear()
      if (eventType === 'StopOutputs' || eventType === 'JoysticksMove') this.#movedSticks.delete(deviceId)
      if (eventType === 'JoysticksMove' && isStickMoved(event)) this.#movedSticks.add(deviceId)
      for (const key of keys ?? []) {
        const wasHeld = held.has(key)
        if (eventType === 'KeyRelease' || (eventType === 'KeyToggle' && wasHeld)) held.delete(key)
        else if (eventType === 'KeyToggle' || (isKeyLatch && !holdTimeMilliseconds)) held.add(key)
      }
    }
  }

  /** Gives the steps that let go of them, and forgets them. */
  take(deviceId: string): MacroEvent[] {
    const keys = [...(this.#keys.get(deviceId) ?? [])]
    this.#keys.delete(deviceId)
    const steps: MacroEvent[] = keys.length > 0 ? [{ eventType: 'KeyRelease', keys }] : []
    return this.#movedSticks.delete(deviceId) ? [...steps, { eventType: 'JoysticksMove' }] : steps
  }
}
