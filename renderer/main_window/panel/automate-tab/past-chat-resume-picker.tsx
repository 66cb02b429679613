import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useSolidWindow } from '#renderer/composer'
import { useShownRequestStore } from '#renderer/context'
import { Suggestions } from '#renderer/design-system/fields'
import { Icon } from '#renderer/design-system/icons'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { LabelXSmall } from '#renderer/design-system/type'
import { clearAutomateThread } from '#renderer/workflow/run'
import { useHasThread, useIsRunOpen } from '#renderer/workflow/thread'
import { formatDate } from '#shared/lib'
import { borderRadius } from '#shared/theme'
import { showPastChat } from './show-past-chat.ts'
import { useHasPastChats, usePastChats } from './use-past-chats.ts'

const Caption = styled(LabelXSmall).attrs({ as: 'label' })<{ htmlFor: string }>`
  display: block;
  margin-bottom: 0.25rem;
  color: ${({ theme }) => theme.color.textBodyLight};
`

const Row = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
`

const Field = styled.div<{ $isContinuing: boolean }>`
  display: flex;
  flex: 1;
  align-items: center;
  gap: 0.625rem;
  min-width: 0;
  min-height: 2.5rem;
  padding-inline: 0.75rem;
  border: 1px solid ${({ theme, $isContinuing }) => ($isContinuing ? theme.color.accent : theme.input.border)};
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.input.background};
  color: ${({ theme, $isContinuing }) => ($isContinuing ? theme.color.accent : theme.color.textBodyLight)};

  &:focus-within {
    border-color: ${({ theme }) => theme.color.accent};
    box-shadow: 0 0 0 1px ${({ theme }) => theme.color.accent};
  }

  /* While a run goes on it only names the chat. */
  &:has(input:read-only) {
    padding-inline: 0;
    border-color: transparent;
    background: none;
  }

  input {
    flex: 1;
    min-width: 0;
    min-height: 2.375rem;
    padding: 0;
    border: 0;
    outline: none !important;
    background: none;
    color: ${({ theme }) => theme.color.text};
    font: inherit;
    font-size: 0.875rem;
    text-overflow: ellipsis;
  }

  input::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    opacity: 1;
  }
`

const words = 'common:smartTasks.aiWorkflows.resume'

/** Finds a past chat to go on with. */
export const PastChatResumePicker = () => {
  const { t, i18n } = useTranslation()
  const id = useId()
  const input = useRef<HTMLInputElement>(null)
  const frame = useRef<HTMLDivElement>(null)
  /** The keyboard comes back to the field without anybody wanting the list. */
  const staysClosed = useRef(false)
  const [isWanted, setIsOpen] = useState(false)
  const [typed, setTyped] = useState<string | null>(null)
  const [highlighted, setHighlighted] = useState<string | null>(null)
  const continued = useShownRequestStore((state) => state.continueFromSession)
  const hasThread = useHasThread()
  const hasPastChats = useHasPastChats()
  const isBusy = useIsRunOpen()
  const isOpen = isWanted && !isBusy
  const { items, isLoading, query } = usePastChats(isOpen, typed ?? '')
  useSolidWindow(isOpen)

  const canClear = continued !== null || hasThread
  if (!canClear && !hasPastChats) return null

  const open = () => {
    if (!staysClosed.current) setIsOpen(true)
    staysClosed.current = false
  }
  const close = () => {
    setIsOpen(false)
    setTyped(null)
    setHighlighted(null)
  }
  const choose = (chosen: string) => {
    const session = items.find((item) => item.id === chosen)
    close()
    if (session) void showPastChat(session.id, session.title || t('common:aiHistory.title'))
  }
  const clear = () => {
    clearAutomateThread()
    close()
    staysClosed.current = document.activeElement !== input.current
    input.current?.focus()
  }
  const move = (step: 1 | -1) => {
    if (!isOpen) return open()
    const from = items.findIndex((item) => item.id === highlighted)
    const next = from < 0 && step < 0 ? items.length - 1 : (from + step + items.length) % items.length
    setHighlighted(items[next]?.id ?? null)
  }
  const actions: Readonly<Record<string, () => void>> = {
    ArrowDown: () => move(1),
    ArrowUp: () => move(-1),
    ...(isOpen && { Escape: close, Enter: () => choose(highlighted ?? items[0]?.id ?? '') }),
  }
  const act = (event: KeyboardEvent) => {
    const action = event.nativeEvent.isComposing ? undefined : actions[event.key]
    if (!action) return
    event.preventDefault()
    event.stopPropagation()
    action()
  }
  const nothing = query ? t(`${words}.noMatches`, { query }) : t(`${words}.empty`)
  return (
    <div>
      <Caption htmlFor={`${id}-input`}>{t(`${words}.${continued ? 'continuing' : 'title'}`)}</Caption>
      <Row>
        <Field ref={frame} $isContinuing={continued !== null}>
          <Icon name="history" size={1.125} />
          <input
            ref={input}
            id={`${id}-input`}
            role="combobox"
            autoComplete="off"
            aria-label={t(`${words}.title`)}
            aria-expanded={isOpen}
            aria-controls={isOpen ? id : undefined}
            aria-activedescendant={
              highlighted ? `${id}-${items.findIndex((item) => item.id === highlighted)}` : undefined
            }
            placeholder={t(`${words}.searchPlaceholder`)}
            readOnly={isBusy}
            value={typed ?? continued?.title ?? ''}
            onChange={({ target }) => {
              setTyped(target.value)
              setIsOpen(true)
            }}
            onFocus={open}
            onClick={open}
            onBlur={close}
            onKeyDown={act}
          />
        </Field>
        {canClear && (
          <TinyIconButton
            icon="close"
            variant="diminished"
            label={t(`${words}.clear`)}
            tooltip={t(`${words}.clear`)}
            onClick={clear}
          />
        )}
      </Row>
      <Suggestions
        id={id}
        label={t(`${words}.title`)}
        frame={frame}
        isOpen={isOpen}
        options={items.map(({ id: value, title, updatedAt }) => ({
          value,
          label: title || t('common:aiHistory.title'),
          detail: formatDate(updatedAt, i18n.language) || t('common:interrupted'),
        }))}
        chosen={continued?.id}
        highlighted={highlighted}
        noOptionsText={isLoading ? t('common:loading') : nothing}
        onChoose={choose}
        onClose={close}
      />
    </div>
  )
}
