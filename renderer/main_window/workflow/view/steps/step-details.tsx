import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { formatParamValue } from '#shared/lib'
import { recordedDetails } from '#shared/recorder'
import { borderRadius } from '#shared/theme'
import { REPLY_TOOL } from '#shared/workflow'
import {
  contentRefLabel,
  getStepFileTarget,
  getStepFolderTarget,
  getStepPages,
  getVisibleStepArgEntries,
  getWorkflowStepDisplayContent,
  type ShownStep,
  stepUsedBrowser,
  workflowBlockMessage,
} from '../../run-data/index.ts'
import { CollapsibleBox } from '../markdown/clamp.tsx'
import { CollapsibleTextBlock, TextCaption } from '../markdown/text-block.tsx'
import { SourceLinks } from '../messages/source-links.tsx'
import { BrowserSessionLink } from '../results/browser-link.tsx'
import { WorkflowFileLink } from '../results/file-link.tsx'
import { argumentName } from './tool-texts.ts'

const ToolId = styled.code`
  align-self: flex-start;
  max-width: 100%;
  padding: 0 0.375rem;
  border-radius: ${borderRadius.sm};
  background: ${({ theme }) => theme.color.cardHover};
  color: ${({ theme }) => theme.color.textBody};
  font-family: 'Fira Code', Consolas, monospace;
  font-size: 0.75rem;
  overflow-wrap: anywhere;
`

const Blocked = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.error};
`

const Facts = styled.dl`
  display: grid;
  grid-template-columns: fit-content(40%) minmax(0, 1fr);
  gap: 0.25rem 0.75rem;
  margin: 0;
  overflow-wrap: anywhere;

  dt {
    color: ${({ theme }) => theme.color.textBodyLight};
  }

  dd {
    margin: 0;
    white-space: pre-wrap;
  }
`

interface ParametersProps {
  tool: string
  entries: readonly [string, unknown][]
}

const Parameters = ({ tool, entries }: ParametersProps) => {
  const { t } = useTranslation()
  return (
    <CollapsibleBox>
      <Facts>
        {entries.map(
          ([name, value]): ReactNode => [
            <dt key={name}>{argumentName(t, tool, name)}</dt>,
            <dd key={`${name} value`}>{formatParamValue(value)}</dd>,
          ],
        )}
      </Facts>
    </CollapsibleBox>
  )
}

const Links = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0 0.5rem;
  margin: -0.25rem 0 -0.25rem -0.4rem;

  & > * {
    min-height: 2.5rem;
  }
`

/** What a step was given, and what came of it. */
export const StepDetails = ({ step }: { step: ShownStep }) => {
  const { t } = useTranslation()
  const { toolName, blockStatus, blockParams, contentRefs = [], producedContent, resultSummary } = step
  const isReply = toolName === REPLY_TOOL
  const isTool = toolName && !isReply && !recordedDetails(step)
  const entries = isReply ? [] : getVisibleStepArgEntries(step)
  const produced = contentRefs.find(({ role }) => role === 'produced')
  const content = getWorkflowStepDisplayContent(toolName, produced?.text ?? producedContent, resultSummary)
  const file = getStepFileTarget(step)
  const folder = getStepFolderTarget(step)
  const { sources, session } = getStepPages(step, content.resultText)
  const usedBrowser = stepUsedBrowser(step)
  return (
    <>
      {isTool && <ToolId>{toolName}</ToolId>}
      {blockStatus && <Blocked>{workflowBlockMessage(t, blockStatus, blockParams)}</Blocked>}
      {entries.length > 0 && (
        <div>
          <TextCaption>{t('common:aiHistory.trace.parameters')}</TextCaption>
          <Parameters tool={toolName ?? ''} entries={entries} />
        </div>
      )}
      {content.markdownOutput && (
        <CollapsibleTextBlock
          text={content.markdownOutput}
          label={produced ? contentRefLabel(t, produced) : t('common:smartTasks.aiWorkflows.steps.output')}
        />
      )}
      {contentRefs
        .filter(({ role }) => role === 'consumed')
        .map((ref) => (
          <CollapsibleTextBlock key={ref.id} text={ref.text} label={contentRefLabel(t, ref)} />
        ))}
      {content.resultText && (
        <CollapsibleTextBlock
          text={content.resultText}
          label={t(`common:aiHistory.trace.${toolName === 'request_user_input' ? 'reply' : 'result'}`)}
          variant={content.resultVariant}
        />
      )}
      <SourceLinks urls={sources} session={session} />
      {(file || folder || usedBrowser) && (
        <Links>
          {file && <WorkflowFileLink variant="link" target={file} />}
          {folder && <WorkflowFileLink variant="link" target={{ ...folder, isDirectory: true }} />}
          {usedBrowser && <BrowserSessionLink variant="link" url={session?.[0]} urls={session} />}
        </Links>
      )}
    </>
  )
}
