import type { ReactNode } from 'react'
import { stripHelpLinks } from '#shared/help-links'
import { extractResultUrls } from '../../run-data/index.ts'
import { CopyTextButton } from '../markdown/copy-text-button.tsx'
import { CopyableMarkdown } from '../markdown/copyable-markdown.tsx'
import { BiDirectionalMessageRow, MessageContent, UnderBubble } from './bubbles.ts'
import { SourceLinks } from './source-links.tsx'

interface WorkflowMessageBlockProps {
  content: string
  /** In the bubble, below the answer. */
  footer?: ReactNode
  postBubbleRow?: ReactNode
  postCopyRow?: ReactNode
  /** Copied along with the answer. */
  copyAppendix?: string
}

/** An answer of the assistant. */
export const WorkflowMessageBlock = ({
  content,
  footer,
  postBubbleRow,
  postCopyRow,
  copyAppendix = '',
}: WorkflowMessageBlockProps) => {
  const copied = [stripHelpLinks(content), copyAppendix].filter((text) => text.trim()).join('\n\n')
  if (!content && !footer) return null
  return (
    <BiDirectionalMessageRow $isFlexEnd={false}>
      <MessageContent $role="assistant">
        {content && <CopyableMarkdown content={content} />}
        <SourceLinks urls={extractResultUrls(content)} />
        {footer}
      </MessageContent>
      {postBubbleRow}
      {copied && (
        <UnderBubble>
          <CopyTextButton text={copied} />
          {postCopyRow}
        </UnderBubble>
      )}
    </BiDirectionalMessageRow>
  )
}
