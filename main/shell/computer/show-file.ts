import type { Shell } from 'electron'
import { isProgramFile } from '#main/node'

/** Opens a file for somebody who wants to see it, and not to run it: of a program they see the folder. */
export const showFile = async (
  shell: Pick<Shell, 'openPath' | 'showItemInFolder'>,
  path: string,
): Promise<boolean> => {
  if (!(await isProgramFile(path))) return (await shell.openPath(path)) === ''
  shell.showItemInFolder(path)
  return true
}
