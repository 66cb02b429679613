import { useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Note } from '#renderer/design-system/notices'
import { DetailSection } from '#renderer/extensions/entries'
import { describeMcpConnectionError } from './connection-error.ts'
import { StatusLabel } from './status-label.tsx'
import type { Connection } from './use-connection.ts'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

const Trouble = styled(Note)`
  margin-top: 0.75rem;
`

const Raw = styled.code`
  display: block;
  margin-top: 0.5rem;
  font-size: 0.8125rem;
  overflow-wrap: anywhere;
  white-space: pre-wrap;
`

/** Tests the connection to a server, signs in to it, and tells what came of it. */
export const ConnectionRow = ({ connection }: { connection: Connection }) => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const rawId = useId()
  const { status, error, needsSignIn, isSignedIn, busy, test, reconnect, signOut } = connection
  const trouble = useRef<HTMLDivElement>(null)
  const wasBusy = useRef(false)
  useEffect(() => {
    // What a test found may stand below the edge.
    if (wasBusy.current && !busy) trouble.current?.scrollIntoView({ block: 'nearest' })
    wasBusy.current = Boolean(busy)
  }, [busy])
  const label = {
    signIn: t('common:mcp.oauth.connecting'),
    test: t('common:mcp.status.testing'),
    none: t(needsSignIn ? 'common:mcp.oauth.connect' : 'common:mcp.editor.testConnection'),
  }[busy ?? 'none']
  const { kind, detail } = describeMcpConnectionError(error ?? '')
  const message =
    detail && (kind === 'accessDenied' || kind === 'unknown')
      ? detail
      : t(`common:mcp.connectionError.${kind}.help`)
  return (
    <DetailSection title={t('common:mcp.status.label')}>
      <Line>
        <EasyButton
          $color={needsSignIn ? 'accent' : 'context'}
          startIcon={needsSignIn ? 'connect' : 'sync'}
          disabled={Boolean(busy)}
          onClick={() => void test()}
        >
          {label}
        </EasyButton>
        {isSignedIn && (
          <>
            <EasyButton $color="text" disabled={Boolean(busy)} onClick={() => void reconnect()}>
              {t('common:mcp.oauth.reconnect')}
            </EasyButton>
            <EasyButton $color="text" disabled={Boolean(busy)} onClick={() => void signOut()}>
              {t('common:mcp.oauth.disconnect')}
            </EasyButton>
          </>
        )}
        <span role="status">
          <StatusLabel status={status} error={error} />
        </span>
      </Line>
      {error && (
        <Trouble
          ref={trouble}
          tone="error"
          icon="connectionOffline"
          end={
            <EasyButton
              $color="text"
              endIcon={isOpen ? 'collapseArrow' : 'expandArrow'}
              aria-expanded={isOpen}
              aria-controls={rawId}
              onClick={() => setIsOpen(!isOpen)}
            >
              {t(`common:mcp.connectionError.${isOpen ? 'hideDetails' : 'showDetails'}`)}
            </EasyButton>
          }
        >
          {message}
          <Raw id={rawId} hidden={!isOpen}>
            {error}
          </Raw>
        </Trouble>
      )}
    </DetailSection>
  )
}
