import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { useReducedMotion } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { commandTypesDisplay } from '#shared/commands'
import { borderRadius } from '#shared/theme'

const CHANGE_MS = 1500

const inputs = [
  'smartTasks',
  'voice',
  'smartTasks',
  'expression',
  'voice',
  'hotkey',
  'smartTasks',
  'head',
  'voice',
] as const
const programs = [
  { name: 'YouTube', icon: 'youtube' },
  { name: 'Gmail', icon: 'google' },
  { name: 'LinkedIn', icon: 'linkedin' },
  { name: 'Twitch', icon: 'twitch' },
  { name: 'Amazon', icon: 'amazon' },
  { name: 'Doom', icon: 'doomLogo' },
] as const

const Frame = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  align-self: stretch;
  padding: 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};

  & > button {
    align-self: flex-end;
  }
`

const Line = styled.p`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  margin: 0;
`

/** Tells by examples what people use, and for which programs. The two take turns in changing. */
export const UseCaseSlider = () => {
  const { t } = useTranslation()
  const isStill = useReducedMotion()
  const [isPaused, setIsPaused] = useState(true)
  const [changes, setChanges] = useState(0)
  useEffect(() => setIsPaused(isStill), [isStill])
  useEffect(() => {
    if (isPaused) return
    const timer = setInterval(() => setChanges((before) => before + 1), CHANGE_MS)
    return () => clearInterval(timer)
  }, [isPaused])

  // The input changes first.
  const input = inputs[(Math.ceil(changes / 2) - 1) % inputs.length] ?? 'head'
  const program = programs[Math.floor(changes / 2) % programs.length] ?? programs[0]
  const { icon, title } = commandTypesDisplay[input]
  return (
    <Frame>
      <EasyButton
        $color="simple"
        startIcon={isPaused ? 'play' : 'pause'}
        onClick={() => setIsPaused(!isPaused)}
      >
        {t(isPaused ? 'common:play' : 'common:pause')}
      </EasyButton>
      <Line>
        {t('tour:onboarding.useCaseSlider.context')} <Icon name={icon} size={2} /> {t(title)}
      </Line>
      <Line>
        {t(`tour:onboarding.useCaseSlider.${input === 'smartTasks' ? 'create' : 'control'}`)}{' '}
        <Icon name={program.icon} size={2} /> {program.name}
      </Line>
    </Frame>
  )
}
