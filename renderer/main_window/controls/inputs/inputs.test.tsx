// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { show } from '#renderer/design-system/testing'
import type { CommandType } from '#shared/commands'
import { AssociatedProgramsField, ControlInputRow, ControlTypeField, InputTypeChooser } from './index.ts'

afterEach(cleanup)

test.each([
  ['voice', 'Voice Control', 'jump', 'jump', 'jump up', 'jump up'],
  ['other', 'Other Control', 'joystick_move', 'joystick_move', 'x', 'x'],
  ['hotkey', 'Quick Action Button Display Name', 'hotkey_jump', 'jump', 'fly', 'hotkey_fly'],
  ['hotkey', 'Quick Action Button Display Name', '', '', 'hotkey_up', 'hotkey_up'],
] as const)('an input of the kind %s is written as "%s"', (control, name, value, shown, typed, command) => {
  const onChange = vi.fn()
  show(<ControlTypeField control={control} value={value} onChange={onChange} />)
  const field = screen.getByRole<HTMLInputElement>('textbox', { name })
  expect(field.value).toBe(shown)
  fireEvent.change(field, { target: { value: typed } })
  expect(onChange).toHaveBeenCalledWith(command)
})

test.each([
  ['expression', 'Expression / Gesture', 'smile', 'Start Smiling', 'Mouth', 5],
  ['head', 'Head / Body Movement', 'head_tilt_left', 'Tilt Head Left', 'Lean', 13],
  ['external_keyboard', 'External Key / Button', 'keyboard_a', 'a', 'Enter', 94],
] as const)(
  'an input of the kind %s is chosen as "%s"',
  (control, name, value, description, other, count) => {
    const onChange = vi.fn()
    show(<ControlTypeField control={control} value={value} onChange={onChange} />)
    fireEvent.click(screen.getByRole('button', { name, description }))
    expect(screen.getAllByRole('option')).toHaveLength(count)
    const option = screen.getAllByRole('option').find(({ textContent }) => textContent?.includes(other))
    if (option) fireEvent.click(option)
    expect(onChange).toHaveBeenCalledTimes(1)
  },
)

test('an input of an older kind can only be removed, and one of a later kind has no field', () => {
  const onRemove = vi.fn()
  const row = { value: 'shake', onChange: vi.fn(), onRemove }
  const { update } = show(<ControlInputRow {...row} commandType="tilt" />)
  const field = screen.getByRole('button', { name: 'Motion Control - Deprecated' })
  expect(field.hasAttribute('disabled')).toBe(true)
  fireEvent.click(screen.getByRole('button', { name: 'Remove Input Control' }))
  expect(onRemove).toHaveBeenCalledTimes(1)
  update(<ControlInputRow {...row} commandType={'thought' as CommandType} />)
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual([
    'Remove Input Control',
  ])
})

test('the kind of a new input is chosen by one press', () => {
  const choose = vi.fn()
  show(<InputTypeChooser open fieldId="field" onClose={vi.fn()} onCommandTypeSelected={choose} />)
  const names = screen
    .getAllByRole('button')
    .map((button) => button.textContent || button.getAttribute('aria-label'))
  expect(names).toEqual([
    'Close',
    'Voice Controls',
    'Head Movements',
    'Face Expressions',
    'Quick Actions',
    'Other',
  ])
  fireEvent.click(screen.getByRole('button', { name: 'Quick Actions' }))
  expect(choose.mock.calls).toEqual([['hotkey']])
})

test('installed programs are asked for once they are needed', () => {
  const load = vi.fn()
  useCurrentDeviceStore.getState().setLoadInstalledAppNamesHandler(load)
  const onChange = vi.fn()
  show(<AssociatedProgramsField value={null} onChange={onChange} />)
  expect(load).toHaveBeenCalledTimes(1)
  const field = screen.getByRole('combobox', { name: 'Associated Programs' })
  fireEvent.change(field, { target: { value: 'Doom' } })
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(onChange).toHaveBeenCalledWith(['Doom'])
})
