import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDisclosure } from '#renderer/design-system/hooks'
import { ActionList } from '#renderer/design-system/lists'
import { TinyButton } from '#renderer/design-system/tiny'
import { attachmentListItem, summarizeAttachments } from '#shared/files'
import type { FileTarget, WorkflowResultData } from '../../run-data/index.ts'
import { CollapsibleTextBlock } from '../markdown/text-block.tsx'
import { BrowserSessionLink } from './browser-link.tsx'
import { WorkflowFileLink } from './file-link.tsx'
import { openFilePath } from './open-path.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.25rem;
  min-width: 0;
`

const Links = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0 0.5rem;
  margin-inline-start: -0.4rem;

  & > * {
    min-height: 2.5rem;
  }
`

const asAttachment = ({ path, name, isDirectory }: FileTarget) => ({
  path,
  name,
  kind: isDirectory ? ('folder' as const) : ('file' as const),
})

const MadeFiles = ({ targets, startsOpen }: { targets: readonly FileTarget[]; startsOpen: boolean }) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure(startsOpen)
  const files = targets.map(asAttachment)
  const summary = summarizeAttachments(files, t)
  const isAlone = files.length === 1
  return (
    <>
      {!isAlone && (
        <Links>
          <TinyButton icon="files" endIcon={caret} variant="text" title={summary} {...toggle} />
        </Links>
      )}
      {(isAlone || isOpen) && (
        <div id={id}>
          <ActionList
            label={summary}
            items={targets.map((target) => ({
              ...attachmentListItem(asAttachment(target)),
              endIcon: 'externalLink',
              onClick: () => void openFilePath(target),
            }))}
          />
        </div>
      )}
    </>
  )
}

interface WorkflowResultBlockProps {
  result: WorkflowResultData
  /** Its button copies the run's text along. */
  hasAssistantReply?: boolean
  defaultExpanded?: boolean
}

/** What a run has brought: its text, its files, and where it has been. */
export const WorkflowResultBlock = ({
  result: { producedOutput, fileTargets, folderTargets, browserLinks },
  hasAssistantReply = false,
  defaultExpanded = false,
}: WorkflowResultBlockProps) => {
  const { t } = useTranslation()
  return (
    <Column>
      {producedOutput && (
        <CollapsibleTextBlock
          text={producedOutput}
          label={t('common:smartTasks.aiWorkflows.steps.output')}
          showCopy={!hasAssistantReply}
        />
      )}
      {fileTargets.length > 0 && <MadeFiles targets={fileTargets} startsOpen={defaultExpanded} />}
      {(folderTargets.length > 0 || browserLinks.length > 0) && (
        <Links>
          {folderTargets.map((folder) => (
            <WorkflowFileLink key={folder.path} target={{ ...folder, isDirectory: true }} />
          ))}
          {browserLinks.length > 0 && (
            <BrowserSessionLink
              urls={browserLinks.flatMap(({ url }) => url ?? [])}
              label={t('common:smartTasks.aiWorkflows.browser.session')}
            />
          )}
        </Links>
      )}
    </Column>
  )
}
