import { readFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/** Folders that the user may have renamed are listed by the desktop, one `XDG_MUSIC_DIR="$HOME/Musik"` a line. */
export const userFolder = (name: string, fallback: string): string => {
  const config = process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
  try {
    const list = readFileSync(join(config, 'user-dirs.dirs'), 'utf8')
    const path = new RegExp(`^XDG_${name}_DIR="(.*)"`, 'm').exec(list)?.[1]
    if (path) return path.replace('$HOME', homedir())
  } catch {
    // No desktop has ever been set up here.
  }
  return join(homedir(), fallback)
}

/** The places that an application may ask for by name. */
export class Paths {
  readonly #set = new Map<string, string>()
  readonly #nameOfApplication: () => string

  constructor(nameOfApplication: () => string) {
    this.#nameOfApplication = nameOfApplication
  }

  get(name: string): string {
    return this.#set.get(name) ?? this.#usual(name)
  }

  set(name: string, path: string): void {
    this.#usual(name)
    if (path !== resolve(path)) throw new Error('Path must be absolute')
    this.#set.set(name, path)
  }

  #usual(name: string): string {
    switch (name) {
      case 'home':
        return homedir()
      case 'appData':
        return process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
      case 'userData':
        return join(this.get('appData'), this.#nameOfApplication())
      case 'sessionData':
        return this.get('userData')
      case 'logs':
        return join(this.get('userData'), 'logs')
      case 'crashDumps':
        return join(this.get('userData'), 'Crashpad')
      case 'temp':
        return tmpdir()
      case 'exe':
      case 'module':
        return process.execPath
      case 'desktop':
        return userFolder('DESKTOP', 'Desktop')
      case 'documents':
        return userFolder('DOCUMENTS', 'Documents')
      case 'downloads':
        return userFolder('DOWNLOAD', 'Downloads')
      case 'music':
        return userFolder('MUSIC', 'Music')
      case 'pictures':
        return userFolder('PICTURES', 'Pictures')
      case 'videos':
        return userFolder('VIDEOS', 'Videos')
      default:
        throw new Error(`Failed to get '${name}' path`)
    }
  }
}
