// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge, FakeCloud } from '#renderer/testing'
import { ApiResult, accountEndpoints } from '#shared/cloud'
import { TermsOfServiceDialog } from './terms-of-service-dialog.tsx'

afterEach(cleanup)

test('new terms are accepted by whoever says to have read them, and a failure can be tried again', async () => {
  Object.assign(window, { norvanta: new FakeBridge() })
  const cloud = new FakeCloud().answer(accountEndpoints.acceptTos, ApiResult.Unexpected())
  const onAccepted = vi.fn()
  show(<TermsOfServiceDialog open tosConfig={{ requiredVersion: '7' }} onAccepted={onAccepted} />)
  const accept = () => fireEvent.click(screen.getByRole('button', { name: 'Accept Terms of Service' }))
  expect(screen.queryByText(/^Effective date/)).toBeNull()
  accept()
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  expect(cloud.callsOf(accountEndpoints.acceptTos)).toEqual([])

  fireEvent.click(screen.getByRole('checkbox'))
  accept()
  await screen.findByText('Unable to load Terms of Service. Please try again.')
  cloud.answer(accountEndpoints.acceptTos, {})
  accept()
  expect(screen.queryByRole('alert')).toBeNull()
  await vi.waitFor(() => expect(onAccepted).toHaveBeenCalledOnce())
  expect(cloud.callsOf(accountEndpoints.acceptTos).at(-1)).toMatchObject({
    content: { version: '7', ipAddress: '' },
  })
})
