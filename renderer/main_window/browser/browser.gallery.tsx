import { useState } from 'react'
import { styled } from 'styled-components'
import { useSampleTexts } from '#renderer/testing'
import type { BrowserTabState } from '#shared/browser'
import { EndedPage } from './ended-page.tsx'
import { NewTabPage } from './new-tab-page.tsx'
import { sampleTab } from './sample-tab.ts'
import { BrowserStrip } from './strip/browser-strip.tsx'

/** As wide as the gallery; the window is 1200 px wide when it is new. */
const Window = styled.div`
  width: 100%;
`

const Sample = ({ states, first = 0 }: { states: readonly Partial<BrowserTabState>[]; first?: number }) => {
  const tabs = states.map((state, index) => sampleTab(`${index}`, state))
  const [activeId, setActiveId] = useState(tabs[first]?.tabId)
  return (
    <Window>
      <BrowserStrip
        tabs={tabs}
        active={tabs.find(({ tabId }) => tabId === activeId)}
        onActivate={setActiveId}
        onCreate={() => undefined}
        onNavigate={() => undefined}
      />
    </Window>
  )
}

const useTabs = () => {
  const { action, name, sentence } = useSampleTexts()
  const page = { title: sentence, url: `https://example.com/${'long/'.repeat(60)}` }
  return { home: { url: '', title: name, isHome: true }, page, plain: { title: action } }
}

export const StripWithPages = () => {
  const { home, page, plain } = useTabs()
  const states = [
    home,
    { ...page, canGoBack: true },
    { ...plain, isPlayingAudio: true },
    { ...plain, isPlayingAudio: true, isMuted: false, isLoading: true },
    { url: '', title: '' },
  ]
  return <Sample first={1} states={states} />
}

export const StripWithFortyTabs = () => {
  const { page, plain } = useTabs()
  return <Sample first={12} states={Array.from({ length: 40 }, (_, index) => (index % 2 ? page : plain))} />
}

export const StripWithoutTabs = () => <Sample states={[]} />

export const NewTab = () => <NewTabPage onNavigate={() => undefined} />

export const PageThatWasEnded = () => <EndedPage problem="heldUp" onReload={() => undefined} />
