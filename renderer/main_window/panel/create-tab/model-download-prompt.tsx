import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import {
  DialogActions,
  DialogTitleWrap,
  DisplayDialogTitle,
  StyledDialogContent,
  StyledDialogContentText,
} from '#renderer/design-system/dialogs'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { usePhiStore } from '#renderer/text-generation'
import { boxShadow } from '#shared/theme'
import { focusField } from '../focus/index.ts'
import { answerModelQuestion } from '../store/index.ts'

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
`

/** Darkens the panel alone. The field above stays at hand for whoever writes. */
const Scrim = styled.div`
  position: absolute;
  z-index: 2;
  inset: 0;
  border-radius: inherit;
  background: ${({ theme }) => theme.component.dialog.backdrop};
  pointer-events: none;
`

const Frame = styled.section`
  position: relative;
  z-index: 3;
  align-self: start;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${({ theme }) => theme.component.dialog.borderRadius};
  background: ${({ theme }) => theme.color.background};
  box-shadow: ${boxShadow.overlay};
`

const answer = (choice: Parameters<typeof answerModelQuestion>[0]) => {
  // Its buttons go away, and the keyboard must not go with them.
  focusField()
  answerModelQuestion(choice)
}
const dismiss = () => answer('dismissed')
const accept = () => answer('accepted')

const Question = () => {
  const { t } = useTranslation()
  const titleId = useId()
  const textId = useId()
  return (
    <Frame role="dialog" aria-labelledby={titleId} aria-describedby={textId}>
      <DialogTitleWrap>
        <DisplayDialogTitle id={titleId}>{t('common:smartTasks.download.title')}</DisplayDialogTitle>
        <TinyIconButton icon="closeX" label={t('common:close')} onClick={dismiss} />
      </DialogTitleWrap>
      <StyledDialogContent>
        <StyledDialogContentText id={textId}>
          {t('common:smartTasks.download.description')}
        </StyledDialogContentText>
      </StyledDialogContent>
      <DialogActions
        onCancel={dismiss}
        cancelButtonText={t('common:smartTasks.download.cancel')}
        onConfirm={accept}
        confirmButtonText={t('common:smartTasks.download.confirm')}
        confirmIcon="download"
      />
    </Frame>
  )
}

/**
 * Asks once whether the model that writes texts may be fetched, in front of what stands below the field. It
 * comes by itself, so it leaves the keyboard where it is.
 */
export const ModelDownloadPrompt = ({ children }: { children: ReactNode }) => {
  const isOpen = usePhiStore((state) => state.showDownloadPrompt)
  return (
    <Stack>
      {isOpen && <Scrim />}
      {isOpen && <Question />}
      <Covered inert={isOpen}>{children}</Covered>
    </Stack>
  )
}
