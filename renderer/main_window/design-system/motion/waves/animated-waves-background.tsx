import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { styled, useTheme } from 'styled-components'
import { useReducedMotion } from '../../hooks/index.ts'
import { waveColors } from '../../theme/decorations.ts'
import { Ramp } from './ramp.ts'
import { WaveDrawing } from './wave-drawing.ts'

const PAUSE_MS = 400

const Band = styled.canvas<{ $visible: boolean; $fadeMs: number; $enters: boolean }>`
  position: fixed;
  bottom: 0;
  left: 0;
  width: 100vw;
  opacity: ${({ $visible }) => ($visible ? 1 : 0)};
  pointer-events: none;

  @media (prefers-reduced-motion: no-preference) {
    transform: ${({ $visible }) => ($visible ? 'none' : 'translateY(1rem)')};
    transition:
      opacity ${({ $fadeMs }) => $fadeMs}ms ease,
      transform ${({ $fadeMs }) => $fadeMs}ms cubic-bezier(0.22, 1, 0.36, 1);

    @starting-style {
      opacity: ${({ $enters }) => ($enters ? 0 : 1)};
    }
  }
`

interface AnimatedWavesBackgroundProps {
  /** In pixels. */
  height?: number
  /** In radians a second. */
  speed?: number
  /** Of the front layer, in pixels. */
  amplitude?: number
  layers?: number
  visible?: boolean
  /** Calms the waves down until they rest. */
  paused?: boolean
  zIndex?: number
  fadeMs?: number
  enterMs?: number
  /** Fades in instead of being there at once. */
  enterOnMount?: boolean
  /** Share of the amplitude that is left at rest. */
  restAmp?: number
}

/** Soft waves along the bottom of the window, behind the page. */
export const AnimatedWavesBackground = ({
  height = 200,
  speed = 0.65,
  amplitude = 20,
  layers = 3,
  visible = true,
  paused = false,
  zIndex = -1,
  fadeMs = 600,
  enterMs = 800,
  enterOnMount = true,
  restAmp = 0.12,
}: AnimatedWavesBackgroundProps) => {
  const { mode } = useTheme()
  const isCalm = useReducedMotion() || paused
  const canvas = useRef<HTMLCanvasElement>(null)
  const drawing = useRef<WaveDrawing>(undefined)
  const entrance = useRef('')
  const [ramp] = useState(() => new Ramp({ strength: restAmp, speed: 0 }))

  const motion = useEffectEvent(() => ({ speed, amplitude, layers }))
  useEffect(() => {
    if (!canvas.current) return
    const look = { height, colors: waveColors[mode], opacity: mode === 'dark' ? 0.22 : 0.14 }
    const waves = new WaveDrawing(canvas.current, look, ramp, motion())
    drawing.current = waves
    return () => waves.end()
  }, [height, mode, ramp])

  useEffect(() => drawing.current?.move({ speed, amplitude, layers }), [speed, amplitude, layers])

  useEffect(() => {
    const now = performance.now()
    const rest = { strength: restAmp, speed: 0 }
    const isEntering = entrance.current !== `${enterMs} ${restAmp}`
    entrance.current = `${enterMs} ${restAmp}`
    if (isEntering) ramp.lead(rest, now, 0)
    ramp.lead(isCalm ? rest : { strength: 1, speed: 1 }, now, isEntering ? enterMs : PAUSE_MS)
    drawing.current?.wake()
  }, [isCalm, enterMs, restAmp, ramp])

  return (
    <Band
      ref={canvas}
      aria-hidden="true"
      $visible={visible}
      $fadeMs={fadeMs}
      $enters={enterOnMount}
      style={{ height, zIndex }}
    />
  )
}
