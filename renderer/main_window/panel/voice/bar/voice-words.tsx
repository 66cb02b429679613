import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useCurrentDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { Icon } from '#renderer/design-system/icons'
import { MixinLines } from '#renderer/design-system/type'
import { useVoiceCommandsStore } from '#renderer/speech'
import { LocalDeviceControlIds } from '#shared/commands'
import { controlPhrase, examplePhrases, phrasesForTerms } from '../phrases.ts'
import { useAwaitsTerms } from '../use-form-presses.ts'
import type { Heard } from './use-heard-text.ts'

/** The lines that people look at while they speak. They keep their height, so that nothing below it moves. */
const Lines = styled.div`
  display: flex;
  align-items: flex-start;
  gap: 0.375rem;
  width: 100%;
  height: 2.75rem;
  color: ${({ theme }) => theme.color.text};
  line-height: 1.375rem;

  svg {
    margin-top: 0.1875rem;
    color: ${({ theme }) => theme.color.success};
  }
`

/** The words that were heard. The end of a long text stays in view, for it was said last. */
const Words = styled.div`
  display: flex;
  flex-direction: column;
  justify-content: flex-end;
  max-height: 100%;
  font-weight: 500;
  overflow: hidden;
  overflow-wrap: anywhere;
`

/**
 * Two sentences, of which the second tells what to say. Where both find no room, it stands alone: the first wraps out
 * of sight as a whole. Only a phrase that is too long for all the room ends in “…”.
 */
const Hints = styled.div`
  display: flex;
  flex-flow: column-reverse wrap;
  justify-content: flex-end;
  width: 100%;
  height: 100%;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
  overflow: hidden;

  & > * {
    width: 100%;
    ${MixinLines(2)}
  }

  & > :first-child:not(:only-child) {
    order: 1;
  }
`

const Outcome = styled.span`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
`

/** Keeps to its line, for one that must not drive the other out. */
const Line = styled.div`
  ${MixinLines(1)}
`

const usePhraseOf = (controlId: string): string =>
  controlPhrase(
    controlId,
    useGlobalCustomControlsStore((state) => state.availableCustomControls),
  )

/** Sentences that can be said now, for people who haven't said anything yet. */
const Suggestions = () => {
  const { t } = useTranslation()
  const isDictationMode = useVoiceCommandsStore((state) => state.isDictationMode)
  const phrases = examplePhrases(useCurrentDeviceStore((state) => state.currentProfile))
  const phrase = usePhraseOf(LocalDeviceControlIds.NorvantaStopDictation)
  // Nothing else works then, and each takes a line.
  if (useAwaitsTerms())
    return (
      <Hints>
        {phrasesForTerms().map((phrases) => (
          <Line key={phrases}>{t('common:microphone.controls.examples', { phrases })}</Line>
        ))}
      </Hints>
    )
  const [prompt, hint] = isDictationMode
    ? ['dictationPrompt', phrase && t('common:microphone.controls.dictationEnd', { phrase })]
    : ['prompt', phrases && t('common:microphone.controls.examples', { phrases })]
  return (
    <Hints>
      <div>{t(`common:microphone.controls.${prompt}`)}</div>
      {hint && <div>{hint}</div>}
    </Hints>
  )
}

const Content = ({ text, hasActed, isUnknown }: Heard) => {
  const { t } = useTranslation()
  const isPaused = useVoiceCommandsStore((state) => state.isPaused)
  const isCaptureOnly = useVoiceCommandsStore((state) => state.isCaptureOnly)
  // People who can only speak have to know what still is heard.
  const wayBack = usePhraseOf(LocalDeviceControlIds.NorvantaResumeVoiceControls)
  if (isPaused) return wayBack
  if (isCaptureOnly)
    return (
      <Hints>
        <div>{t('common:microphone.controls.captureOnly')}</div>
        {wayBack && <div>{t('common:microphone.controls.captureOnlyEnd', { phrase: wayBack })}</div>}
      </Hints>
    )
  if (!text && !isUnknown) return <Suggestions />
  return (
    <>
      {text && <Words>{text}</Words>}
      {isUnknown && <Outcome>{t('common:microphone.controls.unknown')}</Outcome>}
      {hasActed && (
        <Icon
          name="checkCircle"
          weight="fill"
          size={1.0625}
          ariaLabel={t('common:microphone.controls.acted')}
        />
      )}
    </>
  )
}

/** Shows what was understood, and whether anything came of it. Its place is there before anybody is heard. */
export const VoiceWords = ({ isReady, ...heard }: Heard & { isReady: boolean }) => (
  <Lines role="status">{isReady && <Content {...heard} />}</Lines>
)
