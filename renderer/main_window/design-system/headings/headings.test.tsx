// @vitest-environment happy-dom
import { cleanup, screen } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { afterEach, expect, test } from 'vitest'
import { show } from '../testing/show.tsx'
import { BreadcrumbBar, NumberedSection } from './index.ts'

afterEach(cleanup)

test.each([
  { props: {}, disc: false, description: true },
  { props: { number: 2 }, disc: true, description: true },
  { props: { number: 2, complete: true }, disc: false, description: false },
  { props: { variant: 'small' as const }, disc: false, description: false },
])('a section with $props', ({ props, disc, description }) => {
  show(<NumberedSection title="Voice" description="How it listens" {...props} />)
  screen.getByRole('heading', { name: 'Voice', level: 2 })
  expect(screen.queryByText('2') !== null).toBe(disc)
  expect(screen.queryByText('How it listens') !== null).toBe(description)
})

test('the page of a managed organization says so, whatever its tag', () => {
  const page = <BreadcrumbBar title="Members" tag="Beta" />
  show(
    <Routes>
      <Route path="/org/:managedOrgId" element={page} />
      <Route path="/org" element={page} />
    </Routes>,
    '/org/7',
  )
  screen.getByText('Managed')
  expect(screen.queryByText('Beta')).toBeNull()
})
