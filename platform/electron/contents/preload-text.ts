import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { PreloadValues } from '../wire/messages.ts'

const pageScript = (name: string) =>
  readFileSync(join(import.meta.dirname, '../electron-page', `${name}.js`), 'utf8')
let scripts: { pageWorld: string; preloadWorld: string } | undefined

/** The texts that run in each new document: one in the page's world, one in the preload script's own. */
export const preloadTexts = (file: string, values: PreloadValues) => {
  scripts ??= { pageWorld: pageScript('page-world'), preloadWorld: pageScript('preload-world') }
  const preload = readFileSync(file, 'utf8')
  return {
    pageWorld: scripts.pageWorld,
    preloadWorld: `{${scripts.preloadWorld}
preloadWorld.start(${JSON.stringify(values)}, function (require, process, module, exports) {${preload}
})}
//# sourceURL=${file}`,
  }
}
