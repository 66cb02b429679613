import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'

/**
 * Gives tests the texts of all languages as one module. As hundreds of small ones they would take each test
 * file longer to load than everything else.
 */
export const textsInOnePiece: Plugin = {
  name: 'texts-in-one-piece',
  enforce: 'pre',
  load: {
    filter: { id: /\/shared\/localization\/resource-files\.ts$/ },
    handler(id) {
      const folder = dirname(id)
      const files = readdirSync(join(folder, 'resources'), { recursive: true, encoding: 'utf8' })
        .filter((file) => file.endsWith('.json'))
        .map((file) => join('resources', file))
      for (const file of files) this.addWatchFile(join(folder, file))
      const texts = files.map((file) => [
        `./${file.replaceAll('\\', '/')}`,
        readFileSync(join(folder, file), 'utf8'),
      ])
      return `export const files = ${JSON.stringify(Object.fromEntries(texts))}`
    },
  },
}
