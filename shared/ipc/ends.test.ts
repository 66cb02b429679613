import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { uniq } from 'es-toolkit'
import { expect, test } from 'vitest'
import { defaultLocalAppSettings } from '#shared/settings'
import { relayedChannels } from './index.ts'

const root = join(import.meta.dirname, '../..')
const sourcesBelow = (folder: string): string[] =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.|\btesting\b|\bgallery\b/.test(file))
    .map((file) => readFileSync(join(root, folder, file), 'utf8'))

/** Rows that wait for one of their ends. The star is for a subsystem that is being built, and goes with it. */
const waiting = [
  // The main process sends it for shortcuts. Windows may have it passed on as well.
  'panel-toggle',
  // For what the panel does with other programs.
  'accessibility-find-text',
  // For the dashboard.
  'shell-is-any-focused',
  // For windows that work in the in-app browser by program; the assistant does so from the main process.
  'browser-automation-*',
  // Nothing needs them so far.
  'projects-get',
  'account-user-updated',
  'browser-hide',
  'browser-open-all-externally',
  'usage-event',
]

const matches = (entry: string, channel: string) =>
  entry.endsWith('*') ? channel.startsWith(entry.slice(0, -1)) : channel === entry

/** The channels of each subsystem. Some go to several windows. */
const rows = sourcesBelow('shared/ipc').flatMap((text) =>
  uniq([...text.matchAll(/^ {2}'([a-z-]+)': \(/gm)].map(([, channel = '']) => channel)),
)

test('no two subsystems have a channel of the same name', () => {
  // The compiler would take both for one that may be used in either way.
  expect(rows.filter((channel, index) => rows.indexOf(channel) < index)).toEqual([])
})

test('every channel has both ends, or is known to wait for one', () => {
  const [main, windows] = [sourcesBelow('main'), sourcesBelow('renderer/main_window')]
  const endsIn = (sources: readonly string[], channel: string) =>
    sources.filter((text) => text.includes(`'${channel}'`)).length
  /** What is passed on has both ends in windows: the one that says it and the one that hears it. */
  const hasBothEnds = (channel: string) =>
    Object.hasOwn(relayedChannels, channel)
      ? endsIn(windows, channel) > 1
      : endsIn(main, channel) > 0 && endsIn(windows, channel) > 0

  const withOneEnd = rows.filter((channel) => !hasBothEnds(channel)).sort()
  const isWaiting = (channel: string) => waiting.some((entry) => matches(entry, channel))
  const unknown = withOneEnd.filter((channel) => !isWaiting(channel))
  expect(unknown, 'They have one end: build the other, or name them among those that wait').toEqual([])
  const done = waiting.filter((entry) => !withOneEnd.some((channel) => matches(entry, channel)))
  expect(done, 'They wait no longer: take them off the list').toEqual([])
})

test('every setting of this computer that people can change is read by somebody', () => {
  const dialog = sourcesBelow('renderer/main_window/home/settings-dialog')
  const others = [...sourcesBelow('main'), ...sourcesBelow('renderer')].filter(
    (text) => !dialog.includes(text),
  )
  const wordsOf = (sources: readonly string[]) => new Set(sources.join('\n').match(/\w+/g))
  const [changed, read] = [wordsOf(dialog), wordsOf(others)]
  const names = Object.keys(defaultLocalAppSettings)
  expect(names.filter((name) => changed.has(name) && !read.has(name))).toEqual([])
})

/** Topics that nobody needs so far. */
const waitingTopics = ['device-added', 'userFeatureFlagsUpdated', 'userLocalePreferencesUpdated']

test('every topic that is published is heard, or is known to wait for that', () => {
  const sources = [...sourcesBelow('main'), ...sourcesBelow('renderer/main_window')].join('\n')
  const published = [...sources.matchAll(/\bpublish\(\s*'([\w-]+)'/g)].map(([, topic = '']) => topic)
  const isHeard = (topic: string) => new RegExp(`(?<!\\bpublish\\(\\s*)'${topic}'`).test(sources)
  expect(
    uniq(published)
      .filter((topic) => !isHeard(topic))
      .sort(),
  ).toEqual(waitingTopics)
})
