import { useEffect, useRef } from 'react'
import { styled } from 'styled-components'
import { useReducedMotion } from '#renderer/design-system/hooks'
import {
  followTones,
  selectHoldDictationListening,
  selectHoldDictationVisible,
  useVoiceCommandsStore,
} from '#renderer/speech'
import { useVoiceAudio } from '../use-voice-audio.ts'
import { useCommandFlash } from './use-flash.ts'

const BARS = 15
const HEIGHT = 42
const RESTING = 1 / HEIGHT
const SMALLEST = 0.04
const TONES = 512

/** The tones of each bar: the deeper they are, the fewer share one, as ears hear them. */
const tonesOf = Array.from({ length: BARS }, (_, bar) => {
  const from = Math.max(1, Math.floor(TONES ** (bar / BARS)))
  return [from, Math.max(from + 1, Math.floor(TONES ** ((bar + 1) / BARS)))] as const
})

const Waves = styled.svg<{ $isDictating: boolean }>`
  flex-shrink: 0;
  width: 3.6875rem;
  height: 2.625rem;
  fill: ${({ theme, $isDictating }) => theme.color[$isDictating ? 'waveDictation' : 'waveVoice']};

  rect {
    transform: scaleY(${RESTING});
    transform-box: fill-box;
    transform-origin: center;
    transition: transform 0.06s linear;
  }
`

/** Moves by itself until there is a microphone. */
const swell = (bar: number, ms: number): number => {
  const wave = 0.5 + 0.3 * Math.sin(ms / 280 + 0.9 * bar) + 0.2 * Math.sin(ms / 133 + 2.7 * bar)
  return wave * (1 - (0.6 * Math.abs(bar - 7)) / 7)
}

const averageOf = (tones: Uint8Array, [from, to]: readonly [number, number]): number =>
  tones.subarray(from, to).reduce((sum, tone) => sum + tone, 0) / (to - from)

/** Shows people that they are heard. */
export const VoiceWaveform = () => {
  const drawing = useRef<SVGSVGElement>(null)
  const isStill = useReducedMotion()
  const isFlashing = useCommandFlash()
  const { audioContext, mediaStream } = useVoiceAudio()
  const isDictating = useVoiceCommandsStore(
    (state) => state.isDictationMode || selectHoldDictationVisible(state),
  )
  const isResting = useVoiceCommandsStore((state) =>
    selectHoldDictationVisible(state) ? !selectHoldDictationListening(state) : state.isPaused,
  )

  useEffect(() => {
    const draw = (levelOf: (bar: number) => number) => {
      for (const [bar, shape] of [...(drawing.current?.children ?? [])].entries())
        (shape as SVGRectElement).style.transform = `scaleY(${levelOf(bar)})`
    }
    if (isResting) return draw(() => RESTING)
    if (audioContext && mediaStream)
      return followTones(audioContext, mediaStream, (tones) =>
        draw((bar) => {
          const level = (averageOf(tones, tonesOf[bar] ?? [0, 1]) / 255) ** 1.3
          return Math.min(1, Math.max(SMALLEST, level))
        }),
      )
    const move = (ms: number) => {
      draw((bar) => Math.max(SMALLEST, swell(bar, ms)))
      frame = requestAnimationFrame(move)
    }
    let frame = requestAnimationFrame(move)
    return () => cancelAnimationFrame(frame)
  }, [audioContext, mediaStream, isResting])

  if (isStill) return null
  return (
    <Waves
      ref={drawing}
      viewBox={`0 0 59 ${HEIGHT}`}
      aria-hidden="true"
      $isDictating={isDictating || isFlashing}
    >
      {tonesOf.map((_, bar) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place.
        <rect key={bar} x={4 * bar} width={3} height={HEIGHT} rx={0.5} />
      ))}
    </Waves>
  )
}
