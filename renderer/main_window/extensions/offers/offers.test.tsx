// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { useAgentSkillsRemoteStore } from '#renderer/extensions/registry'
import { useOrganizationStore } from '#renderer/session'
import { FakeBridge } from '#renderer/testing'
import { ApiResult, type ExtensionRegistration, RestClient, roleWithAll } from '#shared/cloud'
import { subscribe } from '#shared/events'
import { formatDownloadSize } from './download-size.ts'
import { ExtensionInstallCard } from './index.ts'

const letters: ExtensionRegistration = {
  id: 'a b',
  name: 'letters',
  displayName: '<b>Letters</b>',
  shortDescription: 'Writes letters',
  description: 'Writes letters',
  isOfficial: false,
  isPublic: true,
  averageRating: 4.84,
  ratingCount: 5,
}
const Address = () => {
  const { pathname, search } = useLocation()
  return <output>{pathname + search}</output>
}
const showCard = (entry: Partial<ExtensionRegistration> = {}, isInstalled = false) =>
  show(
    <>
      <ExtensionInstallCard kind="skill" item={{ ...letters, ...entry }} isInstalled={isInstalled} />
      <Address />
    </>,
  )
const press = (name: string, within_ = screen.getByRole('article')) =>
  fireEvent.click(within(within_).getByRole('button', { name }))

let told: string[]
let installed: string[]
/** What an installation fails with. */
let error: string | null
let answer: ApiResult<unknown>
let end: () => void
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  ;[told, installed, error, answer] = [[], [], null, ApiResult.Ok(undefined)]
  const ends = [
    subscribe('alertSuccess', ({ message }) => told.push(message)),
    subscribe('alertError', ({ message }) => told.push(message)),
  ]
  end = () => ends.forEach((stop) => void stop())
  RestClient.prototype.call = (async () => answer) as unknown as RestClient['call']
  useAgentSkillsRemoteStore.setState({
    async installSkill({ id }) {
      installed.push(id)
      return error
    },
  })
})
afterEach(() => {
  cleanup()
  end()
  useOrganizationStore.setState({ memberships: [] })
})

test('what was installed opens; what couldn’t be can be tried again', async () => {
  error = 'The disk is full'
  showCard()
  press('<b>Letters</b>')
  press('Install', screen.getByRole('dialog'))
  await waitFor(() => expect(told).toEqual(['Could not install.']))
  error = null
  press('Install', screen.getByRole('dialog'))
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('/extensions/skills?itemId=a+b'))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect([installed, told.at(-1)]).toEqual([['a b', 'a b'], 'Installed'])
})

test('an organization that forbids public skills takes away their buttons, and the reason is shown', () => {
  const organization = { id: 'o', name: 'School', maxMembers: 9, allowPublicSkills: false }
  useOrganizationStore.setState({
    memberships: [
      { ...roleWithAll(false), id: 'm', organizationId: 'o', user: { email: 'a@example.com' }, organization },
    ],
  })
  showCard()
  expect(screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))).toEqual([
    '<b>Letters</b>',
  ])
  press('<b>Letters</b>')
  const dialog = within(screen.getByRole('dialog'))
  dialog.getByText('Access denied.')
  expect(dialog.queryByText('Write a review')).toBeNull()
  expect(dialog.queryByText('Install')).toBeNull()
})

test.each<[Partial<ExtensionRegistration>, string]>([
  [{}, '4.85 ratings'],
  [{ ratingCount: 4 }, 'No ratings yet'],
  [{ averageRating: null }, 'No ratings yet'],
])('an average shows only when enough people have rated: %o', (entry, shown) => {
  showCard(entry)
  expect(screen.getByRole('article').textContent).toContain(shown)
})

test('people rate with stars, and can change their mind until they send them', async () => {
  showCard({ myRating: 2 })
  press('Rate & review')
  const dialog = () => screen.getByRole('dialog')
  const star = (name: string) => within(dialog()).getByRole<HTMLInputElement>('radio', { name })
  const submit = () => within(dialog()).getByRole<HTMLButtonElement>('button', { name: 'Submit review' })
  within(dialog()).getByText('<b>Letters</b>')
  expect(star('2 stars').checked).toBe(true)
  fireEvent.click(star('2 stars'))
  expect(submit().disabled).toBe(true)
  fireEvent.click(star('5 stars'))
  answer = ApiResult.NoResponse()
  fireEvent.click(submit())
  await waitFor(() => expect(told).toEqual(['Could not save your rating.']))

  // Nothing has to be chosen again.
  await waitFor(() => expect(submit().disabled).toBe(false))
  expect(star('5 stars').checked).toBe(true)
  answer = ApiResult.Ok(undefined)
  fireEvent.click(submit())
  await waitFor(() => expect(told.at(-1)).toBe('Thanks for rating!'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  press('Rate & review')
  expect(star('5 stars').checked).toBe(true)
})

test('an entry that only an organization has can’t be rated', () => {
  showCard({ isPublic: false })
  expect(screen.queryByRole('button', { name: 'Rate & review' })).toBeNull()
})

test.each([
  [1023, '1023 B'],
  [1536, '2 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1.0 MB'],
])('a package of %i bytes has %s', (bytes, size) => {
  expect(formatDownloadSize(bytes, 'en')).toBe(size)
})
