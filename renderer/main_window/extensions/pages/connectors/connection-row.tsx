import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { useDisclosure } from '#renderer/design-system/hooks'
import { Note } from '#renderer/design-system/notices'
import { DetailSection } from '#renderer/extensions/entries'
import { connectionErrorMessage } from './connection-error.ts'
import { busyKeys, StatusLabel } from './status-label.tsx'
import type { Connection } from './use-connection.ts'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

const Status = styled.span.attrs({ role: 'status' })`
  display: inline-flex;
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
export const McpConnectionStatusRow = ({ connection }: { connection: Connection }) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure()
  const { status, error, needsSignIn, isSignedIn, busy, test, reconnect, signOut, stopWaiting, signIn } =
    connection
  const trouble = useRef<HTMLDivElement>(null)
  const start = useRef<HTMLButtonElement>(null)
  const wasBusy = useRef(false)
  useEffect(() => {
    if (wasBusy.current && !busy) {
      // The button that ended the wait is gone, and the keyboard must not go with it.
      if (document.activeElement === document.body) start.current?.focus()
      // What a test found may stand below the edge.
      trouble.current?.scrollIntoView({ block: 'nearest' })
    }
    wasBusy.current = Boolean(busy)
  }, [busy])
  const idleKey = needsSignIn ? 'common:mcp.oauth.connect' : 'common:mcp.editor.testConnection'
  return (
    <DetailSection title={t('common:mcp.status.label')}>
      <Line>
        <EasyButton
          ref={start}
          $color={needsSignIn ? 'accent' : 'context'}
          startIcon={needsSignIn ? 'connect' : 'sync'}
          disabled={Boolean(busy)}
          onClick={() => void test()}
        >
          {t(busy ? busyKeys[busy] : idleKey)}
        </EasyButton>
        {stopWaiting && (
          <EasyButton $color="text" onClick={stopWaiting}>
            {t('common:mcp.oauth.stopWaiting')}
          </EasyButton>
        )}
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
        {/* While it is tried, the button tells how it stands. */}
        <Status>{!busy && <StatusLabel status={status} error={error} />}</Status>
      </Line>
      {error && (
        <Trouble
          ref={trouble}
          tone="error"
          icon="connectionOffline"
          end={
            <>
              {signIn && (
                <EasyButton $color="accent" onClick={() => void signIn()}>
                  {t('common:mcp.oauth.signIn')}
                </EasyButton>
              )}
              <EasyButton $color="text" endIcon={caret} {...toggle}>
                {t(`common:mcp.connectionError.${isOpen ? 'hideDetails' : 'showDetails'}`)}
              </EasyButton>
            </>
          }
        >
          {signIn ? t('common:mcp.connectionError.lockedOut') : connectionErrorMessage(t, error)}
          {isOpen && <Raw id={id}>{error}</Raw>}
        </Trouble>
      )}
    </DetailSection>
  )
}
