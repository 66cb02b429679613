// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { useRef, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { connectorsSignOut, skillsSignOut } from '#renderer/extensions/stores'
import { FakeBridge, toldList } from '#renderer/testing'
import type { SkillSummary } from '#shared/extensions'
import { type ChosenMentions, ComposerMentionMenu, MentionChips, useContextMention } from './index.ts'

const skill = (name: string, enabled = true) =>
  ({ id: name, name, description: `For ${name}`, enabled }) as SkillSummary

let library: readonly SkillSummary[]
const submit = vi.fn()

const Composer = ({ enabled = true }) => {
  const [value, setValue] = useState('')
  const [chosen, setChosen] = useState<ChosenMentions>({})
  const field = useRef<HTMLTextAreaElement>(null)
  const mention = useContextMention({ value, setValue, field, enabled, chosen, setChosen })
  return (
    <>
      <textarea
        aria-label="Text"
        ref={field}
        value={value}
        onChange={mention.handleChange}
        onKeyDown={(event) => mention.handleKeyDown(event) || submit(event.key)}
        {...mention.fieldProps}
      />
      <ComposerMentionMenu mention={mention} anchor={field} />
      <MentionChips mention={mention} />
      <button type="button" onClick={() => mention.browse('tool')}>
        Browse
      </button>
    </>
  )
}

const field = () => screen.getByRole<HTMLTextAreaElement>('textbox')
const write = (value: string) => fireEvent.change(field(), { target: { value } })
const press = (key: string) => fireEvent.keyDown(field(), { key })
const offered = () => screen.queryAllByRole('option').map(({ textContent }) => textContent?.split('For')[0])
const open = async (enabled = true) => {
  await act(async () => void show(<Composer enabled={enabled} />))
}

beforeEach(() => {
  submit.mockReset()
  library = ['report', 'repair', 'physio'].map((name) => skill(name)).concat(skill('resting', false))
  const connectors = [skill('mail'), skill('parcels', false)]
  Object.assign(window, {
    norvanta: new FakeBridge({ 'skills-list': () => toldList(library), 'connectors-list': () => connectors }),
  })
  skillsSignOut.forget()
  connectorsSignOut.forget()
})
afterEach(cleanup)

test.each([
  ['/', ['report', 'repair', 'physio', 'mail']],
  ['@mail', ['mail']],
  ['@parcels', []],
  ['Write it @REP', ['report', 'repair']],
  ['a/rep', []],
  ['/rep ', []],
  ['/nothing', []],
  ['/resting', []],
])('behind %j stand %j', async (text, names) => {
  await open()
  write(text)
  expect(offered()).toEqual(names)
})

test('a skill is chosen by keys alone, and Enter is the list’s only while it is open', async () => {
  await open()
  write('Do it /rep')
  press('ArrowUp')
  expect(screen.getAllByRole('option').map((item) => item.getAttribute('data-active'))).toEqual([
    'false',
    'true',
  ])
  expect(document.getElementById(field().getAttribute('aria-activedescendant') ?? '')?.textContent).toContain(
    'repair',
  )
  press('Enter')
  expect([field().value, offered()]).toEqual(['Do it ', []])
  screen.getByRole('button', { name: /repair/ })
  expect(submit).not.toHaveBeenCalled()
  press('Enter')
  expect(submit).toHaveBeenCalledWith('Enter')
  write('/rep')
  expect(offered()).toEqual(['report'])
  press('Escape')
  expect(offered()).toEqual([])
  fireEvent.click(screen.getByRole('button', { name: /repair/ }))
  expect(screen.queryByRole('button', { name: /repair/ })).toBeNull()
})

test('the list opens without a keyboard, too, and only where something can go along', async () => {
  await open()
  write('Now')
  fireEvent.click(screen.getByRole('button', { name: 'Browse' }))
  expect([field().value, offered()]).toEqual(['Now /', ['mail', 'report', 'repair', 'physio']])
  write('Now /r')
  expect(offered()).toEqual(['mail', 'report', 'repair', 'physio'])
  cleanup()
  await open(false)
  write('/')
  fireEvent.click(screen.getByRole('button', { name: 'Browse' }))
  expect([field().value, offered()]).toEqual(['/', []])
})
