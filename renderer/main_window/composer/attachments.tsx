import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import type { PanelAttachment } from '#renderer/context'
import { RemovableChip } from '#renderer/design-system/composer'
import { useDisclosure } from '#renderer/design-system/hooks'
import { ActionList } from '#renderer/design-system/lists'
import { TinyButton, TinyIconButton } from '#renderer/design-system/tiny'
import { attachmentListItem, summarizeAttachments } from '#shared/files'

const Summary = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  min-width: 0;
  min-height: 2rem;
`

const List = styled.div`
  flex-basis: 100%;
  max-height: 10rem;
  overflow-y: auto;
`

interface AttachmentsRowProps {
  attachments: readonly PanelAttachment[]
  onRemove(path: string): void
  onRemoveAll(): void
}

/** The files and folders that go with a text. Several of them share one line until somebody opens it. */
export const AttachmentsRow = ({ attachments, onRemove, onRemoveAll }: AttachmentsRowProps) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure()
  const [first] = attachments
  if (!first) return null
  const remove = t('common:microphone.context.removeAttachment')
  if (attachments.length === 1)
    return (
      <RemovableChip
        icon={attachmentListItem(first).icon}
        text={first.name}
        title={first.path}
        label={remove}
        onClick={() => onRemove(first.path)}
      />
    )
  const summary = summarizeAttachments(attachments, t)
  return (
    <>
      <Summary>
        <TinyButton icon="files" endIcon={caret} variant="text" title={summary} {...toggle} />
        <TinyIconButton
          icon="closeX"
          iconSize={0.75}
          variant="diminished"
          label={t('common:microphone.context.removeAllAttachments')}
          tooltip={t('common:microphone.context.removeAllAttachments')}
          onClick={onRemoveAll}
        />
      </Summary>
      {isOpen && (
        <List id={id}>
          <ActionList
            label={summary}
            items={attachments.map((attachment) => ({
              ...attachmentListItem(attachment),
              actions: [
                {
                  icon: 'closeX',
                  label: `${remove}: ${attachment.name}`,
                  onClick: () => onRemove(attachment.path),
                },
              ],
            }))}
          />
        </List>
      )}
    </>
  )
}
