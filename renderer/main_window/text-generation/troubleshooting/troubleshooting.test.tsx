// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import type { ComponentType } from 'react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls'
import { ThemeContextLoader } from '#renderer/design-system'
import type { SettingDefinition } from '#renderer/design-system/settings'
import { useModelsStore } from '#renderer/models/store'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, sampleDevice, sampleUser } from '#renderer/testing'
import { defaultGenAISettings } from '#shared/devices'
import { i18n } from '#shared/localization'
import { usePhiStore } from '../phi-store.ts'
import { ClearAiHistory, ClearModelCache, TroubleshootingActions } from './troubleshooting-actions.tsx'

setI18n(i18n)
let main: FakeBridge
let answers: Record<string, () => unknown>

beforeEach(() => {
  answers = {}
  const channels = ['models-clear-cache', 'models-clear-metrics', 'models-show-metrics', 'ai-history-clear']
  main = new FakeBridge(Object.fromEntries(channels.map((name) => [name, () => answers[name]?.()])))
  Object.assign(window, { norvanta: main })
  vi.spyOn(console, 'error').mockReturnValue()
  useCurrentUserStore.setState({ currentUser: sampleUser })
  useDeviceStore.setState({ devices: [sampleDevice('computer')], virtualDeviceId: 'computer' })
  useModelsStore.setState({ isWorkflowPlatformSupported: false })
  usePhiStore.setState(usePhiStore.getInitialState())
  useAlertsStore.setState(useAlertsStore.getInitialState())
})
afterEach(cleanup)

const show = (Widget: ComponentType<{ definition: SettingDefinition }>) =>
  render(
    <ThemeContextLoader>
      <Widget definition={{ id: 'widget', labelKey: 'common:aiHistory.clear.title' }} />
    </ThemeContextLoader>,
  )
const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))
const messages = () => main.sent.map(({ channel }) => channel)
const told = () => {
  const { error, success, warning } = useAlertsStore.getState()
  return { error, success, warning }
}

test('all models are deleted after a question, and those that are used are fetched again', async () => {
  answers['models-clear-cache'] = () => true
  show(ClearModelCache)
  await press('Clear and Re-download')
  await press('Cancel')
  expect(messages()).toEqual([])

  usePhiStore.setState({ isRunning: true })
  await press('Clear and Re-download')
  await press('Yes, clear and re-download')
  expect(messages()).toEqual(['text-tasks-terminate', 'workflow-terminate', 'models-download-for-texts'])
  expect(told()).toMatchObject({ success: 'Deleted local model files.' })
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('where texts are turned off, and after a failure, nothing is fetched', async () => {
  show(ClearModelCache)
  answers['models-clear-cache'] = () => false
  await press('Clear and Re-download')
  await press('Yes, clear and re-download')
  expect(told()).toMatchObject({ error: 'Error deleting local model files.' })

  answers['models-clear-cache'] = () => true
  const genAISettings = { ...defaultGenAISettings, disableTextGeneration: true }
  useDeviceStore.setState({ devices: [sampleDevice('computer', { genAISettings })] })
  await press('Clear and Re-download')
  await press('Yes, clear and re-download')
  expect(messages()).not.toContain('models-download-for-texts')
})

test('a history that stays is told', async () => {
  answers['ai-history-clear'] = () => {
    throw new Error('Locked')
  }
  show(ClearAiHistory)
  await press('Clear')
  await press('Clear All')
  expect(told()).toMatchObject({ error: 'Failed to clear AI history.' })
  expect(screen.queryByRole('dialog')).toBeNull()
})

test.each([
  [null, { warning: 'No metrics file found.' }],
  [{ path: '/a', isShown: true }, { success: 'Metrics file successfully accessed.' }],
  [{ path: '/a', isShown: false }, { success: 'Metrics file available at: /a' }],
])('with %j as the file of metrics people read %j', async (file, message) => {
  answers['models-show-metrics'] = () => file
  show(() => <TroubleshootingActions />)
  await press('Download Metrics')
  expect(told()).toMatchObject(message)
})
