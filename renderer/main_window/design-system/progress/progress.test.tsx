// @vitest-environment happy-dom
import { cleanup, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { show } from '../testing/show.tsx'
import { DownloadProgressCard } from './index.ts'

afterEach(cleanup)

test.each([
  { given: undefined, now: null, percent: null },
  { given: 0, now: null, percent: null },
  { given: 42.6, now: '42.6', percent: '43%' },
])('a download that is $given % far shows $percent', ({ given, now, percent }) => {
  show(<DownloadProgressCard title="Model" downloadProgress={given} />)
  expect(screen.getByRole('progressbar', { name: 'Model' }).getAttribute('aria-valuenow')).toBe(now)
  expect(screen.queryByText(/%$/)?.textContent ?? null).toBe(percent)
  expect(screen.queryByText(/Speed/)).toBeNull()
})
