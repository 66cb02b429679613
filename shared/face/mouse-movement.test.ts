import { expect, test } from 'vitest'
import { defaultExpressionSettings } from '#shared/devices'
import {
  applyMouseMovementSettings,
  getMouseMovementSettings,
  getMouseMovementType,
  moveAcross,
  moveUpAndDown,
} from './index.ts'

const namesOf = (settings: Partial<typeof defaultExpressionSettings>) => [
  settings.mouseMoveLeftExpression,
  settings.mouseMoveRightExpression,
  settings.mouseMoveUpExpression,
  settings.mouseMoveDownExpression,
]

test.each([
  ['tilt', false, ['head_tilt_left', 'head_tilt_right', 'head_tilt_back', 'head_tilt_forward']],
  ['tilt', true, ['head_tilt_right', 'head_tilt_left', 'head_tilt_forward', 'head_tilt_back']],
  ['turn', false, ['head_turn_left', 'head_turn_right', 'head_tilt_back', 'head_tilt_forward']],
  ['turn', true, ['head_turn_right', 'head_turn_left', 'head_tilt_forward', 'head_tilt_back']],
  ['lean', false, ['head_lean_left', 'head_lean_right', 'head_lean_back', 'head_lean_forward']],
  ['lean', true, ['head_lean_right', 'head_lean_left', 'head_lean_forward', 'head_lean_back']],
] as const)('a head that moves the pointer by %s, inverted: %s', (type, isInverted, names) => {
  const settings = { ...moveAcross(type, isInverted), ...moveUpAndDown(type, isInverted) }
  expect(namesOf(settings)).toEqual(names)
  expect(getMouseMovementType(settings)).toBe(type)
  expect(getMouseMovementSettings(settings)).toEqual({ isXInverted: isInverted, isYInverted: isInverted })
})

test('another movement keeps the directions and everything else', () => {
  expect(getMouseMovementType({})).toBe('tilt')
  const before = { ...defaultExpressionSettings, smiling: 7, ...moveAcross('tilt', true) }
  const after = applyMouseMovementSettings(before, 'lean')
  expect(namesOf(after)).toEqual(['head_lean_right', 'head_lean_left', 'head_lean_back', 'head_lean_forward'])
  expect(after.smiling).toBe(7)
})
