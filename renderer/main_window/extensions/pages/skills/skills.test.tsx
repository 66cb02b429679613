// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showPages } from '#renderer/design-system/testing'
import { skillsSignOut, useSkillsStore } from '#renderer/extensions/stores'
import { FakeBridge, FakeCloud, loadPages, toldList } from '#renderer/testing'
import { subscribe } from '#shared/events'
import type { SkillCreateInput, SkillFileEntry, SkillSummary, SkillUpdate } from '#shared/extensions'
import type { ToldList } from '#shared/ipc'
import { extensionRoutes } from '../routes.ts'

await loadPages(extensionRoutes)

const skill = (name: string, more: Partial<SkillSummary> = {}): SkillSummary => ({
  id: name,
  name,
  description: `Does ${name}`,
  source: 'user',
  enabled: true,
  activation: 'auto',
  visibility: 'private',
  createdAt: 0,
  updatedAt: 0,
  dirPath: '',
  skillMdPath: '',
  hasScripts: false,
  hasReferences: false,
  ...more,
})

let library: SkillSummary[]
let changes: unknown[]
let files: SkillFileEntry[]
let bridge: FakeBridge
/** The error with which adding a file fails. */
let refusal: string | undefined
/** Runs while the person chooses files. */
let meanwhile: () => void

const store = (input: SkillCreateInput | SkillUpdate) => {
  changes.push(input)
  const id = 'id' in input ? input.id : input.name
  const before = library.find((one) => one.id === id)
  const stored = { ...skill(id), ...before, ...input, id: input.name ?? id } as SkillSummary
  library = [...library.filter((one) => one !== before), stored]
  bridge.emit('skills-changed')
  return stored
}

beforeEach(() => {
  library = []
  changes = []
  files = []
  refusal = undefined
  meanwhile = () => {}
  bridge = new FakeBridge({
    'skills-list': () => toldList(library),
    'skills-create': store,
    'skills-update': store,
    'skills-body': () => 'Write it.',
    'skills-files': () => files,
    'skills-pick-files': () => {
      meanwhile()
      return { paths: ['C:\\work\\count.py'], tooLarge: ['film.mp4'] }
    },
    'skills-add-file': (...file) => {
      if (refusal) throw new Error(refusal)
      changes.push(file)
    },
    'skills-import': (kind) => {
      if (kind === 'folder') return { problem: 'description' }
      throw new Error('The disk is full')
    },
    'skills-delete-file': (...file) => changes.push(file),
  })
  Object.assign(window, { norvanta: bridge })
  skillsSignOut.forget()
  new FakeCloud()
})
afterEach(cleanup)

const open = (path: string) => showPages(extensionRoutes, path)
const field = (name: string | RegExp) => screen.findByRole('textbox', { name })
const write = async (name: string | RegExp, value: string) =>
  fireEvent.change(await field(name), { target: { value } })
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))

test('a skill is written in people’s own words, and saved only when it is complete', async () => {
  const router = open('/extensions/skills/new')
  await write('Name', 'Weekly Report.')
  screen.getByText('Will be called “weekly-report”.')
  await press('Save')
  expect((await field('Description')).getAttribute('aria-invalid')).toBe('true')
  expect(document.activeElement).toBe(await field('Description'))
  expect(changes).toEqual([])
  await write('Description', ' Writes it ')
  await write('Instructions', '1. Write')
  await write(/^Keywords/, 'report, week')
  fireEvent.click(screen.getByRole('radio', { name: 'Automatically when it fits' }))
  await press('Save')
  await waitFor(() => expect(router.state.location.pathname).toBe('/extensions/skills'))
  expect(changes).toEqual([
    {
      name: 'weekly-report',
      description: 'Writes it',
      keywords: ['report', ' week'],
      activation: 'auto',
      body: '1. Write',
    },
  ])
  await screen.findByRole('button', { name: 'weekly-report' })
})

test('the keyboard goes on from a skill that was opened by something that is gone, such as its offer', async () => {
  library = [skill('photos'), skill('letters')]
  const router = open('/extensions/skills')
  const card = await screen.findByRole('button', { name: 'letters' })
  await act(() => router.navigate('/extensions/skills/open/letters'))
  fireEvent.click(
    within(await screen.findByRole('dialog')).getAllByRole('button', { name: 'Close' })[0] as Element,
  )
  await waitFor(() => expect(document.activeElement).toBe(card))
})

