import { styled } from 'styled-components'
import { useZoomFactor } from '#renderer/design-system/hooks'
import { BROWSER_CHROME_HEIGHT, type BrowserTabState } from '#shared/browser'
import { TabRow } from './tab-row.tsx'
import { ToolRow } from './tool-row.tsx'

const Strip = styled.header`
  display: flex;
  flex-shrink: 0;
  flex-direction: column;
  height: ${BROWSER_CHROME_HEIGHT}px;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.card};
`

interface BrowserStripProps {
  tabs: readonly BrowserTabState[]
  active: BrowserTabState | undefined
  onActivate(tabId: string): void
  onCreate(): void
  onNavigate(input: string): void
}

/** The tabs, and below them what is done with the active one. */
export const BrowserStrip = ({ tabs, active, onActivate, onCreate, onNavigate }: BrowserStripProps) => (
  // The web page begins at the same height, however large this page is shown.
  <Strip style={{ zoom: 1 / useZoomFactor() }}>
    <TabRow tabs={tabs} activeId={active?.tabId} onActivate={onActivate} onCreate={onCreate} />
    <ToolRow tab={active} onNavigate={onNavigate} />
  </Strip>
)
