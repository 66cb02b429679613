// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { beforeEach, expect, test } from 'vitest'
import type { ExtensionRegistration } from '#shared/cloud'
import { subscribe } from '#shared/events'
import { classifyExtensionProvenance } from '#shared/extensions'
import { i18n } from '#shared/localization'
import {
  buildExtensionDeepLink,
  classifyRegistrationProvenance,
  installedExtensionKeys,
  isExtensionInstalled,
  newestTimestamp,
  publishedIconUrl,
  useReviewStatusNotifications,
} from './index.ts'

const entry = (more: Partial<ExtensionRegistration> = {}): ExtensionRegistration => ({
  id: '7',
  name: 'letters',
  displayName: 'Letters',
  shortDescription: '',
  description: '',
  isOfficial: false,
  isPublic: true,
  ...more,
})

test.each([
  [{ isOfficial: true, organizationId: '1' }, 'norvanta', 'norvanta'],
  [{ source: 'user', organizationId: '1' }, 'mine', 'organization'],
  [{ source: 'marketplace', organizationId: '1' }, 'organization', 'organization'],
  [{ source: 'imported' }, 'thirdParty', 'thirdParty'],
  [{}, 'mine', 'thirdParty'],
] as const)(
  '%o comes from "%s" when it is installed, and from "%s" in the registry',
  (origin, own, offered) => {
    expect(classifyExtensionProvenance(origin)).toBe(own)
    expect(classifyRegistrationProvenance({ ...entry(), ...origin })).toBe(offered)
  },
)

test.each([
  [{ iconUrl: 'day', darkModeIconUrl: 'night' }, 'day', 'night'],
  [{ iconUrl: 'day', darkModeIconUrl: '' }, 'day', 'day'],
  [{ iconUrl: null, darkModeIconUrl: 'night' }, 'night', 'night'],
  [undefined, undefined, undefined],
])('of the pictures %o light windows show "%s" and dark ones "%s"', (pictures, light, dark) => {
  expect([publishedIconUrl(pictures, 'light'), publishedIconUrl(pictures, 'dark')]).toEqual([light, dark])
})

test('an entry counts as new by its first date, even when nobody can read that', () => {
  const modifiedDate = '2026-02-03T00:00:00Z'
  expect(newestTimestamp(entry({ modifiedDate }))).toBe(Date.parse(modifiedDate))
  expect(newestTimestamp(entry({ publishedDate: 'soon', modifiedDate }))).toBe(0)
  expect(newestTimestamp(entry())).toBe(0)
})

test('an entry is installed when its id or its name is', () => {
  const keys = installedExtensionKeys([{ name: 'sums', remoteId: '7' }, { name: ' Letters ' }])
  const isInstalled = (id: string, name: string) => isExtensionInstalled(entry({ id, name }), keys)
  expect([isInstalled('7', 'other'), isInstalled('8', 'LETTERS'), isInstalled('8', 'other')]).toEqual([
    true,
    true,
    false,
  ])
})

test('a link holds any id', () => {
  const link = buildExtensionDeepLink('mcp', 'a b&c')
  expect(link).toBe('norvanta://extensions?section=mcp&itemId=a+b%26c')
})

const inReview = (publicationStatus: ExtensionRegistration['publicationStatus']) => [
  entry({ publicationStatus }),
]

beforeEach(() => localStorage.clear())

test('authors are told what became of their entries, once, and nothing of those seen first', () => {
  setI18n(i18n)
  const told: string[] = []
  const ends = [
    subscribe('alertSuccess', ({ message }) => told.push(`good: ${message}`)),
    subscribe('alertWarning', ({ message }) => told.push(`bad: ${message}`)),
  ]
  const open = (status: ExtensionRegistration['publicationStatus'], kind: 'mcp' | 'skill' = 'mcp') =>
    renderHook(() => useReviewStatusNotifications(inReview(status), kind)).unmount()
  open('PendingReview')
  open('Rejected', 'skill')
  expect(told).toEqual([])
  open('Rejected')
  open('Rejected')
  open('PendingReview')
  open('Published')
  expect(told).toEqual([
    'bad: “Letters” needs changes before it can be published. Open it to see the reviewer’s feedback.',
    'good: “Letters” was approved and is now live in the marketplace.',
  ])
  localStorage.setItem('norvanta.reviewNotify.mcp', '{')
  open('Removed')
  expect(told.length).toBe(2)
  for (const end of ends) end()
})
