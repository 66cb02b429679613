import { mkdirSync, mkdtempSync, realpathSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'

/** A person's home folder, made anew for each test. */
export const homeForTests = () => {
  const home = {
    path: '',
    at: (...parts: string[]): string => join(home.path, ...parts),
    write: (name: string, content: string | Uint8Array = ''): string => {
      mkdirSync(dirname(home.at(name)), { recursive: true })
      writeFileSync(home.at(name), content)
      return home.at(name)
    },
  }
  beforeEach(() => {
    home.path = realpathSync(mkdtempSync(join(os.tmpdir(), 'norvanta-home-')))
    vi.spyOn(os, 'homedir').mockReturnValue(home.path)
  })
  afterEach(() => {
    vi.restoreAllMocks()
    removeFolder(home.path)
  })
  return home
}
