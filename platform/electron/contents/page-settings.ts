import type { Fields } from '../chromium/connection.ts'
import { runtime } from '../runtime.ts'
import { downloadFolder } from '../session/downloads.ts'
import type { Session } from '../session/session.ts'
import { preloadWorld } from './messages.ts'
import { pageScript, preloadText } from './preload-text.ts'
import { Requests } from './requests.ts'

export const helperWorld = 'norvanta-helper'

export interface WebPreferences {
  readonly preload?: string
  readonly additionalArguments?: readonly string[]
  readonly nodeIntegrationInSubFrames?: boolean
  readonly backgroundThrottling?: boolean
  readonly zoomFactor?: number
  readonly zoomMode?: string
  /** The session of the page, by its name. */
  readonly partition?: string
  /** Every page here is sandboxed, isolated from its preload script, and without Node. */
  readonly sandbox?: true
  readonly contextIsolation?: true
  readonly nodeIntegration?: false
  /** False for a page whose scripts never run. */
  readonly javascript?: boolean
  /** Its messages and questions are answered at once, and nobody sees them. */
  readonly disableDialogs?: boolean
  /** The browser always lets people end the messages of a page that shows one after the other. */
  readonly safeDialogs?: true
  /** Media play without a gesture in every page. */
  readonly autoplayPolicy?: 'no-user-gesture-required'
}

export const inEveryDocument = (source: string, worldName?: string): readonly [string, Fields] => [
  'Page.addScriptToEvaluateOnNewDocument',
  { source, ...(worldName ? { worldName } : {}) },
]

/** What must hold for a page from its first document on. */
export const pageSettings = (
  preferences: WebPreferences,
  session: Session,
): ReadonlyMap<string, readonly [string, Fields]> => {
  const settings = new Map<string, readonly [string, Fields]>([
    ['page', ['Page.enable', {}]],
    ['lifecycle', ['Page.setLifecycleEventsEnabled', { enabled: true }]],
    ['scripts', ['Runtime.enable', {}]],
    // Only failures are of interest, no bodies.
    ['network', ['Network.enable', { maxTotalBufferSize: 0, maxResourceBufferSize: 0 }]],
    ['requests', ['Fetch.enable', Requests.patterns(session)]],
    ['browser', ['Emulation.setUserAgentOverride', runtime.userAgent]],
    ['theme', themeSetting(runtime.theme)],
    ['downloads', ['Page.setDownloadBehavior', { behavior: 'allow', downloadPath: downloadFolder() }]],
    ['helper', ['Runtime.addBinding', { name: 'norvantaHelper', executionContextName: helperWorld }]],
    ['helper-script', inEveryDocument(`{${pageScript('helper-world')}}`, helperWorld)],
  ])
  if (preferences.javascript === false)
    settings.set('no-scripts', ['Emulation.setScriptExecutionDisabled', { value: true }])
  if (!preferences.preload) return settings
  const values = {
    argv: (preferences.additionalArguments ?? []).map((text) => runtime.addresses.toBrowser(text)),
    platform: runtime.platform,
    arch: process.arch,
    versions: runtime.versions,
    inSubFrames: preferences.nodeIntegrationInSubFrames === true,
  }
  return settings
    .set('host', ['Runtime.addBinding', { name: 'norvantaHost', executionContextName: preloadWorld }])
    .set('page-script', inEveryDocument(`{${pageScript('page-world')}}`))
    .set('preload-script', inEveryDocument(preloadText(preferences.preload, values), preloadWorld))
}

export const themeSetting = (theme: 'light' | 'dark'): readonly [string, Fields] => [
  'Emulation.setEmulatedMedia',
  { features: [{ name: 'prefers-color-scheme', value: theme }] },
]
