import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import { ChipRow } from '#renderer/design-system/composer'
import { type ContextMention, MentionChips } from '#renderer/extensions/mentions'
import { AttachmentsOutsideWorkspaceNotice, ImageInputNotice } from './attachment-notices.tsx'
import { AttachmentsRow } from './attachments.tsx'
import { ContextPill } from './context-pill.tsx'

interface RequestPartsProps {
  context: PanelContextValue | null
  onRemoveContext(): void
  attachments: readonly PanelAttachment[]
  onRemove(path: string): void
  onRemoveAll(): void
  /** Left out where no skills and connectors can be chosen. */
  mention?: ContextMention | undefined
}

/** What goes with the next text, and what of it the assistant can't use. */
export const RequestParts = ({
  context,
  onRemoveContext,
  attachments,
  onRemove,
  onRemoveAll,
  mention,
}: RequestPartsProps) => (
  <>
    {(context || attachments.length > 0 || (mention && mention.selected.length > 0)) && (
      <ChipRow>
        {mention && <MentionChips mention={mention} />}
        {context && <ContextPill value={context} onRemove={onRemoveContext} />}
        <AttachmentsRow attachments={attachments} onRemove={onRemove} onRemoveAll={onRemoveAll} />
      </ChipRow>
    )}
    <ImageInputNotice attachments={attachments} />
    <AttachmentsOutsideWorkspaceNotice attachments={attachments} />
  </>
)
