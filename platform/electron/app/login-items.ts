import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

export interface LoginItem {
  readonly openAtLogin: boolean
  readonly openAsHidden: boolean
  readonly args: readonly string[]
}

const none: LoginItem = { openAtLogin: false, openAsHidden: false, args: [] }

/** Whether the application opens when the user signs in to the computer: here only remembered. */
export class LoginItems {
  readonly #file: string

  constructor(userData: string) {
    this.#file = join(userData, 'login-item.json')
  }

  read() {
    let item = none
    try {
      item = { ...none, ...(JSON.parse(readFileSync(this.#file, 'utf8')) as Partial<LoginItem>) }
    } catch {
      // Never set.
    }
    return {
      ...item,
      wasOpenedAtLogin: false,
      wasOpenedAsHidden: false,
      restoreState: false,
      executableWillLaunchAtLogin: item.openAtLogin,
      launchItems: [],
      status: item.openAtLogin ? 'enabled' : 'not-registered',
    }
  }

  write({ openAtLogin = false, openAsHidden = false, args = [] }: Partial<LoginItem>): void {
    mkdirSync(dirname(this.#file), { recursive: true })
    writeFileSync(this.#file, JSON.stringify({ openAtLogin, openAsHidden, args }))
  }
}
