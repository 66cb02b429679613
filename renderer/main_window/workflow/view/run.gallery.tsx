import { type ReactNode, useEffect } from 'react'
import { styled } from 'styled-components'
import { useModelsStore } from '#renderer/models/store'
import type { WorkflowConsent, WorkflowStatusUpdate } from '#shared/workflow'
import { useWorkflowStore } from '../store/index.ts'
import {
  PromptBubble,
  splitStepsForDisplay,
  WorkflowFailureView,
  WorkflowHistoryTurn,
  WorkflowMessageBlock,
  WorkflowQuestionForm,
  WorkflowStatusLine,
  WorkflowStepsSummary,
  WorkflowToolApprovalCard,
  WorkflowTurnContent,
  WorkflowUnavailableNotice,
} from './index.ts'
import { useSampleRun } from './sample-run.ts'

/** As wide as the open panel's content. */
const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  width: 25.6rem;
  max-width: 100%;
`

const side = (children: ReactNode) => <Column>{children}</Column>

const statusOf = (status: WorkflowStatusUpdate['status'], rest?: Partial<WorkflowStatusUpdate>) => ({
  requestId: 'run',
  status,
  timestamp: 0,
  ...rest,
})

export const AtWork = () => {
  const { steps, running, prompt } = useSampleRun()
  const { nodes } = splitStepsForDisplay([...steps, running])
  const live = { status: statusOf('thinking'), startedAt: Date.now() - 372_000, isRunning: true }
  return (
    <>
      {side(
        <>
          <PromptBubble prompt={prompt} context={{ source: 'clipboard', text: prompt }} />
          <WorkflowStepsSummary nodes={[]} live={{ ...live, status: statusOf('initializing') }} />
        </>,
      )}
      {side(<WorkflowStepsSummary nodes={nodes} live={live} />)}
    </>
  )
}

export const Approvals = () => {
  const { steps, running, isGerman } = useSampleRun()
  const call = (
    name: string,
    args: object,
    consent?: Omit<WorkflowConsent, 'isLasting'>,
    description?: string,
  ) => ({
    name,
    args: { ...args },
    description,
    ...(consent && { consents: [{ ...consent, isLasting: consent.to !== 'run' }] }),
  })
  const approval = (calls: ReturnType<typeof call>[], canEdit = false) => ({
    requestId: calls.map(({ name }) => name).join(),
    actionRequests: calls,
    reviewConfigs: calls.map(({ name }) => ({
      actionName: name,
      allowedDecisions: canEdit ? (['approve', 'edit', 'reject'] as const) : (['approve', 'reject'] as const),
    })),
    timestamp: 0,
  })
  const folder = isGerman ? 'Rechnungen alt' : 'Invoices old'
  return (
    <>
      {side(
        <WorkflowToolApprovalCard
          approval={approval([
            call(
              'delete_path',
              { path: `C:\\Users\\Mia\\Downloads\\${folder}` },
              { to: 'delete', target: '~/Downloads' },
            ),
          ])}
        />,
      )}
      {side(
        <WorkflowToolApprovalCard
          approval={approval(
            [
              call(
                'run_command',
                { command: `mkdir "${running.toolArgs?.filePath}"`, timeout: 30 },
                { to: 'run', target: '' },
              ),
            ],
            true,
          )}
        />,
      )}
      {side(
        <WorkflowToolApprovalCard
          approval={approval([
            call(
              'run_command',
              { command: `dir${'\n'.repeat(80)}${'del "Report 2025.docx"\n'.repeat(12)}` },
              { to: 'run', target: '' },
            ),
          ])}
        />,
      )}
      {side(
        <WorkflowToolApprovalCard
          approval={approval([
            call(
              'open_webpage',
              { url: 'https://weather.example/berlin?from=calendar&day=2026-12-31' },
              { to: 'tell', target: 'weather.example', readBefore: ['files', 'Outlook'] },
            ),
          ])}
        />,
      )}
      {side(
        <WorkflowToolApprovalCard
          approval={approval([
            call('mcp__mail__send', { to: ['mia@example.com'], text: '' }, undefined, steps[0]?.title),
          ])}
        />,
      )}
    </>
  )
}

export const Questions = () => {
  const { prompt, isGerman } = useSampleRun()
  const options = isGerman
    ? ['In den Monat, in dem die Datei entstanden ist', 'In einen Ordner „Ohne Datum“']
    : ['Into the month in which the file was made', 'Into a folder “Without date”']
  const title = isGerman ? 'Wohin sollen sie?' : 'Where should they go?'
  useEffect(() => {
    const { updateQuestionDraft } = useWorkflowStore.getState()
    updateQuestionDraft('choice', 'selections', 'where', options.slice(1))
  }, [options])
  return (
    <>
      {side(
        <WorkflowQuestionForm
          question={{
            requestId: 'choice',
            prompt,
            fields: [{ id: 'where', type: 'choice', title, options, allowOther: true, required: true }],
            timestamp: 0,
          }}
        />,
      )}
      {side(
        <WorkflowQuestionForm
          question={{
            requestId: 'file',
            fields: [
              {
                id: 'file',
                type: 'file',
                title,
                extensions: ['pdf', 'xlsx'],
                required: true,
                multiSelect: true,
              },
              { id: 'text', type: 'text', title, placeholder: options[0], required: false },
            ],
            timestamp: 0,
          }}
        />,
      )}
    </>
  )
}

export const Finished = () => {
  const { finished, prompt, steps } = useSampleRun()
  return (
    <>
      {side(<WorkflowTurnContent prompt={prompt} steps={finished} defaultExpanded />)}
      {side(
        <>
          <WorkflowHistoryTurn prompt={prompt} steps={finished} />
          <WorkflowHistoryTurn prompt="" steps={steps} isInterrupted defaultExpanded />
          <WorkflowStatusLine data={statusOf('canceled')} />
          <WorkflowFailureView data={statusOf('failed', { errorCode: 'SERVER_LOST' })} />
        </>,
      )}
    </>
  )
}

const code = `{"name":"Lamp","page":"https://example.com/lamp","prices":[12,14]}

| Name | Colour | Price | Delivery |
| - | - | - | - |
| Desk lamp | Red | 12 | Tomorrow |

\`\`\`
npm run build
\`\`\`
`

export const Answers = () => {
  const { prompt, isGerman } = useSampleRun()
  useEffect(() => {
    useModelsStore.setState({
      workflowCapability: { supported: false, code: 'insufficient-ram', ramMb: 4096 },
    })
    return () => useModelsStore.setState({ workflowCapability: null })
  }, [])
  return (
    <>
      {side(<WorkflowMessageBlock content={`${prompt}\n\n${code}`} />)}
      {side(
        <PromptBubble
          prompt={`${prompt}\n`.repeat(isGerman ? 4 : 5)}
          attachments={[
            { path: 'C:\\Bills', name: 'Bills', kind: 'folder' },
            { path: 'C:\\list.xlsx', name: 'list.xlsx', kind: 'file' },
          ]}
        />,
      )}
      {side(<WorkflowUnavailableNotice dense />)}
    </>
  )
}
