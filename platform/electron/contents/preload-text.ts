import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { PreloadValues } from '../wire/messages.ts'

const texts = new Map<string, string>()

/** A script of this layer that runs in pages. */
export const pageScript = (name: 'page-world' | 'preload-world' | 'helper-world'): string => {
  const known = texts.get(name)
  if (known !== undefined) return known
  const text = readFileSync(join(import.meta.dirname, '../electron-page', `${name}.js`), 'utf8')
  texts.set(name, text)
  return text
}

/** The application's preload script with the `require` and `process` that it expects around it. */
export const preloadText = (file: string, values: PreloadValues): string =>
  `{${pageScript('preload-world')}
preloadWorld.start(${JSON.stringify(values)}, function (require, process, module, exports) {${readFileSync(file, 'utf8')}
})}
//# sourceURL=${file}`
