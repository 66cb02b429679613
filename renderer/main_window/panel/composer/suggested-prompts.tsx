import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useCurrentDeviceStore } from '#renderer/controls'
import { ChipRow, QuietPill } from '#renderer/design-system/composer'
import { MixinTruncate } from '#renderer/design-system/type'
import { goToEnd, writeOver } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** Prompts are higher to press than they look, which is room enough. */
const Row = styled(ChipRow)`
  row-gap: 0;
`

const Prompt = styled(QuietPill)`
  max-width: 100%;
  font-size: 0.8125rem;
`

const Text = styled.span`
  ${MixinTruncate}
`

/** What people have noted in their app controls to ask for again. One that is chosen can still be changed. */
export const SuggestedPrompts = ({ onChoose }: { onChoose(prompt: string): void }) => {
  const { t } = useTranslation()
  const mode = useDesktopPanelStore((state) => state.panelMode)
  const isEmpty = useDesktopPanelStore((state) => !state.composerText)
  const configuration = useCurrentDeviceStore((state) => state.currentProfile?.configuration)
  const noted = {
    generate: configuration?.suggestedGeneratePrompts,
    rewrite: configuration?.suggestedRewritePrompts,
  }
  const prompts = (mode === 'generate' || mode === 'rewrite' ? noted[mode] : null) ?? []
  // A blank at its end is where people go on writing.
  const offered = new Set(prompts.filter((prompt) => prompt.trim()))
  if (!isEmpty || offered.size === 0) return null

  const choose = (prompt: string) => {
    onChoose(prompt)
    writeOver(prompt)
    goToEnd()
  }
  return (
    <Row role="group" aria-label={t('common:profile.suggestedPrompts.title')}>
      {[...offered].map((prompt) => (
        <Prompt key={prompt} type="button" title={prompt} onClick={() => choose(prompt)}>
          <Text>{prompt}</Text>
        </Prompt>
      ))}
    </Row>
  )
}
