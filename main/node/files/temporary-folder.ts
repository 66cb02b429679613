import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Makes a folder for what nobody may find later, such as somebody's voice. Whoever makes it also removes it; after a
 * crash `removeLeftFolders` does.
 */
export const makeTemporaryFolder = (use: string): Promise<string> =>
  mkdtemp(join(tmpdir(), `norvanta-${use}-${process.pid}-`))

const isRunning = (pid: number): boolean => {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'ESRCH'
  }
}

/** Removes the temporary folders of processes that are gone. */
export const removeLeftFolders = async (): Promise<void> => {
  for (const name of await readdir(tmpdir())) {
    const [, pid] = /^norvanta-[a-z]+-(\d+)-\w{6}$/.exec(name) ?? []
    // Those of other people of this computer stay.
    if (pid && !isRunning(Number(pid)))
      await rm(join(tmpdir(), name), { recursive: true, force: true }).catch(() => undefined)
  }
}
