import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDisclosure } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { ActionList } from '#renderer/design-system/lists'
import { MixinTruncate } from '#renderer/design-system/type'
import { type Attachment, attachmentListItem, summarizeAttachments } from '#shared/files'
import { borderRadius, type IconName } from '#shared/theme'
import type { WorkflowDisplayContext } from '#shared/workflow'
import { CollapsibleBox } from '../markdown/clamp.tsx'

/** Stands in the colour of the bubble's words. */
const Pill = styled.span`
  position: relative;
  isolation: isolate;
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  min-width: 0;
  max-width: 100%;
  min-height: 2.5rem;
  padding: 0 0.625rem;
  border: 0;
  background: none;
  color: inherit;
  font: inherit;
  font-size: 0.75rem;
  text-align: start;

  &::before {
    position: absolute;
    z-index: -1;
    inset: 0.375rem 0;
    border-radius: ${borderRadius.pill};
    background: color-mix(in srgb, currentcolor 16%, transparent);
    content: '';
  }

  &:is(button) {
    cursor: pointer;
  }

  &:focus-visible {
    outline: none;
  }

  &:focus-visible::before {
    outline: 2px solid currentcolor;
  }
`

const PillText = styled.span`
  ${MixinTruncate}
`

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  min-width: 0;
  margin-block: -0.375rem;

  & > :not(:first-child) {
    width: 100%;
    margin-bottom: 0.375rem;
  }
`

interface PillToggleProps {
  icon: IconName
  text: string
  disclosure: ReturnType<typeof useDisclosure>
}

const PillToggle = ({ icon, text, disclosure: { isOpen, toggle, caret } }: PillToggleProps) => {
  const { t } = useTranslation()
  return (
    <Pill as="button" aria-label={`${t(isOpen ? 'common:collapse' : 'common:expand')}: ${text}`} {...toggle}>
      <Icon name={icon} size={0.75} />
      <PillText>{text}</PillText>
      <Icon name={caret} size={0.75} />
    </Pill>
  )
}

/** The files and folders that came with a question. */
export const PromptAttachments = ({ attachments = [] }: { attachments?: readonly Attachment[] }) => {
  const { t } = useTranslation()
  const disclosure = useDisclosure()
  const [first] = attachments
  if (!first) return null
  if (attachments.length === 1)
    return (
      <Column>
        <Pill title={first.path}>
          <Icon name={first.kind === 'folder' ? 'folder' : 'files'} size={0.75} />
          <PillText>{first.name}</PillText>
        </Pill>
      </Column>
    )
  return (
    <Column>
      <PillToggle icon="files" text={summarizeAttachments(attachments, t)} disclosure={disclosure} />
      {disclosure.isOpen && (
        <div id={disclosure.id}>
          <ActionList variant="translucent" items={attachments.map(attachmentListItem)} />
        </div>
      )}
    </Column>
  )
}

const contextNames: Readonly<Record<string, string>> = {
  highlighted: 'common:microphone.context.highlighted',
  clipboard: 'common:microphone.context.clipboard',
  other: 'common:microphone.context.otherLabel',
}

const Captured = styled(CollapsibleBox)`
  white-space: pre-wrap;
`

/** What somebody had selected or copied when they asked. */
export const PromptContextBlock = ({ context }: { context?: WorkflowDisplayContext }) => {
  const { t } = useTranslation()
  const disclosure = useDisclosure()
  const text = context?.text.trim()
  if (!context || !text) return null
  return (
    <Column>
      <PillToggle
        icon="notes"
        text={t(contextNames[context.source] ?? 'common:microphone.context.title')}
        disclosure={disclosure}
      />
      {disclosure.isOpen && (
        <div id={disclosure.id}>
          <Captured collapsedMaxHeight={220} toggleColor="inherit">
            {text}
          </Captured>
        </div>
      )}
    </Column>
  )
}
