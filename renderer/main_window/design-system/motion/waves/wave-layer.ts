export interface WaveShape {
  width: number
  height: number
  /** Height of the front layer's waves at full strength, in pixels. */
  amplitude: number
  layers: number
  /** Share of the amplitude that is drawn now. */
  strength: number
  /** Where in their movement the waves are, in radians. */
  phase: number
}

export interface WaveLayer {
  opacity: number
  points: readonly { x: number; y: number }[]
}

const PX_PER_POINT = 32
const FEWEST_PARTS = 24

/** The upper edge of one layer. Layers in front stand lower, swing less and faster, and are fainter. */
export const waveLayer = (index: number, shape: WaveShape, baseOpacity: number): WaveLayer => {
  const { width, height, amplitude, layers, strength, phase } = shape
  const depth = index / Math.max(1, layers - 1)
  const lift = 14 * strength
  const baseline = height * (0.35 + 0.5 * depth) - lift * (1 - depth)
  const swing = amplitude * (1 - 0.35 * depth) * strength
  const frequency = 2 + 0.35 * index
  const offset = phase * (0.8 + 0.12 * index) + 0.6 * index

  const parts = Math.max(FEWEST_PARTS, Math.floor(width / PX_PER_POINT))
  const points = Array.from({ length: parts + 1 }, (_, part) => {
    const x = (part * width) / parts
    return { x, y: baseline + swing * Math.sin((Math.PI * frequency * x) / width + offset) }
  })
  return { opacity: baseOpacity * (1 - 0.65 * depth), points }
}
