import { type KeyboardEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { TitleBarGround } from '#renderer/design-system'
import { tabKeyTargets } from '#renderer/design-system/navigation'
import { pageValues, sendFromRenderer } from '#renderer/messaging'
import {
  BROWSER_MACOS_TRAFFIC_LIGHT_INSET,
  BROWSER_TITLE_BAR_HEIGHT,
  BROWSER_WINDOWS_CONTROLS_INSET,
  type BrowserTabState,
} from '#shared/browser'
import { StripButton } from './strip-button.tsx'
import { Tab } from './tab.tsx'

/** Some of it stays free, however many tabs there are: by that the window is moved. */
const Row = styled(TitleBarGround)<{ $isMac: boolean }>`
  min-height: ${BROWSER_TITLE_BAR_HEIGHT}px;
  padding-inline: ${({ $isMac }) =>
    $isMac ? `${BROWSER_MACOS_TRAFFIC_LIGHT_INSET}px 32px` : `8px ${BROWSER_WINDOWS_CONTROLS_INSET + 32}px`};
`

const NewTab = styled(StripButton)`
  /* In line with what the tabs show. */
  margin: 6px 0 0 4px;
`

interface TabRowProps {
  tabs: readonly BrowserTabState[]
  activeId: string | undefined
  onActivate(tabId: string): void
  onCreate(): void
}

export const TabRow = ({ tabs, activeId, onActivate, onCreate }: TabRowProps) => {
  const { t } = useTranslation()
  const row = useRef<HTMLDivElement>(null)
  /** The one whose buttons the Tab key reaches. */
  const [focusedId, setFocusedId] = useState<string | null>(null)
  const reachedId = [focusedId, activeId].find((id) => tabs.some(({ tabId }) => tabId === id))

  const focus = (index: number) => row.current?.querySelectorAll<HTMLElement>('[role=tab]')[index]?.focus()

  /** The keyboard goes to the neighbour: it would be lost with the tab. */
  const close = (index: number) => {
    focus(index + 1 < tabs.length ? index + 1 : index - 1)
    const tab = tabs[index]
    if (tab) sendFromRenderer('browser-close-tab', tab.tabId)
  }

  const press = (event: KeyboardEvent, index: number) => {
    const target = tabKeyTargets[event.key]?.(index, tabs.length)
    if (target !== undefined) focus(target)
    else if (event.key === 'Delete') close(index)
    else return
    event.preventDefault()
  }

  return (
    <Row
      ref={row}
      $isMac={pageValues().processOS === 'MacOS'}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) setFocusedId(null)
      }}
    >
      {/* Beside each tab stand buttons, which may not be part of the list. */}
      {tabs.length > 0 && (
        <div
          role="tablist"
          aria-label={t('common:workspace.browser.tabs')}
          aria-owns={tabs.map(({ tabId }) => `tab-${tabId}`).join(' ')}
        />
      )}
      {tabs.map((tab, index) => (
        <Tab
          key={tab.tabId}
          tab={tab}
          isActive={tab.tabId === activeId}
          isReached={tab.tabId === reachedId}
          onFocus={() => setFocusedId(tab.tabId)}
          onKeyDown={(event) => press(event, index)}
          onActivate={() => onActivate(tab.tabId)}
          onClose={() => close(index)}
        />
      ))}
      <NewTab icon="plusSimple" label={t('common:workspace.browser.newTab')} onClick={onCreate} />
    </Row>
  )
}
