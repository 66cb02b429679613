import { isEqual } from 'es-toolkit'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'
import { StyledTextField, showMistakes } from '#renderer/design-system/fields'
import { extensionKinds } from '#renderer/extensions/entries'
import { Governed } from '#renderer/extensions/governance'
import { useMcpStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import { MAX_MCP_DESCRIPTION_LENGTH, type McpServer } from '#shared/extensions'
import { EditorDialog, NameField } from '../../editor-dialog.tsx'
import { Choice } from '../../field-parts.tsx'
import { tellFailure } from '../../tell-failure.ts'
import { McpApprovalSwitch } from '../approval-switch.tsx'
import { McpConnectionStatusRow } from '../connection-row.tsx'
import { McpToolSelection } from '../tool-selection.tsx'
import { useConnection } from '../use-connection.ts'
import { AddressFields } from './address-fields.tsx'
import { type ConnectorDraft, draftOf, type Mistakes, mistakesOf, withAddedField } from './draft.ts'
import { useMovedKeyQuestion } from './moved-key-question.tsx'
import { ProgramFields } from './program-fields.tsx'
import { saveConnector } from './save-connector.ts'

const useContextWindow = () => {
  const [contextWindow, setContextWindow] = useState<number>()
  useEffect(() => {
    // It only adds a figure.
    void useMcpStore.getState().getContextWindow().then(setContextWindow, console.error)
  }, [])
  return contextWindow
}

/** The server that only a test has stored. It goes when the person leaves without keeping it. */
const useTestedServer = () => {
  const [tested] = useState(() => {
    let id: string | null = null
    let isLeft = false
    const forget = () => {
      if (id === null || !isLeft) return
      void useMcpStore.getState().deleteServer(id).catch(tellFailure)
      id = null
    }
    return {
      enter() {
        isLeft = false
        return () => {
          isLeft = true
          forget()
        }
      },
      note(stored: string) {
        id = stored
        // That may take longer than the person stays.
        forget()
      },
      keep() {
        id = null
      },
    }
  })
  const { enter } = tested
  useEffect(enter, [enter])
  return tested
}

/** Adds a server, or changes one. It is stored when it is saved or tested. */
const McpServerEditor = ({ server: editedServer }: { server?: McpServer }) => {
  const { t } = useTranslation()
  const form = useRef<HTMLDivElement>(null)
  const [storedServer, setStoredServer] = useState(editedServer)
  const [initial] = useState(() => draftOf(editedServer))
  const [saved, setSaved] = useState(initial)
  const [draft, setDraft] = useState(initial)
  const [state, setState] = useState<'editing' | 'refused' | 'saving' | 'failed'>('editing')
  const testedServer = useTestedServer()
  const contextWindow = useContextWindow()
  const { mayMove, question } = useMovedKeyQuestion()
  // Its connection and its tools change while it is edited.
  const server =
    useMcpStore(({ servers }) => servers.find(({ id }) => id === storedServer?.id)) ?? storedServer
  const change = (part: Partial<ConnectorDraft>) => setDraft((now) => ({ ...now, ...part }))

  const mistakes: Partial<Mistakes> = state === 'refused' ? mistakesOf(draft, server) : {}

  const store = async (part: Partial<ConnectorDraft> = {}): Promise<McpServer> => {
    const wanted = { ...draft, ...part }
    const complete = {
      ...wanted,
      environment: withAddedField(draft.environment),
      headers: withAddedField(draft.headers),
    }
    if (Object.values(mistakesOf(complete, server)).includes(true)) {
      showMistakes(form.current, () => {
        setDraft(complete)
        setState('refused')
      })
      throw new Error('The server is not complete yet')
    }
    if (!(await mayMove(complete, server))) throw new Error('The key stays where it belongs')
    setState('saving')
    try {
      const stored = await saveConnector(complete, server, (told) => {
        setStoredServer(told)
        if (!editedServer) testedServer.note(told.id)
      })
      setDraft(wanted)
      setSaved(wanted)
      setState('editing')
      return stored
    } catch (error) {
      setState('failed')
      throw error
    }
  }
  const save = async () => {
    await store()
    testedServer.keep()
  }
  const { transport } = draft
  const authType = transport === 'stdio' ? 'none' : draft.authType
  const connection = useConnection({ ...server, transport, authType }, (chosen) =>
    store(chosen && { authType: chosen }).catch((error: unknown) => {
      console.error(error)
      return undefined
    }),
  )
  const close = useWayUp(extensionKinds.mcp.path)

  return (
    <EditorDialog
      ref={form}
      title={t(editedServer ? 'common:mcp.editTitle' : 'common:mcp.newTitle')}
      description={t('common:mcp.addServerDescription')}
      confirmButtonText={t(editedServer ? 'common:save' : 'common:mcp.newTitle')}
      // What a test has stored can't be taken back.
      cancelButtonText={t(editedServer && saved !== initial ? 'common:close' : 'common:cancel')}
      isSaving={state === 'saving'}
      error={state === 'failed' ? t('common:mcp.editor.saveError') : undefined}
      hasChanges={!isEqual(draft, saved) || (!editedServer && Boolean(storedServer))}
      save={save}
      onClose={close}
    >
      <NameField
        autoFocus
        value={draft.name}
        kept={server}
        placeholderName="new-connector"
        hasMistake={mistakes.name ?? false}
        mistake={mistakes.name ? t('common:mcp.editor.valueMissing') : undefined}
        onChange={(name) => change({ name })}
      />
      <StyledTextField
        fullWidth
        multiline
        minRows={2}
        maxRows={6}
        label={t('common:description')}
        value={draft.description}
        error={mistakes.description}
        helperText={
          draft.description.trim().length > MAX_MCP_DESCRIPTION_LENGTH
            ? t('common:skills.editor.descriptionLength', { count: MAX_MCP_DESCRIPTION_LENGTH })
            : t(`common:mcp.editor.${mistakes.description ? 'valueMissing' : 'descriptionHelp'}`)
        }
        onChange={({ target }) => change({ description: target.value })}
      />
      <Choice
        label={t('common:mcp.editor.transportLabel')}
        options={(['stdio', 'http', 'sse'] as const).map((value) => ({
          value,
          label: t(`common:mcp.transport.${value}`),
        }))}
        value={draft.transport}
        onChange={(transport) => change({ transport })}
      />
      {draft.transport === 'stdio' ? (
        <ProgramFields draft={draft} mistakes={mistakes} onChange={change} />
      ) : (
        <AddressFields server={server} draft={draft} mistakes={mistakes} onChange={change} />
      )}
      <McpConnectionStatusRow connection={connection} />
      {server && server.cachedTools.length > 0 && (
        <McpToolSelection
          tools={server.cachedTools}
          disabledTools={draft.disabledTools}
          contextWindow={contextWindow}
          onChange={(disabledTools) => change({ disabledTools })}
        />
      )}
      <Choice
        label={t('common:mcp.editor.activationLabel')}
        options={(['auto', 'manual'] as const).map((value) => ({
          value,
          label: t(`common:mcp.activation.${value}`),
        }))}
        value={draft.activation}
        onChange={(activation) => change({ activation })}
      />
      <McpApprovalSwitch
        requireApproval={draft.requireApproval}
        onToggle={(requireApproval) => change({ requireApproval })}
      />
      {question}
    </EditorDialog>
  )
}

const useClose = () => useWayUp(extensionKinds.mcp.path)

export const NewConnector = () => (
  <Governed extensionType="tool" onClose={useClose()}>
    <McpServerEditor />
  </Governed>
)

/** The server that the route names. */
export const EditedConnector = () => {
  const { serverId } = useParams()
  const server = useMcpStore(({ servers }) => servers.find(({ id }) => id === serverId))
  const isLoaded = useMcpStore((state) => state.isLoaded)
  const close = useClose()
  if (server)
    return (
      <Governed key={server.id} extensionType="tool" item={server} onClose={close}>
        <McpServerEditor server={server} />
      </Governed>
    )
  return isLoaded && <Navigate replace to={extensionKinds.mcp.path} />
}
