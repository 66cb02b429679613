import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import type { McpServer } from '#shared/extensions'
import { type ConnectorDraft, headersOf } from './draft.ts'

interface Move {
  readonly from: string
  readonly to: string
}

const hostOf = (address = ''): string => (URL.canParse(address) ? new URL(address).host : '')

/** From where to where a stored key would go with a changed address; null when it goes nowhere else. */
const moveOf = (draft: ConnectorDraft, server: McpServer | undefined): Move | null => {
  const { transport, authType, apiKey, oauthClientSecret } = draft
  const [from, to] = [hostOf(server?.url), hostOf(draft.url.trim())]
  if (!server || transport === 'stdio' || !from || from === to) return null
  const keepsKey =
    headersOf(draft).fields.some(({ isStored, value }) => isStored && !value) ||
    (authType === 'apiKey' && server.hasApiKey && !apiKey.trim()) ||
    (authType === 'oauth' && server.hasOauthClientSecret && !oauthClientSecret.trim())
  return keepsKey ? { from, to } : null
}

/**
 * Asks before the key of one service goes to another. Most people who change an address mean the same service, but only
 * they know.
 */
export const useMovedKeyQuestion = (): {
  mayMove(draft: ConnectorDraft, server: McpServer | undefined): Promise<boolean>
  readonly question: ReactNode
} => {
  const { t } = useTranslation()
  const [asked, setAsked] = useState<(Move & { answer(isAllowed: boolean): void }) | null>(null)
  const text = (key: string) => t(`common:mcp.editor.movedKey.${key}`, { from: asked?.from, to: asked?.to })
  const refuse = () => asked?.answer(false)
  return {
    mayMove(draft, server) {
      const move = moveOf(draft, server)
      if (!move) return Promise.resolve(true)
      return new Promise((resolve) => {
        const answer = (isAllowed: boolean) => {
          setAsked(null)
          resolve(isAllowed)
        }
        setAsked({ ...move, answer })
      })
    },
    question: (
      <ConfirmDialog
        open={asked !== null}
        title={text('title')}
        description={text('description')}
        confirmButtonText={text('confirm')}
        onConfirm={() => asked?.answer(true)}
        onCancel={refuse}
        onClose={refuse}
      />
    ),
  }
}
