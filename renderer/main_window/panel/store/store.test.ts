import { beforeEach, expect, test } from 'vitest'
import type { PanelMode, PanelTab } from '#renderer/modes'
import { useDesktopPanelStore } from './index.ts'

const panel = () => useDesktopPanelStore.getState()
beforeEach(() => useDesktopPanelStore.setState(useDesktopPanelStore.getInitialState()))

test.each<[PanelMode, PanelTab | false, PanelMode]>([
  ['auto', 'automate', 'auto'],
  ['generate', 'automate', 'automate'],
  ['generate', 'control', 'control'],
  ['rewrite', 'create', 'rewrite'],
  ['rewrite', false, 'rewrite'],
])('in "%s" the tab %s leads to "%s"', (mode, tab, expected) => {
  panel().setPanelMode(mode)
  panel().setActiveTab(tab)
  expect(panel()).toMatchObject({ activeTab: tab, panelMode: expected })
})

test('a mode opens its tab, and the tab for texts comes back to the last of its modes', () => {
  panel().setPanelMode('translate')
  expect(panel().activeTab).toBe('create')
  panel().setPanelMode('automate')
  expect(panel().activeTab).toBe('automate')
  panel().setActiveTab('create')
  expect(panel().panelMode).toBe('translate')
  panel().setPanelMode('auto')
  expect(panel().activeTab).toBe('create')
})
