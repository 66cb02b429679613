import { useEffect, useState } from 'react'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import type { BrowserTabState } from '#shared/browser'
import { together } from '#shared/lib'

interface Strip {
  readonly tabs: readonly BrowserTabState[]
  readonly activeId: string | null
}

const withTab =
  (tab: BrowserTabState) =>
  ({ tabs, activeId }: Strip): Strip => ({
    tabs: tabs.some(({ tabId }) => tabId === tab.tabId)
      ? tabs.map((other) => (other.tabId === tab.tabId ? tab : other))
      : [...tabs, tab],
    activeId: activeId ?? tab.tabId,
  })

const withoutTab =
  (closedId: string) =>
  (strip: Strip): Strip => {
    const tabs = strip.tabs.filter(({ tabId }) => tabId !== closedId)
    return { tabs, activeId: strip.activeId === closedId ? (tabs.at(-1)?.tabId ?? null) : strip.activeId }
  }

const withActive =
  (activeId: string) =>
  ({ tabs }: Strip): Strip => ({ tabs, activeId })

/** The tabs as the main process tells them. It owns them, and hears what is done to them here. */
export const useBrowserTabs = () => {
  const [{ tabs, activeId }, setStrip] = useState<Strip>({ tabs: [], activeId: null })

  useEffect(() => {
    const end = together(
      onRendererEvent('browser-tab-changed', (tab) => setStrip(withTab(tab))),
      onRendererEvent('browser-tab-closed', ({ tabId }) => setStrip(withoutTab(tabId))),
      onRendererEvent('browser-tab-activated', ({ tabId }) => setStrip(withActive(tabId))),
    )
    invokeFromRenderer('browser-tabs').then(
      (all) => setStrip(({ activeId }) => ({ tabs: all, activeId: activeId ?? all[0]?.tabId ?? null })),
      (error: unknown) => console.warn('The tabs of the browser are unknown', error),
    )
    return end
  }, [])

  return {
    tabs,
    active: tabs.find(({ tabId }) => tabId === activeId),
    activate: (tabId: string) => {
      setStrip(withActive(tabId))
      sendFromRenderer('browser-activate-tab', tabId)
    },
    create: async () => {
      try {
        setStrip(withActive(await invokeFromRenderer('browser-create-tab')))
      } catch (error) {
        console.warn('No tab could be opened', error)
      }
    },
  }
}
