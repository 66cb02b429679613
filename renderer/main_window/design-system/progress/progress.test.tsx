// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { show } from '../testing/show.tsx'
import { DownloadProgressCard, type Step, StepList } from './index.ts'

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

test('a step that fails shows why, until somebody closes it', () => {
  const step: Step = { id: '1', title: 'Copy', icon: 'duplicate', status: 'running', details: 'Disk full' }
  const { update } = show(<StepList steps={[step]} />)
  expect(screen.queryByText('Disk full')).toBeNull()
  update(<StepList steps={[{ ...step, status: 'failed' }]} />)
  screen.getByText('Disk full')
  fireEvent.click(screen.getByRole('button', { name: 'Copy', expanded: true }))
  expect(screen.queryByText('Disk full')).toBeNull()
})

test('every step is named to a screen reader, also where the eye sees its kind only once', () => {
  const step = (id: string): Step => ({
    id,
    title: 'Copy',
    subtitle: `${id}.pdf`,
    icon: 'duplicate',
    status: 'success',
  })
  show(<StepList steps={[step('a'), step('b')]} />)
  const names = screen.getAllByRole('button').map(({ textContent }) => textContent)
  expect(names).toEqual(['Copya.pdf', 'Copyb.pdf'])
})
