import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { root } from './paths.mjs'

const target = join(root, '.cache/types/electron.d.ts')

/**
 * The desktop framework's types without its module declarations. An ambient module wins over `paths`, so
 * only with this copy can the product be compiled against the layer while both use the same names.
 */
export const writeFrameworkTypes = () => {
  const source = readFileSync(join(root, 'node_modules/electron/electron.d.ts'), 'utf8')
  const text = source.replace(/^declare module '[^']+' \{\n[\s\S]*?^\}\n/gm, '')
  if (existsSync(target) && readFileSync(target, 'utf8') === text) return
  mkdirSync(dirname(target), { recursive: true })
  writeFileSync(target, text)
}
