import { expect, test } from 'vitest'
import { i18n, loadLanguage } from '#shared/localization'
import { type RecordedStep, recordedTitle } from './index.ts'

const steps: [toolName: RecordedStep['toolName'], toolArgs: RecordedStep['toolArgs'], ...titles: string[]][] =
  [
    ['open_app', { app: 'Notes' }, 'Opened Notes', 'Notes öffnen'],
    ['open_url', { url: 'https://a.example' }, 'Opened https://a.example', 'https://a.example öffnen'],
    ['search', { query: 'green tea' }, 'Searched for "green tea"', 'Nach „green tea“ suchen'],
    ['navigate', { to: 'Inbox' }, 'Went to "Inbox"', 'Zu „Inbox“ gehen'],
    ['press', { key: 'Enter' }, 'Pressed Enter', 'Enter drücken'],
    ['shortcut', { keys: 'Ctrl+S' }, 'Pressed Ctrl+S', 'Ctrl+S drücken'],
    ['scroll', { direction: 'down' }, 'Scrolled down', 'Nach unten scrollen'],
    [
      'click',
      { target: '"Save" button', section: 'Toolbar' },
      'Clicked "Save" in Toolbar',
      'Auf „Save“ unter „Toolbar“ klicken',
    ],
    ['click', { target: '"a" file', clicks: '2' }, 'Double-clicked "a"', 'Doppelt auf „a“ klicken'],
    [
      'click',
      { target: 'pane', button: 'right' },
      'Right-clicked something without a name',
      'Mit rechts auf etwas ohne Namen klicken',
    ],
    ['type', { text: 'hello', into: 'edit' }, 'Typed "hello"', '„hello“ eingeben'],
    [
      'type',
      { text: 'a'.repeat(80), into: '"Name" edit' },
      `Typed "${'a'.repeat(59)}…" into "Name"`,
      `„${'a'.repeat(59)}…“ in „Name“ eingeben`,
    ],
    [
      'type',
      { into: '"Code" edit' },
      'Typed a password into "Code" (not recorded)',
      'Ein Passwort in „Code“ eingeben (nicht aufgezeichnet)',
    ],
  ]

test('people read in their language what they did', async () => {
  await loadLanguage('de')
  const titles = steps.map(([toolName, toolArgs]) =>
    ['en', 'de'].map((language) => recordedTitle(i18n.getFixedT(language), { toolName, toolArgs })),
  )
  expect(titles).toEqual(steps.map(([, , ...expected]) => expected))
})

test('steps of the assistant, and damaged ones, have no such title', () => {
  const others = [{ toolName: 'open_app', toolArgs: { appName: 'Notes' } }, { toolName: 'scroll' }, {}]
  expect(others.map((step) => recordedTitle(i18n.t, step))).toEqual([undefined, undefined, undefined])
})
