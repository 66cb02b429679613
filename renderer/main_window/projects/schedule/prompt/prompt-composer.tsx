import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { attachmentActions, ComposerContextSelector, DropArea, RequestParts } from '#renderer/composer'
import { InputShell, ShellTextArea } from '#renderer/design-system/composer'
import { ComposerMentionMenu, useContextMention } from '#renderer/extensions/mentions'
import type { PromptDraft } from './prompt-draft.ts'

interface ScheduledTaskPromptComposerProps {
  /** With which it begins. */
  initial: PromptDraft
  /** Of the element that names the field. */
  labelId: string
  /** Told with every change, and once at the beginning. */
  onChange(draft: PromptDraft): void
  /** Below the field. */
  children?: ReactNode
}

/** Where people write what a task does. */
export const ScheduledTaskPromptComposer = ({
  initial,
  labelId,
  onChange,
  children,
}: ScheduledTaskPromptComposerProps) => {
  const { t } = useTranslation()
  const field = useRef<HTMLTextAreaElement>(null)
  const [draft, setDraft] = useState(initial)
  const change = (part: Partial<PromptDraft>) => setDraft((before) => ({ ...before, ...part }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever listens may be another function each time
  useEffect(() => onChange(draft), [draft])
  const files = useMemo(
    () =>
      attachmentActions((next) =>
        setDraft((before) => ({ ...before, attachments: next(before.attachments) })),
      ),
    [],
  )
  const { goal, context, attachments, selectedSkillIds, selectedMcpServerIds } = draft
  const mention = useContextMention({
    field,
    value: goal,
    setValue: (text) => change({ goal: text }),
    enabled: true,
    chosen: { skill: selectedSkillIds, tool: selectedMcpServerIds },
    setChosen: ({ skill = [], tool = [] }) => change({ selectedSkillIds: skill, selectedMcpServerIds: tool }),
  })
  return (
    <DropArea onDrop={files.add}>
      <InputShell
        id="scheduled-task-prompt-composer"
        variant="control"
        footerLeading={
          <ComposerContextSelector
            value={context}
            onChange={(chosen) => change({ context: chosen })}
            onAddPaths={files.add}
            mention={mention}
          />
        }
      >
        <ShellTextArea
          ref={field}
          rows={3}
          aria-labelledby={labelId}
          placeholder={t('common:scheduledTasks.composer.placeholder')}
          value={goal}
          onChange={mention.handleChange}
          onKeyDown={mention.handleKeyDown}
          {...mention.fieldProps}
        />
        <ComposerMentionMenu mention={mention} anchor={field} />
        <RequestParts
          context={context}
          onRemoveContext={() => change({ context: null })}
          attachments={attachments}
          onRemove={files.remove}
          onRemoveAll={files.removeAll}
          mention={mention}
        />
      </InputShell>
      {children}
    </DropArea>
  )
}
