import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import {
  CloseCross,
  DialogActions,
  DialogTitleWrap,
  DisplayDialogTitle,
  StyledDialogContent,
  StyledDialogContentText,
} from '#renderer/design-system/dialogs'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { formatFileSize } from '#renderer/models'
import { readListCopy } from '#renderer/session'
import { usePhiStore } from '#renderer/text-generation'
import type { GenAIModelConfig } from '#shared/cloud'
import { GENAI_MODEL_CONFIGS_CACHE } from '#shared/session'
import { boxShadow } from '#shared/theme'
import { focusField, WAITS_FOR_ANSWER } from '../focus/index.ts'
import { answerModelQuestion, lookForOffer, useModelOfferStore } from '../store/index.ts'

/** Nobody has read the question before. */
const READING_MS = 1000

/** The taller of the question and what it covers decides the height, so that neither is cut off. */
const Stack = styled.div`
  display: grid;
  grid-template-columns: minmax(0, 1fr);

  & > * {
    grid-area: 1 / 1;
  }
`

const Covered = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;

  &[inert] {
    opacity: 0.3;
  }
`

const Frame = styled.section`
  position: relative;
  z-index: 1;
  align-self: start;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${({ theme }) => theme.component.dialog.borderRadius};
  background: ${({ theme }) => theme.color.background};
  box-shadow: ${boxShadow.overlay};

  &:focus {
    outline: none;
  }
`

const answer = (choice: Parameters<typeof answerModelQuestion>[0]) => {
  // Its buttons go away, and the keyboard must not go with them.
  focusField()
  answerModelQuestion(choice)
}
const dismiss = () => answer('dismissed')
const accept = () => answer('accepted')

/** How much there is to fetch, as soon as that is known. */
const useModelSize = (): string | null => {
  const [size, setSize] = useState<string | null>(null)
  useEffect(() => {
    const find = async () => {
      const chosen = await invokeFromRenderer('models-chosen-name')
      const models = readListCopy<GenAIModelConfig>(GENAI_MODEL_CONFIGS_CACHE)
      const { fileSizeMb } = models.find(({ name }) => name === chosen) ?? {}
      if (fileSizeMb) setSize(formatFileSize(fileSizeMb))
    }
    find().catch(() => undefined)
  }, [])
  return size
}

interface PromptProps extends ComponentProps<typeof DialogActions> {
  title: string
  text: ReactNode
}

const Prompt = ({ title, text, ...choices }: PromptProps) => {
  const titleId = useId()
  const textId = useId()
  const frame = useRef<HTMLElement>(null)
  const [shownAt] = useState(() => performance.now())
  // Somebody who can't see it hears it. A letter still leads to the field.
  useEffect(() => {
    frame.current?.focus()
    // Where the keyboard went back to another program with the text, only the system tells them.
    const told = document.getElementById(textId)?.textContent ?? ''
    sendFromRenderer('shell-notify', { title, text: told })
    return () => sendFromRenderer('shell-notify', null)
  }, [title, textId])
  /** The Enter that sent the text may be pressed twice by a hand that trembles. */
  const confirm = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.target !== event.currentTarget) return
    const isMeant = !event.repeat && !choices.confirmDisabled && performance.now() - shownAt > READING_MS
    if (!isMeant) return
    // The field has the keyboard then, and would take the key for a new line.
    event.preventDefault()
    choices.onConfirm?.()
  }
  return (
    <Frame
      {...WAITS_FOR_ANSWER}
      ref={frame}
      role="dialog"
      tabIndex={-1}
      aria-labelledby={titleId}
      aria-describedby={textId}
      onKeyDown={confirm}
    >
      <DialogTitleWrap>
        <DisplayDialogTitle id={titleId}>{title}</DisplayDialogTitle>
        <CloseCross choices={choices} onClose={dismiss} />
      </DialogTitleWrap>
      <StyledDialogContent>
        <StyledDialogContentText id={textId}>{text}</StyledDialogContentText>
      </StyledDialogContent>
      <DialogActions {...choices} />
    </Frame>
  )
}

const Question = () => {
  const { t } = useTranslation()
  const size = useModelSize()
  return (
    <Prompt
      title={t('common:smartTasks.download.title')}
      text={
        <>
          {t('common:smartTasks.download.description')}
          {size && ` ${t('common:smartTasks.download.size', { size: size.replace(' ', '\u00A0') })}`}
        </>
      }
      onCancel={dismiss}
      cancelButtonText={t('common:smartTasks.download.cancel')}
      onConfirm={accept}
      confirmButtonText={t('common:smartTasks.download.confirm')}
      confirmIcon="download"
    />
  )
}

/** Says that there is no model to ask about. */
const NoOffer = () => {
  const { t } = useTranslation()
  const [search, setSearch] = useState<'running' | 'failed'>()
  const retry = async () => {
    setSearch('running')
    await lookForOffer()
    setSearch('failed')
  }
  return (
    <Prompt
      title={t('common:smartTasks.download.noOffer.title')}
      text={
        <span role="status">
          {t(`common:smartTasks.download.noOffer.${search === 'failed' ? 'still' : 'description'}`)}
        </span>
      }
      onCancel={dismiss}
      cancelButtonText={t('common:close')}
      onConfirm={() => void retry()}
      confirmButtonText={t('common:smartTasks.aiWorkflows.retry.label')}
      confirmIcon={search === 'running' ? 'circularProgress' : 'sync'}
      confirmDisabled={search === 'running'}
    />
  )
}

/**
 * Asks whether the model may be fetched that the first text or job needs, in front of what stands below the field.
 */
export const ModelDownloadPrompt = ({ children }: { children: ReactNode }) => {
  const isOpen = usePhiStore((state) => state.showDownloadPrompt)
  const isOffered = useModelOfferStore((state) => state.isOffered)
  return (
    <Stack>
      {isOpen && (isOffered ? <Question /> : <NoOffer />)}
      <Covered inert={isOpen}>{children}</Covered>
    </Stack>
  )
}
