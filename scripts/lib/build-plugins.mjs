/** What the build does to our programs and pages beside packing them. */
import { copyFileSync, cpSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { root } from './paths.mjs'

/**
 * The icon set draws each glyph in six weights; only those that the interface uses are kept.
 * @type {import('vite').Plugin}
 */
export const fewerIconWeights = {
  name: 'fewer-icon-weights',
  transform: {
    filter: { id: /@phosphor-icons[\\/]react[\\/]dist[\\/]defs/ },
    handler: (code) => code.replace(/\n {2}\[\n {4}"(?:duotone|light)",[\s\S]*?\n {2}\],?(?=\n)/g, ''),
  },
}

/**
 * Importing our modules starts nothing, although their styles and stores look as if they might. Told so,
 * the build leaves out of a page what it doesn't use of a room.
 * @type {import('vite').Plugin}
 */
export const onlyUsedModules = {
  name: 'only-used-modules',
  transform: {
    filter: { id: /[\\/](?:renderer[\\/]main_window|shared)[\\/].*\.tsx?$/ },
    handler: (code) => ({ code, map: null, moduleSideEffects: false }),
  },
}

/**
 * Puts the program that recognises speech beside the page as a file of its own. Its package keeps it as text
 * and would start it from an address that our page's policy forbids.
 * @type {import('vite').Plugin}
 */
export const voiceEngine = {
  name: 'voice-engine',
  generateBundle() {
    const library = readFileSync(join(root, 'node_modules/vosk-browser/dist/vosk.js'), 'latin1')
    const [, program] = /createBase64WorkerFactory\('([\w+/=]+)'/.exec(library) ?? []
    if (!program) this.error('The package "vosk-browser" holds no program where it used to')
    this.emitFile({ type: 'asset', fileName: 'engines/voice.js', source: Buffer.from(program, 'base64') })
  },
}

/**
 * Puts the part that finds faces without a graphics card beside the program that does so, which asks for it
 * under this name.
 * @type {import('vite').Plugin}
 */
export const faceEngine = {
  name: 'face-engine',
  generateBundle() {
    const name = 'tfjs-backend-wasm-simd.wasm'
    const source = readFileSync(join(root, 'node_modules/@tensorflow/tfjs-backend-wasm/dist', name))
    this.emitFile({ type: 'asset', fileName: `engines/${name}`, source })
  },
}

/**
 * Windows runs this script with a program of its own, which reads it from a file.
 * @type {import('vite').Plugin}
 */
export const mailScript = {
  name: 'mail-script',
  writeBundle: ({ dir = '' }) => {
    const name = 'mapi-send-mail.ps1'
    copyFileSync(join(root, 'main/workflow/email', name), join(dir, name))
  },
}

/**
 * Puts the tables of Chinese, Japanese and Korean characters beside the program that reads PDF files. Many of
 * these name a table instead of bringing their own.
 * @type {import('vite').Plugin}
 */
export const characterMaps = {
  name: 'character-maps',
  writeBundle: ({ dir = '' }) => {
    cpSync(join(root, 'node_modules/pdfjs-dist/cmaps'), join(dir, 'character-maps'), {
      recursive: true,
      // Without it Node for Windows ends without a word when the path has a letter such as "ü".
      filter: () => true,
    })
  },
}

/** What a window shows first, with nobody signed in and with somebody. */
const firstPages = {
  landing: ['home/sign-in/sign-in-landing-page.tsx'],
  account: ['app/account-window.ts', 'home/dashboard/home-page.tsx'],
}

/**
 * Tells the page which files its first screen is in, so that it asks for them together with its own and not
 * only once those run.
 * @type {import('vite').Plugin}
 */
export const firstPageFiles = {
  name: 'first-page-files',
  transformIndexHtml: {
    order: 'post',
    handler: (html, { bundle = {} }) => {
      /** @param {readonly string[]} modules */
      const filesOf = (modules) => {
        const files = new Set()
        /** @param {string} name */
        const add = (name) => {
          const chunk = bundle[name]
          if (chunk?.type !== 'chunk' || files.has(name) || html.includes(name)) return
          files.add(name)
          chunk.imports.forEach(add)
        }
        for (const [name, chunk] of Object.entries(bundle))
          if (chunk.type === 'chunk' && modules.some((module) => chunk.facadeModuleId?.endsWith(module)))
            add(name)
        return [...files].join(' ')
      }
      const attributes = Object.entries(firstPages).map(
        ([name, modules]) => ` data-${name}="${filesOf(modules)}"`,
      )
      // English comes with the page itself, another language in a file that the page can ask for early.
      const texts = Object.keys(bundle).filter((name) => /\/texts-.*\.js$/.test(name) && !html.includes(name))
      attributes.push(` data-texts="${texts.join(' ')}"`)
      // The splash doesn't wait for the fonts' styles when they stand behind it.
      const styles = html.match(/<link rel="stylesheet".*?>/g)?.join('') ?? ''
      return html
        .replaceAll(/\s*<link rel="stylesheet".*?>/g, '')
        .replace('</body>', `${styles}</body>`)
        .replace('<html', `<html${attributes.join('')}`)
    },
  },
}

/**
 * Notes which packages a build is made of, for the file of licences that an installed build has.
 * @returns {import('vite').Plugin}
 */
export const notePackages = () => ({
  name: 'note-packages',
  generateBundle(_options, bundle) {
    const packages = Object.values(bundle).flatMap((part) =>
      part.type === 'chunk'
        ? part.moduleIds.flatMap(
            (id) => /^\0?(.*[\\/]node_modules[\\/](?:@[^\\/]+[\\/])?[^\\/]+)/.exec(id)?.[1] ?? [],
          )
        : [],
    )
    const names = [...new Set(packages)].map((folder) => relative(root, folder).replaceAll('\\', '/')).sort()
    if (names.length > 0)
      this.emitFile({ type: 'asset', name: 'packages.json', source: JSON.stringify(names) })
  },
})
