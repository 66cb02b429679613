import { closeSync, mkdtempSync, openSync, writeFileSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { removeFolder } from '#shared/lib/testing'
import { findChromium } from '../../../platform/electron/chromium/switches.ts'
import { drawFace, type Look } from './drawn-face.ts'

const [WIDTH, HEIGHT] = [640, 480]
const PIXELS = WIDTH * HEIGHT
const head = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F30:1 Ip A0:0 C420\nFRAME\n`)

/** As cameras send pictures: the brightness of each pixel, and two colours for every four. */
const cameraPicture = (pixels: Uint8Array): Buffer => {
  const picture = Buffer.alloc((PIXELS * 3) / 2)
  let [blue, red] = [PIXELS, (PIXELS * 5) / 4]
  for (let pixel = 0; pixel < PIXELS; pixel++) {
    const [r = 0, g = 0, b = 0] = pixels.subarray(pixel * 4, pixel * 4 + 3)
    picture[pixel] = 16 + 0.257 * r + 0.504 * g + 0.098 * b
    if (pixel % 2 === 1 || Math.floor(pixel / WIDTH) % 2 === 1) continue
    picture[blue++] = 128 - 0.148 * r - 0.291 * g + 0.439 * b
    picture[red++] = 128 + 0.439 * r - 0.368 * g - 0.071 * b
  }
  return picture
}

/** For a page: the pixels of a drawing, as text. */
const pixelsOf = (drawing: string): string => `(async () => {
  const image = new Image()
  image.src = 'data:image/svg+xml;utf8,' + ${JSON.stringify(encodeURIComponent(drawing))}
  await image.decode()
  const pen = new OffscreenCanvas(${WIDTH}, ${HEIGHT}).getContext('2d')
  pen.drawImage(image, 0, 0)
  const { data } = pen.getImageData(0, 0, ${WIDTH}, ${HEIGHT})
  let text = ''
  for (let from = 0; from < data.length; from += 32768)
    text += String.fromCharCode(...data.subarray(from, from + 32768))
  return btoa(text)
})()`

/** A camera that stands before a wall, into which somebody looks. A machine with one has no microphone. */
export class Camera {
  readonly #folder = mkdtempSync(join(tmpdir(), 'camera-'))
  readonly #file = join(this.#folder, 'picture.y4m')
  readonly #browser: Browser
  readonly #page: Page
  /** Each look is drawn once. */
  readonly #pictures = new Map<string, Buffer>()

  private constructor(browser: Browser, page: Page) {
    this.#browser = browser
    this.#page = page
    writeFileSync(this.#file, Buffer.concat([head, Buffer.alloc((PIXELS * 3) / 2, 128)]))
  }

  static async plugIn(): Promise<Camera> {
    const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
    return new Camera(browser, await browser.newPage())
  }

  /** With these the application finds it. */
  get switches(): readonly string[] {
    return ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${this.#file}`]
  }

  /** The camera sees this within half a second; null is the wall alone. */
  async show(look: Look | null): Promise<void> {
    const drawing = drawFace(look)
    const picture = this.#pictures.get(drawing) ?? (await this.#photograph(drawing))
    this.#pictures.set(drawing, picture)
    // Into the same file: the camera holds it open.
    const file = openSync(this.#file, 'r+')
    writeSync(file, picture, 0, picture.length, head.length)
    closeSync(file)
  }

  async #photograph(drawing: string): Promise<Buffer> {
    const text = await this.#page.evaluate<string>(pixelsOf(drawing))
    return cameraPicture(Buffer.from(text, 'base64'))
  }

  async unplug(): Promise<void> {
    await this.#browser.close()
    removeFolder(this.#folder)
  }
}
