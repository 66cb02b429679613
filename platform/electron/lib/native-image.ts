import { readFileSync } from 'node:fs'

interface Size {
  readonly width: number
  readonly height: number
}

const png = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')

const sizeOf = (data: Buffer): Size | undefined => {
  if (data.subarray(0, png.length).equals(png))
    return { width: data.readUInt32BE(16), height: data.readUInt32BE(20) }
  // An icon file lists its pictures; a size of 0 stands for 256.
  const isIcon = data.length > 22 && data.readUInt32LE(0) === 0x10000
  return isIcon ? { width: data[6] || 256, height: data[7] || 256 } : undefined
}

/** A picture in memory, as it was read or as the browser gave it. Only PNG and icon files are pictures here. */
export class NativeImage {
  readonly #data: Buffer
  readonly #size: Size | undefined
  #isTemplate = false

  constructor(data: Buffer) {
    this.#size = sizeOf(data)
    this.#data = this.#size ? data : Buffer.alloc(0)
  }

  isEmpty(): boolean {
    return this.#size === undefined
  }

  getSize(): Size {
    return this.#size ?? { width: 0, height: 0 }
  }

  getAspectRatio(): number {
    const { width, height } = this.getSize()
    return height === 0 ? 1 : width / height
  }

  toPNG(): Buffer {
    return Buffer.from(this.#data)
  }

  toDataURL(): string {
    return `data:image/png;base64,${this.#data.toString('base64')}`
  }

  setTemplateImage(isTemplate: boolean): void {
    this.#isTemplate = isTemplate
  }

  isTemplateImage(): boolean {
    return this.#isTemplate
  }
}

export const nativeImage = {
  createEmpty: () => new NativeImage(Buffer.alloc(0)),
  createFromBuffer: (data: Buffer) => new NativeImage(data),
  createFromDataURL: (url: string) => new NativeImage(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')),

  /** A file that can't be read gives an empty picture, not an error. */
  createFromPath: (path: string) => {
    try {
      return new NativeImage(readFileSync(path))
    } catch {
      return nativeImage.createEmpty()
    }
  },
}
