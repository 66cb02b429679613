import { useTranslation } from 'react-i18next'
import { styled, ThemeProvider, useTheme } from 'styled-components'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { sendFromRenderer } from '#renderer/messaging'
import { usePhiStore } from '#renderer/text-generation'
import { AI_INTRO_CHOICE } from '#shared/session'

/** Darkens the panel alone: a dialog's own backdrop would lie over the person's programs. */
const Scrim = styled.div`
  position: absolute;
  z-index: 2;
  inset: 0;
  border-radius: inherit;
  background: ${({ theme }) => theme.component.dialog.backdrop};
`

const answer = (choice: 'accepted' | 'dismissed') => {
  localStorage.setItem(AI_INTRO_CHOICE, choice)
  usePhiStore.getState().setShowDownloadPrompt(false)
}
const dismiss = () => answer('dismissed')
const accept = () => {
  answer('accepted')
  sendFromRenderer('models-download-for-texts')
  sendFromRenderer('models-download-for-workflows')
}

/** Asks once whether the model that writes texts may be fetched. */
export const ModelDownloadPrompt = () => {
  const { t } = useTranslation()
  const theme = useTheme()
  const isOpen = usePhiStore((state) => state.showDownloadPrompt)
  if (!isOpen) return null
  const dialog = { ...theme.component.dialog, backdrop: 'transparent' }
  return (
    <>
      <Scrim />
      <ThemeProvider theme={{ ...theme, component: { ...theme.component, dialog } }}>
        <ConfirmDialog
          open
          fullWidth
          maxWidth="sm"
          title={t('common:smartTasks.download.title')}
          description={t('common:smartTasks.download.description')}
          onClose={dismiss}
          onCancel={dismiss}
          cancelButtonText={t('common:smartTasks.download.cancel')}
          onConfirm={accept}
          confirmButtonText={t('common:smartTasks.download.confirm')}
          confirmIcon="download"
        />
      </ThemeProvider>
    </>
  )
}
