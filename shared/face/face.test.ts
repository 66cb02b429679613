import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ExpressionSettings } from '#shared/devices'
import {
  commandExecutionTimes,
  createFromHumanFace,
  type DetectedFace,
  detectCommandsFromFace,
  type FaceCommandEntry,
  getTriggerValueFromExpressionControl,
  MouseMoveControl,
  type TrackedFace,
} from './index.ts'

beforeEach(() => {
  vi.useFakeTimers()
  for (const id of Object.keys(commandExecutionTimes)) delete commandExecutionTimes[id]
})
afterEach(() => vi.useRealTimers())

interface Look {
  /** Widths and heights, in parts of the distance between the eyes. */
  mouthWidth?: number
  mouthOpen?: number
  eyebrows?: number
  /** In degrees. */
  pitch?: number
  yaw?: number
  roll?: number
  box?: readonly number[]
}

/** A face as the detector gives it, with the landmarks that are read. */
const face = ({
  mouthWidth = 0.8,
  mouthOpen = 0,
  eyebrows = 0.3,
  pitch = 0,
  yaw = 0,
  roll = 0,
  box = [100, 100, 200, 200],
}: Look = {}): TrackedFace => {
  const lips = (count: number, at: Record<number, readonly number[]>) =>
    Array.from({ length: count }, (_, index) => at[index] ?? [50, 100, 0])
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const eyebrow = (x: number) => Array(8).fill([x, -100 * eyebrows, 0])
  const detected: DetectedFace = {
    annotations: {
      leftEyeUpper0: [[0, 0, 0]],
      rightEyeUpper0: [[100, 0, 0]],
      leftEyebrowUpper: eyebrow(0),
      rightEyebrowUpper: eyebrow(100),
      lipsUpperInner: lips(11, { 4: [50, 100, 0] }),
      lipsLowerInner: lips(11, { 3: [50, 100 + 100 * mouthOpen * mouthWidth, 0] }),
      lipsUpperOuter: lips(11, { 9: [0, 100, 0] }),
      lipsLowerOuter: lips(10, { 8: [100 * mouthWidth, 100, 0] }),
    },
    box,
    rotation: { angle: { pitch: radians(pitch), yaw: radians(yaw), roll: radians(roll) } },
  }
  return createFromHumanFace(detected)
}

/** Shows the camera one look after another, and tells the commands of each. */
const camera = (settings: Partial<ExpressionSettings> = {}, msBetween = 1000) => {
  const baseline = face()
  let entries: readonly FaceCommandEntry[] | undefined
  let previous: TrackedFace | undefined
  return (look: Look = {}) => {
    vi.advanceTimersByTime(msBetween)
    const seen = face(look)
    const result = detectCommandsFromFace(seen, baseline, settings, entries, previous)
    entries = result.previousFaceCommands
    previous = seen
    return result.commands
  }
}

const smile = { mouthWidth: 1.1 }

test('an expression gives its command once, when it begins', () => {
  const see = camera()
  expect(see(smile)).toEqual([])
  expect(see(smile)).toEqual(['smile'])
  expect(see(smile)).toEqual([])
  expect(see()).toEqual(['stop_smile'])
})

test.each<[string, Look, string[]]>([
  ['a smile with an open mouth', { ...smile, mouthOpen: 0.5, eyebrows: 0.4 }, ['smile']],
  ['a head tilted back with raised eyebrows', { pitch: -25, eyebrows: 0.4 }, ['head_tilt_back']],
  ['raised eyebrows', { eyebrows: 0.4 }, ['eyebrows_raised']],
  ['an open mouth', { mouthOpen: 0.5 }, ['mouth_open']],
  ['turned right and tilted left at once', { yaw: 30, roll: 30 }, ['head_tilt_left', 'head_turn_right']],
  ['turned just as far as the trigger', { yaw: 20 }, []],
  ['moved to the right of the picture', { box: [200, 100, 200, 200] }, ['head_lean_left']],
  ['moved up', { box: [100, 0, 200, 200] }, ['head_move_up']],
  ['four times as large and more', { box: [-10, -10, 420, 420] }, ['head_lean_forward']],
])('%s is told as what the person meant', (_, look, commands) => {
  const see = camera()
  see()
  expect(see(look)).toEqual(commands)
})

test('a smile that flickers counts once', () => {
  const see = camera({}, 200)
  see()
  expect([see(smile), see(), see(smile), see(), see(smile)].flat()).toEqual(['smile', 'stop_smile'])
})

test('each smile that counts ends with its own command, however short: what it holds would stay down', () => {
  const see = camera({}, 200)
  see()
  expect([smile, smile, smile, {}, smile, {}, {}].flatMap(see)).toEqual([
    'smile',
    'stop_smile',
    'smile',
    'stop_smile',
  ])
})

test.each<[string, Partial<ExpressionSettings> | undefined, number]>([
  ['head_turn_left', undefined, 20],
  ['head_turn_left', { headTurnLeft: 0 }, 50],
  ['head_turn_left', { headTurnLeft: 100 }, 2],
  ['head_lean_left', { leanLeft: 0 }, 1.5],
  ['head_lean_left', { leanLeft: 100 }, 8],
  ['smile', { smiling: 0 }, 0.25],
  ['head_tilt_forward', { headTiltUp: 100 }, 2],
  ['head_tilt_back', { headTiltUp: 100 }, 20],
  ['head_center', {}, 0],
  ['toString', {}, 0],
])('the trigger of "%s" with %o is %d', (id, settings, value) => {
  expect(getTriggerValueFromExpressionControl(id, settings)).toBeCloseTo(value, 10)
})

/** How far the pointer goes in two seconds while the head is held so. */
const wayOf = (settings: Partial<ExpressionSettings>, look: Look, picturesASecond: number) => {
  // Nobody has chosen another movement than tilting.
  const see = camera(settings, 1000 / picturesASecond)
  see()
  return Array.from({ length: 2 * picturesASecond }, () => see(look))
    .flat()
    .map((command) => /^mouse_move\((-?\d+),(-?\d+),0\)$/.exec(command))
    .reduce((way, move) => way + Number(move?.[1] ?? 0), 0)
}

test('the head moves the pointer as fast with few pictures a second as with many', () => {
  const tilted = { roll: -30 }
  expect(MouseMoveControl(0, -3, 0)).toBe('mouse_move(0,-3,0)')
  expect(wayOf({ mouseMoveMode: 'Off' }, tilted, 20)).toBe(0)
  const ways = [10, 20, 50].map((rate) => wayOf({ mouseMoveMode: 'SteadyGlide' }, tilted, rate))
  for (const way of ways) expect(way).toBe(1000)
  const glide = (roll: number) => wayOf({ mouseMoveMode: 'DynamicGlide' }, { roll }, 20)
  expect(glide(-40)).toBeGreaterThan(1.5 * glide(-30))
  const boosted = { mouseMoveMode: 'SpeedBoost' } as const
  expect(wayOf(boosted, tilted, 20)).toBeGreaterThan(1.5 * 3 * 40)
  expect(wayOf({ ...boosted, mouseMoveMaximumSpeed: 60 }, tilted, 20)).toBe(120)
})
