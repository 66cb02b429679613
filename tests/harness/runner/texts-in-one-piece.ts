import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { Plugin } from 'vite'

/**
 * Gives tests the texts of a language as one module. As many small ones they would take each test file longer to
 * load than everything else.
 */
export const textsInOnePiece: Plugin = {
  name: 'texts-in-one-piece',
  enforce: 'pre',
  load: {
    filter: { id: /\/shared\/localization\/texts\/[a-z-]+\.ts$/ },
    handler(id) {
      const folder = join(dirname(id), '../resources', basename(id, '.ts'))
      const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) =>
        file.endsWith('.json'),
      )
      for (const file of files) this.addWatchFile(join(folder, file))
      const texts = files.map((file) => [
        file.replaceAll('\\', '/'),
        readFileSync(join(folder, file), 'utf8'),
      ])
      return `export const files = ${JSON.stringify(Object.fromEntries(texts))}`
    },
  },
}
