/** Draws the icons that the systems show for the application into assets/, from the brand's mark. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { root } from './lib/paths.mjs'

const folder = join(root, 'assets')
const icon = readFileSync(join(root, 'renderer/main_window/public/icon.svg'), 'utf8')
/** The mark without the room around it: in a tray every pixel counts. */
const mark = icon.replace(/viewBox="[^"]+"/, 'viewBox="42 32 424 424"')

const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' })
const page = await browser.newPage()

/** Runs in the page, whose types this script doesn't have. */
const drawInPage = `async (svg, size) => {
  const image = new Image(size, size)
  image.src = 'data:image/svg+xml,' + encodeURIComponent(svg)
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size })
  const context = canvas.getContext('2d')
  context.drawImage(image, 0, 0, size, size)
  const pixels = [...context.getImageData(0, 0, size, size).data]
  return { pixels, png: canvas.toDataURL('image/png').replace(/^.*,/, '') }
}`

/**
 * The picture's pixels, as red, green, blue and alpha, and its PNG file.
 * @param {string} svg
 * @param {number} size
 * @returns {Promise<{ pixels: number[], png: Buffer }>}
 */
const draw = async (svg, size) => {
  const drawn = await page.evaluate(`(${drawInPage})(${JSON.stringify(svg)}, ${size})`)
  const { pixels, png } = /** @type {{ pixels: number[], png: string }} */ (drawn)
  return { pixels, png: Buffer.from(png, 'base64') }
}

/**
 * A picture inside an .ico file: rows from the bottom up, then a mask that the alpha values make needless.
 * @param {readonly number[]} pixels
 * @param {number} size
 */
const toBitmap = (pixels, size) => {
  const header = Buffer.alloc(40)
  header.writeUInt32LE(40, 0)
  header.writeInt32LE(size, 4)
  header.writeInt32LE(size * 2, 8)
  header.writeUInt16LE(1, 12)
  header.writeUInt16LE(32, 14)
  const rows = Array.from({ length: size }, (_, row) => pixels.slice(row * size * 4, (row + 1) * size * 4))
  const colours = rows.reverse().flatMap((row) =>
    Array.from({ length: size }, (_, column) => {
      const [red = 0, green = 0, blue = 0, alpha = 0] = row.slice(column * 4)
      return [blue, green, red, alpha]
    }).flat(),
  )
  return Buffer.concat([header, Buffer.from(colours), Buffer.alloc(Math.ceil(size / 32) * 4 * size)])
}

const LARGEST = 256

const drawWindowsIcon = async () => {
  const pictures = []
  for (const size of [16, 20, 24, 32, 40, 48, 64, LARGEST]) {
    const { pixels, png } = await draw(mark, size)
    pictures.push({ size, file: size === LARGEST ? png : toBitmap(pixels, size) })
  }
  const directory = Buffer.alloc(6 + 16 * pictures.length)
  directory.writeUInt16LE(1, 2)
  directory.writeUInt16LE(pictures.length, 4)
  let offset = directory.length
  pictures.forEach(({ size, file }, index) => {
    const entry = 6 + 16 * index
    directory.writeUInt8(size % LARGEST, entry)
    directory.writeUInt8(size % LARGEST, entry + 1)
    directory.writeUInt16LE(1, entry + 4)
    directory.writeUInt16LE(32, entry + 6)
    directory.writeUInt32LE(file.length, entry + 8)
    directory.writeUInt32LE(offset, entry + 12)
    offset += file.length
  })
  return Buffer.concat([directory, ...pictures.map(({ file }) => file)])
}

/** How an .icns file calls its pictures, and their sizes. */
const appleSizes = { ic07: 128, ic08: 256, ic09: 512, ic10: 1024 }

const drawAppleIcon = async () => {
  /** @param {string} name @param {Buffer} content */
  const block = (name, content) => {
    const header = Buffer.alloc(8)
    header.write(name, 'latin1')
    header.writeUInt32BE(header.length + content.length, 4)
    return Buffer.concat([header, content])
  }
  const pictures = []
  for (const [name, size] of Object.entries(appleSizes))
    pictures.push(block(name, (await draw(icon, size)).png))
  return block('icns', Buffer.concat(pictures))
}

try {
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'icon.ico'), await drawWindowsIcon())
  writeFileSync(join(folder, 'icon.icns'), await drawAppleIcon())
  // The menu bar of macOS takes only the shape and gives it its own colour.
  const shape = mark.replaceAll(/#[0-9a-f]{6}/gi, '#000')
  writeFileSync(join(folder, 'icon.png'), (await draw(shape, 18)).png)
  writeFileSync(join(folder, 'icon@2x.png'), (await draw(shape, 36)).png)
} finally {
  await browser.close()
}
