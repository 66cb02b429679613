import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { MixinLines } from '#renderer/design-system/type'

const MAX_TITLE = 200

const look = css`
  margin: 0;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 1.125rem;
  font-weight: 600;
  line-height: 1.35;
`

export const SessionTitle = styled.h1`
  ${look}
  ${MixinLines(2)}
  overflow-wrap: anywhere;
`

const Field = styled.input`
  ${look}
  width: 100%;
  min-height: 2.5rem;
  padding: 0;
  border: 0;
  border-bottom: 2px solid ${({ theme }) => theme.color.accent};
  background: none;

  &:focus {
    outline: none;
  }
`

interface AiHistoryTitleEditorProps {
  title: string
  isEditing: boolean
  onRename(title: string): void
  onEnd(): void
}

/** The title of a session, which can be written anew in its place. */
export const AiHistoryTitleEditor = ({ title, isEditing, onRename, onEnd }: AiHistoryTitleEditorProps) =>
  isEditing ? (
    <TitleField title={title} onRename={onRename} onEnd={onEnd} />
  ) : (
    <SessionTitle>{title}</SessionTitle>
  )

const TitleField = ({ title, onRename, onEnd }: Omit<AiHistoryTitleEditorProps, 'isEditing'>) => {
  const { t } = useTranslation()
  const [draft, setDraft] = useState(title)
  const field = useRef<HTMLInputElement>(null)
  /** The field is left too when it goes away. */
  const isOver = useRef(false)
  const [opener] = useState(() => document.activeElement)
  useEffect(() => {
    field.current?.focus()
    field.current?.select()
  }, [])

  const end = (isWanted: boolean) => {
    if (isOver.current) return
    isOver.current = true
    const newTitle = draft.trim()
    if (isWanted && newTitle && newTitle !== title.trim()) onRename(newTitle)
    onEnd()
  }
  const press = (event: KeyboardEvent) => {
    // The Enter that ends a Japanese or Chinese word means that word alone.
    if (event.nativeEvent.isComposing) return
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    end(event.key === 'Enter')
    // The keyboard goes on from the button that led here, which the same Enter would press.
    event.preventDefault()
    if (opener instanceof HTMLElement) opener.focus()
  }
  return (
    <Field
      ref={field}
      value={draft}
      maxLength={MAX_TITLE}
      aria-label={t('common:aiHistory.rename.label')}
      onChange={({ target }) => setDraft(target.value)}
      onKeyDown={press}
      // Whoever looks into another program, or speaks to the panel, still has the focus here and comes back to it.
      onBlur={({ target }) => document.activeElement !== target && end(true)}
    />
  )
}
