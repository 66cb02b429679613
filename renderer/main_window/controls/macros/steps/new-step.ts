import type { MacroEvent, MacroEventType } from '#shared/devices'

export const newStep = (): MacroEvent => ({ eventType: 'KeyPress', keys: [''], holdTimeMilliseconds: 0 })

const pressesKeys = (type: MacroEventType) =>
  type === 'KeyPress' || type === 'KeyRelease' || type === 'KeyToggle'

/**
 * The step after somebody chose another kind for it. It says the same text and presses the same keys as `before`,
 * the last of all that it has been; what a kind has alone comes back with it. Whoever only passes a kind on the
 * way to another, or was misheard, has to write nothing again.
 */
export const stepOfKind = (eventType: MacroEventType, before: readonly MacroEvent[]): MacroEvent => {
  const same = before.findLast((step) => step.eventType === eventType)
  const text = () => {
    const spoken = before.findLast((step) => step.eventType === 'Type' || step.eventType === 'PlayAudio')
    return spoken?.typedPhrase ?? spoken?.outputSpeech ?? ''
  }
  if (pressesKeys(eventType)) {
    const keys = before.findLast((step) => pressesKeys(step.eventType))?.keys ?? ['']
    return { ...(eventType === 'KeyPress' && { holdTimeMilliseconds: 0 }), ...same, eventType, keys }
  }
  if (eventType === 'Type') return { eventType, typedPhrase: text() }
  if (eventType === 'PlayAudio') return { eventType, outputSpeech: text() }
  return same ?? { eventType, ...(eventType === 'Pause' && { holdTimeMilliseconds: 1000 }) }
}