test('a new skill is in sight, whatever was searched for before', async () => {
  library = [skill('photos')]
  open('/extensions/skills')
  const search = await screen.findByRole<HTMLInputElement>('searchbox')
  fireEvent.change(search, { target: { value: 'photos' } })
  await press('Create skill')
  await write('Name', 'letters')
  await write('Description', 'Writes letters')
  await write('Instructions', '1. Write')
  await press('Save')
  await screen.findByRole('button', { name: 'letters' })
})

test('whoever saves again after a failure gets no second skill', async () => {
  library = [skill('letters')]
  files = [{ relPath: 'scripts/old.py', name: 'old.py', kind: 'script', size: 1 }]
  const router = open('/extensions/skills/edit/letters')
  await write('Name', 'post')
  await press('Remove')
  const keywords = await field(/^Keywords/)
  meanwhile = () => fireEvent.change(keywords, { target: { value: 'stamps' } })
  const told = vi.fn()
  const end = subscribe('alertError', told)
  await press('Add script')
  await screen.findByText('count.py')
  expect(told).toHaveBeenCalledWith({ message: expect.stringMatching(/10 MB.*film\.mp4/) })
  end()
  refusal = 'too large'
  vi.spyOn(console, 'error').mockReturnValue()
  await press('Save')
  await screen.findByText('“count.py” can’t be added. Remove it from the list, then save again.')
  refusal = undefined
  await press('Save')
  await waitFor(() => expect(router.state.location.pathname).toBe('/extensions/skills'))
  expect(library.map(({ id }) => id)).toEqual(['post'])
  expect(changes).toMatchObject([
    { id: 'letters', name: 'post', keywords: ['stamps'] },
    ['post', 'scripts/old.py'],
    { id: 'post', name: 'post' },
    ['post', 'scripts/old.py'],
    ['post', 'C:\\work\\count.py', 'script'],
  ])
})

test('what was written isn’t lost by closing', async () => {
  const router = open('/extensions/skills/new')
  await write('Name', 'letters')
  await press('Cancel')
  await screen.findByText('You have unsaved changes.')
  expect(router.state.location.pathname).toBe('/extensions/skills/new')
  await press('Exit without saving')
  await waitFor(() => expect(router.state.location.pathname).toBe('/extensions/skills'))
  expect(changes).toEqual([])
})

test('a skill that is switched off keeps how it was used, and says so on its card', async () => {
  library = [skill('letters', { keywords: ['mail'] }), skill('photos')]
  open('/extensions/skills')
  fireEvent.change(await screen.findByRole('searchbox'), { target: { value: 'MAIL let' } })
  expect(screen.getAllByRole('article')).toHaveLength(1)
  await press('letters')
  fireEvent.click(await screen.findByRole('radio', { name: 'Off' }))
  await waitFor(() => expect(changes).toEqual([{ id: 'letters', enabled: false }]))
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  await waitFor(() => within(screen.getByRole('article')).getByText('Off'))
})

test('people hear why a skill wasn’t imported, where they can do something about it', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const told: string[] = []
  const end = subscribe('alertError', ({ message }) => told.push(message))
  open('/extensions/skills')
  await press('Import folder')
  await waitFor(() =>
    expect(told).toEqual([expect.stringContaining('needs a description of 1024 characters')]),
  )
  await press('Import .zip')
  await waitFor(() => expect(told[1]).toBe('Could not import the skill.'))
  end()
})

test('an answer that comes late doesn’t bring back the skills of the user before', async () => {
  const answers: ((list: ToldList<SkillSummary>) => void)[] = []
  const list = () => new Promise<ToldList<SkillSummary>>((resolve) => answers.push(resolve))
  Object.assign(window, { norvanta: new FakeBridge({ 'skills-list': list }) })
  const { load } = useSkillsStore.getState()
  const loads = [load(), load()]
  await act(async () => {
    answers[1]?.(toldList([skill('hers')]))
    answers[0]?.(toldList([skill('his')]))
    await Promise.all(loads)
  })
  expect(useSkillsStore.getState().skills.map(({ id }) => id)).toEqual(['hers'])
})

test('each page of the extensions begins at its top, and stays where it is below an opened skill', async () => {
  library = [skill('report')]
  const router = open('/extensions')
  const title = () => screen.findByRole('heading', { name: 'Extensions', level: 1 })
  const first = await title()
  await act(() => router.navigate('/extensions/skills'))
  const second = await title()
  expect(second).not.toBe(first)
  await act(() => router.navigate('/extensions/skills/open/report'))
  expect(document.querySelector('h1')).toBe(second)
})
