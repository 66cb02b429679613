// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { Link, Route, Routes, useLocation } from 'react-router'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { show } from '../testing/show.tsx'
import { Breadcrumbs, LanguageDialogContext, PageFooter, PageToolbarWithBack, PanelTabs } from './index.ts'

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
})
afterEach(cleanup)

const Where = () => <output>{useLocation().pathname}</output>

test.each([
  { name: 'without being asked, back leads back', onBack: undefined, to: '/' },
  { name: 'back leads back after a yes', onBack: () => true, to: '/' },
  { name: 'back stays after a no', onBack: () => false, to: '/macro' },
])('$name', async ({ onBack, to }) => {
  show(
    <>
      <Where />
      <Routes>
        <Route path="/" element={<Link to="/macro">On</Link>} />
        <Route path="/macro" element={<PageToolbarWithBack title="Macro" withBackButton onBack={onBack} />} />
      </Routes>
    </>,
  )
  fireEvent.click(screen.getByRole('link', { name: 'On' }))
  screen.getByRole('heading', { name: 'Macro', level: 1 })
  fireEvent.click(screen.getByRole('button', { name: 'Back' }))
  expect(screen.getByRole('status').textContent).toBe(to)
})

test('a trail leads to every page but the last, which is this one', () => {
  const items = ['Devices', 'Computer', 'Controls'].map((label) => ({ label, href: `/${label}` }))
  show(<Breadcrumbs items={items} />)
  expect(screen.getAllByRole('link').map(({ textContent }) => textContent)).toEqual(['Devices', 'Computer'])
  expect(screen.getByText('Controls').getAttribute('aria-current')).toBe('page')
})

describe('tabs', () => {
  const tabs = ['Control', 'Create'].map((label) => ({
    id: label.toLowerCase(),
    label,
    icon: 'command' as const,
    content: `${label} panel`,
  }))
  const tab = (name: string) => screen.getByRole('tab', { name })
  const panelText = () => screen.getByRole('tabpanel').textContent

  test('begin with none, and close again where that is allowed', () => {
    const onTabChange = vi.fn()
    const { update } = show(<PanelTabs tabs={tabs} onTabChange={onTabChange} />)
    expect(panelText()).toBe('')
    fireEvent.click(tab('Create'))
    fireEvent.click(tab('Create'))
    expect(panelText()).toBe('Create panel')

    update(<PanelTabs tabs={tabs} onTabChange={onTabChange} allowDeselect />)
    fireEvent.click(tab('Create'))
    fireEvent.animationEnd(screen.getByText('Create panel'))
    expect(panelText()).toBe('')
    expect(onTabChange.mock.calls).toEqual([['create'], [false]])
  })

  test('show what their owner says', () => {
    const { update } = show(<PanelTabs tabs={tabs} value="control" />)
    fireEvent.click(tab('Create'))
    expect(panelText()).toBe('Control panel')
    update(<PanelTabs tabs={tabs} value="create" />)
    expect(screen.getByText('Control panel').inert, 'It only goes away').toBe(true)
    expect(screen.getByRole('tabpanel', { name: 'Create' })).toBeTruthy()
  })

  test('can each be reached by the Tab key, and the arrows lead around', () => {
    show(<PanelTabs tabs={tabs} value="create" />)
    expect(screen.getAllByRole('tab').map(({ tabIndex }) => tabIndex)).toEqual([0, 0])
    tab('Create').focus()
    fireEvent.keyDown(tab('Create'), { key: 'ArrowRight' })
    expect(document.activeElement).toBe(tab('Control'))
  })
})

const Dialog = ({ open, onClose }: { open: boolean; onClose(): void }) =>
  open && (
    <button type="button" onClick={onClose}>
      Close
    </button>
  )

test('the footer offers the language where there is a dialog for it', () => {
  const { update } = show(<PageFooter />)
  expect(screen.queryByRole('button')).toBeNull()
  update(
    <LanguageDialogContext value={Dialog}>
      <PageFooter />
    </LanguageDialogContext>,
  )
  fireEvent.click(screen.getByRole('button', { name: 'Language' }))
  fireEvent.click(screen.getByRole('button', { name: 'Close' }))
  expect(screen.queryByRole('button', { name: 'Close' })).toBeNull()
})
