import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import type { Attachment } from '#shared/files'
import type { WorkflowDisplayContext } from '#shared/workflow'
import { CollapsibleBox } from '../markdown/clamp.tsx'
import { CopyTextButton } from '../markdown/copy-text-button.tsx'
import { BiDirectionalMessageRow, MessageContent, UnderBubble } from './bubbles.ts'
import { PromptAttachments, PromptContextBlock } from './prompt-details.tsx'

/** As it was typed: with its line breaks, and with signs that would be Markdown elsewhere. */
const Words = styled(CollapsibleBox)`
  white-space: pre-wrap;
`

interface PromptBubbleProps {
  prompt: string
  attachments?: readonly Attachment[]
  context?: WorkflowDisplayContext
  /** Beside a button that copies the prompt. */
  postCopyRow?: ReactNode
}

/** What somebody asked for. */
export const PromptBubble = ({ prompt, attachments, context, postCopyRow }: PromptBubbleProps) => (
  <BiDirectionalMessageRow $isFlexEnd>
    <MessageContent $role="user">
      <PromptAttachments attachments={attachments} />
      <Words collapsedMaxHeight={160} toggleColor="inherit">
        {prompt}
      </Words>
      <PromptContextBlock context={context} />
    </MessageContent>
    {postCopyRow && (
      <UnderBubble>
        <CopyTextButton text={prompt} />
        {postCopyRow}
      </UnderBubble>
    )}
  </BiDirectionalMessageRow>
)
