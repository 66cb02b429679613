import { EventEmitter } from 'node:events'
import { setTheme } from '../contents/web-contents.ts'
import { runtime } from '../runtime.ts'

type ThemeSource = 'system' | 'light' | 'dark'

/** Light or dark, for the windows' pages too. The system itself counts as light here. */
export class NativeTheme extends EventEmitter {
  readonly shouldUseHighContrastColors = false
  readonly shouldUseInvertedColorScheme = false
  readonly inForcedColorsMode = false
  #source: ThemeSource = 'system'

  get themeSource(): ThemeSource {
    return this.#source
  }

  set themeSource(source: ThemeSource) {
    if (!['system', 'light', 'dark'].includes(source)) throw new TypeError(`There is no theme '${source}'`)
    if (source === this.#source) return
    this.#source = source
    runtime.theme = source === 'dark' ? 'dark' : 'light'
    setTheme(runtime.theme)
    this.emit('updated')
  }

  get shouldUseDarkColors(): boolean {
    return runtime.theme === 'dark'
  }
}

export const nativeTheme = new NativeTheme()
