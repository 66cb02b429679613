import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useShownRequestStore } from '#renderer/context'
import { FooterButton } from '#renderer/design-system/actions'
import { Button } from '#renderer/design-system/buttons'
import { useCopiedFlash } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import { MixinGrowIn } from '#renderer/design-system/motion'
import { TextStatus } from '#renderer/design-system/progress'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'
import { CREATE_TASKS, isCreateMode, type PanelMode } from '#renderer/modes'
import { usePhiStore } from '#renderer/text-generation'
import { chunkProgressPercent } from '#shared/models'
import { focusField, WAITS_FOR_ANSWER } from '../focus/index.ts'
import { useKeptText } from '../text-tasks/index.ts'

const Block = styled.div`
  ${MixinGrowIn}
`

const Copy = styled(Button)<{ $isCopied: boolean }>`
  && {
    border-color: transparent;
    background: ${({ theme, $isCopied }) => theme.banner[$isCopied ? 'warning' : 'accent'].text};
    color: ${({ theme, $isCopied }) => theme.banner[$isCopied ? 'warning' : 'accent'].background};
  }

  &&:hover {
    background: ${({ theme, $isCopied }) => theme.banner[$isCopied ? 'warning' : 'accent'].background};
    color: ${({ theme, $isCopied }) => theme.banner[$isCopied ? 'warning' : 'accent'].text};
  }
`

const StopTextGenerationButton = () => {
  const { t } = useTranslation()
  const stop = () => {
    usePhiStore.getState().handleStop()
    // The button is gone now, and the keyboard shouldn't be with it.
    focusField()
  }
  return (
    <Tooltip text={t('common:stop')}>
      <FooterButton $borderless aria-label={t('common:stop')} onClick={stop}>
        <Icon name="stop" size={1.25} weight="fill" />
      </FooterButton>
    </Tooltip>
  )
}

const CopyLastGeneratedTextButton = () => {
  const { t } = useTranslation()
  const text = usePhiStore((state) => state.lastGeneratedText)
  const [isCopied, flash] = useCopiedFlash()
  if (!text) return null
  const copy = async () => {
    try {
      await invokeFromRenderer('computer-copy-text', text)
    } catch (error) {
      return console.error('The text could not be copied:', error)
    }
    flash()
    setTimeout(() => {
      const { lastGeneratedText, setHasSkippedTyping } = usePhiStore.getState()
      // The next text may wait to be copied by then.
      if (lastGeneratedText === text) setHasSkippedTyping(false)
    }, 2000)
  }
  return (
    <Copy $isCopied={isCopied} onClick={copy}>
      <Icon name={isCopied ? 'check' : 'duplicate'} />
      {t('common:textGeneration.skipTyping.copyLastGeneratedText')}
    </Copy>
  )
}

const describeRun = (mode: PanelMode) =>
  isCreateMode(mode) ? CREATE_TASKS[mode].inBackgroundKey : 'common:smartTasks.runningInBackground.generic'
const describeProgress = (mode: PanelMode) =>
  isCreateMode(mode) ? CREATE_TASKS[mode].progressKey : 'common:smartTasks.processing'

/** Says why a text or a model didn't come. What was asked for still stands in the field. */
const Failure = ({ children }: { children: ReactNode }) => {
  const { t } = useTranslation()
  const canRetry = usePhiStore((state) => state.lastRequest !== null)
  const retry = () => {
    usePhiStore.getState().retry()
    focusField()
  }
  return (
    <TextStatus
      state="failed"
      title={t('common:textGeneration.failed')}
      action={
        <>
          {canRetry && (
            <Button $color="secondary" $size="small" startIcon="sync" onClick={retry}>
              {t('common:smartTasks.aiWorkflows.retry.label')}
            </Button>
          )}
          <TinyIconButton
            icon="closeX"
            label={t('common:close')}
            onClick={() => {
              usePhiStore.getState().terminateRenderStates()
              focusField()
            }}
          />
        </>
      }
    >
      {children}
    </TextStatus>
  )
}

/** The state of a text that isn't typed at the moment, and what can be done about it. */
export const TextGenerationStatus = () => {
  const { t } = useTranslation()
  const { mode } = useShownRequestStore((state) => state.lastSubmittedPanelMode)
  const { generatingText, skipTyping, chunkProgress, error } = usePhiStore()
  const kept = useKeptText()
  const progress = chunkProgressPercent(chunkProgress)
  const isInBackground = skipTyping && generatingText
  return (
    <>
      {(isInBackground || progress) && (
        <Block>
          <TextStatus state="running" action={<StopTextGenerationButton />}>
            {t(progress ? describeProgress(mode) : describeRun(mode), { progress })}
          </TextStatus>
        </Block>
      )}
      {kept && (
        <Block {...WAITS_FOR_ANSWER}>
          <TextStatus state="done" action={<CopyLastGeneratedTextButton />}>
            {kept}
          </TextStatus>
        </Block>
      )}
      {error && (
        <Block {...WAITS_FOR_ANSWER}>
          <Failure>{error}</Failure>
        </Block>
      )}
    </>
  )
}
