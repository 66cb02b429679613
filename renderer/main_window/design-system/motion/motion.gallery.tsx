import { useEffect, useState } from 'react'
import { styled, useTheme } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { IconCard } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { Column } from '#renderer/design-system/layout'
import {
  AnimatedBorderContainer,
  AnimatedContainer,
  AnimatedWavesBackground,
  Marquee,
  RadialWaveform,
  StepDots,
  TypewriterText,
} from '#renderer/design-system/motion'
import { BodyMedium, BodySmall, DisplayMedium } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Inside = styled.div`
  padding: 1rem;
  border-radius: 0.3125rem;
  background: ${({ theme }) => theme.color.card};
`

export const TypedTitle = () => {
  const { title, sentence, action } = useSampleTexts()
  const [run, setRun] = useState(0)
  const [isTitleDone, setIsTitleDone] = useState(false)
  return (
    <Column key={run}>
      <TypewriterText text={title} wordComponent={DisplayMedium} onComplete={() => setIsTitleDone(true)} />
      {isTitleDone && <TypewriterText text={sentence} speed={50} wordComponent={BodyMedium} />}
      <Button
        $color="secondary"
        $size="small"
        onClick={() => {
          setRun(run + 1)
          setIsTitleDone(false)
        }}
      >
        {action}
      </Button>
    </Column>
  )
}

export const OneAfterAnother = () => {
  const { topics, action } = useSampleTexts()
  const [trigger, setTrigger] = useState(true)
  return (
    <>
      <Button $color="secondary" $size="small" onClick={() => setTrigger(!trigger)}>
        {action}
      </Button>
      <div style={{ display: 'flex', gap: '1rem', width: '100%' }}>
        <AnimatedContainer trigger={trigger} fullWidth staggerDelay={200}>
          {topics.slice(0, 3).map(({ icon, title, text }) => (
            <IconCard key={title} name={icon} title={title} description={text} />
          ))}
        </AnimatedContainer>
      </div>
    </>
  )
}

export const Strips = () => {
  const items = useSampleTexts().topics.map(({ icon, title }) => ({ id: icon, icon, text: title }))
  return (
    <>
      <Marquee items={items} speed={20} />
      <Marquee items={items} speed={20} direction="right" layout="column" gap={64} />
    </>
  )
}

const useVoice = (bars: number) => {
  const [time, setTime] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setTime(performance.now()), 60)
    return () => clearInterval(timer)
  }, [])
  return Array.from({ length: bars }, (_, bar) => 0.5 + 0.5 * Math.sin(time / 200 + bar * 1.7))
}

export const VoiceRing = () => {
  const { color } = useTheme()
  return (
    <div style={{ padding: '2rem' }}>
      <RadialWaveform
        levels={useVoice(24)}
        size={80}
        strokeWidth={3}
        stroke={color.waveVoice}
        centerIcon={<Icon name="microphone" size={1.25} />}
      />
    </div>
  )
}

export const Steps = () =>
  [0, 1, 3].map((step) => <StepDots key={step} options={[1, 2, 3]} activeIndex={step} />)

export const BorderAtWork = () => {
  const { sentence } = useSampleTexts()
  const { color } = useTheme()
  return [true, false].map((isAnimating) => (
    <AnimatedBorderContainer
      key={String(isAnimating)}
      isAnimating={isAnimating}
      fallbackBorderColor={color.secondary}
    >
      <Inside>
        <BodySmall>{sentence}</BodySmall>
      </Inside>
    </AnimatedBorderContainer>
  ))
}

export const Waves = () => {
  const { action } = useSampleTexts()
  const [paused, setPaused] = useState(false)
  return (
    // A transform makes the band stay in here instead of at the bottom of the window.
    <div style={{ width: '100%', height: '14rem', overflow: 'hidden', transform: 'scale(1)' }}>
      <AnimatedWavesBackground paused={paused} />
      <Button $color="secondary" onClick={() => setPaused(!paused)}>
        {action}
      </Button>
    </div>
  )
}
