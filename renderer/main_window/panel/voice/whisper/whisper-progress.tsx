import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { CircularProgress } from '#renderer/design-system/kit'
import { useVoiceCommandsStore } from '#renderer/speech'

const Line = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.75rem;
  font-variant-numeric: tabular-nums;
  line-height: 1.35;

  svg {
    flex-shrink: 0;
    width: 1rem;
    height: 1rem;
  }
`

/** Says why a new language or full stops don't come yet. Dictation works meanwhile. */
export const WhisperProgress = () => {
  const { t } = useTranslation()
  const isWanted = useVoiceCommandsStore((state) => state.isWhisperEnabled)
  const isLoading = useVoiceCommandsStore(
    ({ isLoadingModel, loadingModelItems }) => isLoadingModel || loadingModelItems.length > 0,
  )
  const percent = Math.floor(useVoiceCommandsStore((state) => state.loadingModelProgress))
  if (!isWanted || !isLoading) return null
  return (
    <Line>
      <CircularProgress value={percent || undefined} />
      <span role="status">{t('common:dictation.preparing')}</span>
      {percent > 0 && <span>{percent}%</span>}
    </Line>
  )
}
