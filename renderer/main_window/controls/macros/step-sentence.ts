import type { TFunction } from 'i18next'
import { getEventTypeDisplayName, getKeyDisplayname, type MacroEvent } from '#shared/devices'

/** A piece of a sentence; what differs from step to step is strong. */
export interface SentencePart {
  text: string
  isStrong: boolean
}

interface SentenceContext {
  t: TFunction
  /** The language of the profile's keys. */
  locale: string
  /** The name of a control that a device brings along. */
  nameOfControl(id: string): string | undefined
}

/** Characters that show nothing, or that show others in a false order. */
const hidden = /(?![\n\t])[\p{Cc}\u200b\u2060\ufeff\u202a-\u202e\u2066-\u2069]/gu

/** A text as it is typed. A line break at its end would send it off without being seen. */
const shownWhole = (text: string): string =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/\n+$/, (breaks) => '↵'.repeat(breaks.length))
    .replace(hidden, '\ufffd')

/**
 * A text with its values in it. They are put in piece by piece: somebody's words may hold whatever the
 * translations use as marks.
 */
const filled = (t: TFunction, key: string, values: Record<string, string> = {}): SentencePart[] =>
  t(`common:event.${key}`, { skipInterpolation: true })
    .split(/<\/?strong>/)
    .map((piece, index) => {
      const isStrong = index % 2 === 1
      const template = isStrong ? piece.trim() : piece
      const text = template.replace(/\{\{(\w+)\}\}/g, (_, name: string) => shownWhole(values[name] ?? ''))
      return { text, isStrong }
    })
    .filter(({ text }) => text !== '')

type Direction = 'left' | 'right' | 'up' | 'down'

/** How far something moves, for each way that it does: "15px left and 20px down". */
const distances = (
  t: TFunction,
  key: string,
  ways: readonly (readonly [amount: number | null | undefined, below: Direction, above: Direction])[],
): string => {
  const parts = ways.flatMap(([amount, below, above]) => {
    if (!amount) return []
    const direction = t(`common:event.direction.${amount < 0 ? below : above}`)
    return [t(`common:event.${key}`, { distance: Math.abs(amount), percent: Math.abs(amount), direction })]
  })
  return parts.reduce((one, other) => (one ? t('common:event.direction.and', { one, other }) : other), '')
}

const mouseMove = (event: MacroEvent, t: TFunction): SentencePart[][] => {
  const way = distances(t, 'mouseMove.distance', [
    [event.mouseMoveX, 'left', 'right'],
    [event.mouseMoveY, 'up', 'down'],
  ])
  const turn = distances(t, 'mouseMove.turn', [[event.mouseMoveScroll, 'up', 'down']])
  return [
    ...(way || !turn ? [filled(t, 'mouseMove.label', { value: way })] : []),
    ...(turn ? [filled(t, 'mouseMove.wheel', { value: turn })] : []),
  ]
}

const joysticks = (event: MacroEvent, t: TFunction): SentencePart[][] => {
  const way = (x: number | null | undefined, y: number | null | undefined) =>
    distances(t, 'joystickMove.part', [
      [x, 'left', 'right'],
      [y, 'down', 'up'],
    ])
  const left = way(event.joystickLeftMoveX, event.joystickLeftMoveY)
  const right = way(event.joystickRightMoveX, event.joystickRightMoveY)
  const time = event.holdTimeMilliseconds ?? 0
  if (!left && !right)
    return [[{ text: t(`common:${getEventTypeDisplayName(event.eventType)}`), isStrong: false }]]
  return [
    ...(left ? [filled(t, 'joystickMove.left', { value: left })] : []),
    ...(right ? [filled(t, 'joystickMove.right', { value: right })] : []),
    ...(time > 0 ? [filled(t, 'joystickMove.time', { time: String(time) })] : []),
  ]
}

export const keysOf = ({ keys }: MacroEvent, locale: string): string[] =>
  (keys ?? []).filter(Boolean).map((key) => getKeyDisplayname(key, locale))

const keyPress = (event: MacroEvent, value: string, t: TFunction): SentencePart[] => {
  const time = event.holdTimeMilliseconds ?? 0
  if (time > 0) return filled(t, 'keyPress.holdFor', { value, time: String(time) })
  return filled(t, event.isKeyLatch ? 'keyPress.hold' : 'keyPress.tap', { value })
}

/** Whatever a step does, in lines of one sentence each. Nothing that it types or hands on is left out. */
export const stepSentences = (event: MacroEvent, context: SentenceContext): SentencePart[][] => {
  const { t, locale, nameOfControl } = context
  const keys = keysOf(event, locale).join(' · ')
  switch (event.eventType) {
    case 'KeyPress':
      return [keyPress(event, keys, t)]
    case 'KeyRelease':
      return [filled(t, 'keyRelease.label', { value: keys })]
    case 'KeyToggle':
      return [filled(t, 'keyToggle.label', { value: keys })]
    case 'Type':
      return [filled(t, 'type.label', { value: event.typedPhrase ?? '' })]
    case 'PlayAudio':
      return [filled(t, 'playAudio.label', { value: event.outputSpeech ?? '' })]
    case 'MouseMove':
      return mouseMove(event, t)
    case 'JoysticksMove':
      return joysticks(event, t)
    case 'Pause':
      return [filled(t, 'pause.label', { value: String(event.holdTimeMilliseconds ?? 0) })]
    case 'StopOutputs':
      return [filled(t, 'stopOutputs.label')]
    case 'DeviceTypeCustomAction': {
      const id = event.deviceTypeCustomActionId
      if (!id) return []
      const name = nameOfControl(id) ?? t('common:event.custom.title')
      const content = event.additionalInputContent
      return [
        [
          { text: content ? `${name} ` : name, isStrong: false },
          ...(content ? [{ text: shownWhole(content), isStrong: true }] : []),
        ],
      ]
    }
    default:
      // A later version may know more kinds.
      return []
  }
}
