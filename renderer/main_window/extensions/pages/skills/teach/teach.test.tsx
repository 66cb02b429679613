// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showPages } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { subscribe } from '#shared/events'
import type { SkillDraft, SkillDraftReference } from '#shared/extensions'
import { TaughtSkill } from './taught-skill.tsx'

const file = (name: string, recommendedInclude: boolean): SkillDraftReference => ({
  id: name,
  sourcePath: `/runs/${name}`,
  name,
  kind: 'reference',
  label: '',
  rationale: '',
  recommendedInclude,
  origin: 'generated',
})
const draft: SkillDraft = {
  draftId: 'd',
  sourceSessionId: 's',
  sourceTitle: 'My week',
  name: 'weekly-plan',
  description: 'Plans the week.',
  keywords: ['plan', 'week'],
  activation: 'manual',
  body: '1. Plan.',
  references: [file('steps.json', true), file('notes.txt', false), file('gone.txt', true)],
  stepsJson: '{}',
  createdAt: 0,
}

let drafts: Map<string, SkillDraft>
/** What is stored, in its order, and what people are told. */
let stored: string[]
let told: string[]
let end: () => void

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  drafts = new Map([['d', draft]])
  stored = []
  told = []
  const tell = ({ message }: { message: string }) => void told.push(message)
  const ends = [subscribe('alertError', tell), subscribe('alertSuccess', tell)]
  end = () => {
    for (const one of ends) one()
  }
  const bridge = new FakeBridge({
    'skill-drafts-get': (id) => drafts.get(id) ?? null,
    'skill-drafts-discard': (id) => drafts.delete(id),
    'skills-create': ({ name, keywords = [] }) => {
      stored.push(`${name} ${keywords.map((word) => word.trim())}`)
      return { id: name, name }
    },
    'skills-add-file-contents': (_id, name, _kind, contents) => void stored.push(`${name}: ${contents}`),
    'skills-add-file': (_id, path) => {
      if (path.includes('gone')) throw new Error('No such file')
      stored.push(path)
    },
    'skills-pick-files': () => ({ paths: ['/runs/notes.txt', 'C:\\new\\form.docx'], tooLarge: [] }),
  })
  Object.assign(window, { norvanta: bridge })
})
afterEach(() => {
  cleanup()
  end()
})

const open = () =>
  showPages([{ path: '/extensions/skills', element: <TaughtSkill /> }], '/extensions/skills?teachDraft=d')
const click = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

test('a draft is saved with its steps first, and with the files that the person wants', async () => {
  const router = open()
  await screen.findByText('Based on: My week')
  const included = () => screen.getAllByRole('switch').map((one) => one.getAttribute('aria-checked'))
  expect(included()).toEqual(['true', 'false', 'true'])
  await click('Add another file…')
  expect(screen.getByText('form.docx')).toBeTruthy()
  expect(included()).toEqual(['true', 'false', 'true', 'true'])

  await click('Save')
  await waitFor(() => expect(router.state.location.search).toBe(''))
  expect(stored).toEqual([
    'weekly-plan plan,week',
    'steps.json: {}',
    '/runs/steps.json',
    'C:\\new\\form.docx',
  ])
  expect(told).toEqual([
    'Some reference files could not be added: gone.txt',
    'Skill saved. You can enable and share it below.',
  ])
  expect(drafts.size).toBe(0)
})

test('a draft that somebody was reading comes back after the next one', async () => {
  drafts.set('e', { ...draft, draftId: 'e', sourceTitle: 'My month' })
  const router = open()
  await screen.findByText('Based on: My week')
  await act(() => router.navigate('/extensions/skills?teachDraft=e'))
  await screen.findByText('Based on: My month')
  await click('Cancel')
  await screen.findByText('Based on: My week')
  await click('Cancel')
  await waitFor(() => expect([router.state.location.search, drafts.size]).toEqual(['', 0]))
})

test('a draft that nobody wants is forgotten, and one that is gone leads back to the skills', async () => {
  open()
  await screen.findByText('Based on: My week')
  await click('Cancel')
  await waitFor(() => expect([drafts.size, stored]).toEqual([0, []]))
  cleanup()

  const router = open()
  await screen.findByText('This draft is no longer available.')
  await click('Back to skills')
  expect(router.state.location.search).toBe('')
})
