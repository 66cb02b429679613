import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import type { BrowserTabState } from '#shared/browser'
import { AddressField } from './address-field.tsx'
import { StripButton } from './strip-button.tsx'

const Row = styled.div`
  display: flex;
  flex: 1;
  align-items: center;
  gap: 4px;
  min-height: 0;
  padding-inline: 8px;
  color: ${({ theme }) => theme.color.textBody};
`

interface ToolRowProps {
  /** The active one. */
  tab: BrowserTabState | undefined
  onNavigate(input: string): void
}

export const ToolRow = ({ tab, onNavigate }: ToolRowProps) => {
  const { t } = useTranslation()
  const texts = 'common:workspace.browser'
  type Deed =
    | 'browser-activate-tab'
    | 'browser-go-back'
    | 'browser-go-forward'
    | 'browser-reload'
    | 'browser-stop'
    | 'browser-open-tab-externally'
  const tell = (deed: Deed) => () => {
    if (tab) sendFromRenderer(deed, tab.tabId)
  }
  return (
    <Row>
      <StripButton
        data-again
        icon="back"
        label={t('common:back')}
        disabled={!tab?.canGoBack}
        onClick={tell('browser-go-back')}
      />
      <StripButton
        data-again
        icon="forward"
        label={t(`${texts}.forward`)}
        disabled={!tab?.canGoForward}
        onClick={tell('browser-go-forward')}
      />
      {tab?.isLoading ? (
        <StripButton icon="close" label={t('common:stop')} onClick={tell('browser-stop')} />
      ) : (
        <StripButton icon="sync" label={t('common:reload')} onClick={tell('browser-reload')} />
      )}
      {/* A tab that is activated gets the keyboard, also when it is in front already. */}
      <AddressField address={tab?.url ?? ''} onNavigate={onNavigate} onLeave={tell('browser-activate-tab')} />
      <StripButton
        icon="externalLink"
        label={t(`${texts}.openExternal`)}
        disabled={!tab || tab.isHome}
        onClick={tell('browser-open-tab-externally')}
      />
      <StripButton
        icon="delete"
        label={t(`${texts}.clearBrowserData`)}
        onClick={() => {
          invokeFromRenderer('browser-clear-data').catch((error: unknown) =>
            console.warn("The browser's data could not be cleared", error),
          )
        }}
      />
    </Row>
  )
}
