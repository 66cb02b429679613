import type { Ramp } from './ramp.ts'
import { type WaveShape, waveLayer } from './wave-layer.ts'

export interface WaveLook {
  height: number
  /** One for each layer; they begin again when there are more layers. */
  colors: readonly string[]
  opacity: number
}

export interface WaveMotion extends Pick<WaveShape, 'amplitude' | 'layers'> {
  /** Of the phase, in radians a second. */
  speed: number
}

const SHARPEST = 2

/** Draws waves on a canvas, frame by frame, for as long as they move. */
export class WaveDrawing {
  readonly #canvas: HTMLCanvasElement
  readonly #look: WaveLook
  readonly #ramp: Ramp
  #motion: WaveMotion
  #phase = 0
  #lastFrameAt: number | undefined
  #frame: number | undefined

  constructor(canvas: HTMLCanvasElement, look: WaveLook, ramp: Ramp, motion: WaveMotion) {
    this.#canvas = canvas
    this.#look = look
    this.#ramp = ramp
    this.#motion = motion
    window.addEventListener('resize', this.#fit)
    this.#fit()
  }

  move(motion: WaveMotion): void {
    this.#motion = motion
    this.wake()
  }

  /** The pace has changed: goes on if it stood still. */
  wake(): void {
    this.#frame ??= requestAnimationFrame(this.#draw)
  }

  end(): void {
    window.removeEventListener('resize', this.#fit)
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
  }

  readonly #fit = () => {
    const sharpness = Math.min(SHARPEST, Math.max(1, window.devicePixelRatio || 1))
    this.#canvas.width = window.innerWidth * sharpness
    this.#canvas.height = this.#look.height * sharpness
    this.#canvas.getContext('2d')?.scale(sharpness, sharpness)
    this.wake()
  }

  readonly #draw = (now: number) => {
    const { height, colors, opacity } = this.#look
    const { strength, speed } = this.#ramp.at(now)
    this.#phase += ((now - (this.#lastFrameAt ?? now)) / 1000) * this.#motion.speed * speed
    const isStill = this.#ramp.isStill(now)
    this.#lastFrameAt = isStill ? undefined : now
    this.#frame = isStill ? undefined : requestAnimationFrame(this.#draw)

    const context = this.#canvas.getContext('2d')
    if (!context) return
    const shape = { ...this.#motion, width: window.innerWidth, height, strength, phase: this.#phase }
    context.clearRect(0, 0, shape.width, height)
    for (let index = 0; index < shape.layers; index += 1) {
      const layer = waveLayer(index, shape, opacity)
      context.globalAlpha = layer.opacity
      context.fillStyle = colors[index % colors.length] ?? ''
      context.beginPath()
      context.moveTo(0, height)
      for (const { x, y } of layer.points) context.lineTo(x, y)
      context.lineTo(shape.width, height)
      context.fill()
    }
  }
}
