import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { sendFromRenderer } from '#renderer/messaging'
import { followDisplayLanguage } from '#renderer/session'
import { EndedPage } from './ended-page.tsx'
import { NewTabPage } from './new-tab-page.tsx'
import { BrowserStrip } from './strip/browser-strip.tsx'
import { useBrowserTabs } from './use-browser-tabs.ts'

const Window = styled.div`
  display: flex;
  flex-direction: column;
  height: 100vh;
`

const Content = styled.main`
  flex: 1;
  min-height: 0;
  overflow: auto;
`

/**
 * The window of the in-app browser. The web page of the active tab is no part of this page: the main process lays
 * it over everything below the strip.
 */
export const BrowserPage = () => {
  const { t } = useTranslation()
  useEffect(followDisplayLanguage, [])
  const { tabs, active, activate, create } = useBrowserTabs()
  const navigate = (input: string) => {
    if (active && input.trim()) sendFromRenderer('browser-navigate', { tabId: active.tabId, input })
  }
  return (
    <Window>
      <BrowserStrip
        tabs={tabs}
        active={active}
        onActivate={activate}
        onCreate={() => void create()}
        onNavigate={navigate}
      />
      <Content aria-label={t('common:workspace.browser.windowTitle')}>
        {active?.isHome && <NewTabPage key={active.tabId} onNavigate={navigate} />}
        {active?.problem && (
          <EndedPage
            key={active.tabId}
            problem={active.problem}
            onReload={() => sendFromRenderer('browser-reload', active.tabId)}
          />
        )}
      </Content>
    </Window>
  )
}
