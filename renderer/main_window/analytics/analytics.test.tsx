// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeBridge, FakeCloud } from '#renderer/testing'
import { ApiResult, type Endpoint, usageEndpoints } from '#shared/cloud'
import { publish } from '#shared/events'
import { TAVICOR_ACCESS_TOKEN_STORE } from '#shared/session'
import { useAnalytics, useAnalyticsTrackingStore } from './index.ts'

const { trackFeatureUsage, trackBatchFeatureUsage, trackTextGenerationUsage } = usageEndpoints
let cloud: FakeCloud
let bridge: FakeBridge

const open = (isPackaged = true) => {
  bridge = new FakeBridge()
  Object.assign(bridge.page, { IsPackaged: isPackaged })
  Object.assign(window, { norvanta: bridge })
  return renderHook(() => {
    useAnalytics()
  })
}
const use = (featureName: string) => bridge.emit('usage-feature-used', { featureName })
const callsOf = <Request, Answer>(row: Endpoint<Request, Answer>) =>
  cloud.callsOf(row).map(({ content }) => content)
const batches = () =>
  callsOf(trackBatchFeatureUsage).map(({ events }) => events.map(({ featureName }) => featureName))
const goOnline = () => window.dispatchEvent(new Event('online'))

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  cloud = new FakeCloud()
    .answer(trackFeatureUsage, {})
    .answer(trackBatchFeatureUsage, {})
    .answer(trackTextGenerationUsage, {})
})
afterEach(cleanup)

test('events of all windows go out in batches once somebody is signed in, the newest hundred of them', async () => {
  const { unmount } = open()
  for (let count = 0; count < 85; count++) use(`before ${count}`)
  // They outlast the window.
  unmount()
  open()
  for (let count = 0; count < 18; count++) use(`after ${count}`)
  publish('analyticsTrackEvent', { eventName: 'published', data: { locale: 'de', deviceTypeId: 'phone' } })
  expect(cloud.callsOf(trackBatchFeatureUsage)).toEqual([])

  sessionStorage.setItem(TAVICOR_ACCESS_TOKEN_STORE, 'token')
  goOnline()
  await expect.poll(batches).toHaveLength(10)
  expect(batches().flat().slice(0, 1)).toEqual(['before 4'])
  await useAnalyticsTrackingStore.getState().trackEvent('tracked', {})
  await expect.poll(() => callsOf(trackFeatureUsage)).toMatchObject([{ featureName: 'tracked' }])
  expect(callsOf(trackBatchFeatureUsage).at(-1)?.events.at(-1)).toMatchObject({
    featureName: 'published',
    locale: 'de',
    deviceTypeId: 'phone',
  })
})

test('what the service refuses is sent again, and holds up nothing else', async () => {
  sessionStorage.setItem(TAVICOR_ACCESS_TOKEN_STORE, 'token')
  cloud.answer(trackFeatureUsage, ApiResult.Unexpected())
  open()
  use('first')
  bridge.emit('usage-text-generated', { featureName: 'voice_dictation' })
  await expect.poll(() => callsOf(trackTextGenerationUsage)).toHaveLength(1)
  use('second')
  await expect.poll(batches).toEqual([['first', 'second']])
})

test('events that cannot be read any more don’t cost the others', async () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  localStorage.setItem('ANALYTICS_QUEUE', '{broken')
  localStorage.setItem('TEXT_GENERATION_ANALYTICS_QUEUE', '[{"featureName":"voice_dictation"}]')
  sessionStorage.setItem(TAVICOR_ACCESS_TOKEN_STORE, 'token')
  open()
  goOnline()
  await expect
    .poll(() => callsOf(trackTextGenerationUsage))
    .toMatchObject([{ featureName: 'voice_dictation' }])
})

test('while Norvanta is developed nothing is reported', () => {
  open(false)
  use('something')
  publish('analyticsTrackEvent', { eventName: 'published', data: {} })
  expect(localStorage).toHaveLength(0)
})

test('the main process learns what became of feedback', async () => {
  cloud.answer(usageEndpoints.createWorkflowFeedback, { id: 'thanks' })
  cloud.answer(usageEndpoints.updateWorkflowFeedbackDetails, () => Promise.reject(new Error('Broken')))
  open()
  bridge.emit('usage-create-feedback', { requestId: '1', request: { isGood: true } })
  bridge.emit('usage-describe-feedback', { requestId: '2', feedbackId: 'thanks', request: { text: 'Fast' } })
  const outcomes = () =>
    bridge.sent
      .filter(({ channel }) => channel === 'usage-feedback-outcome')
      .map(({ args: [outcome] }) => outcome)
  await vi.waitFor(() => expect(outcomes()).toHaveLength(2))
  expect(outcomes()).toEqual(
    expect.arrayContaining([
      { requestId: '1', operation: 'create', succeeded: true, feedbackId: 'thanks' },
      { requestId: '2', operation: 'details', succeeded: false },
    ]),
  )
})
