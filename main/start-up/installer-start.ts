import { basename, dirname, join } from 'node:path'
import { createLogger, type ToolRunner } from '#main/node'

const logger = createLogger('[Installer]:')

/** Options of the installer's starts, and what its own program then does: nothing for a version that was replaced. */
const shortcutActions = new Map([
  ['--squirrel-install', '--createShortcut'],
  ['--squirrel-updated', '--createShortcut'],
  ['--squirrel-uninstall', '--removeShortcut'],
  ['--squirrel-obsolete', null],
])

/**
 * The installer of Windows starts the application at each of its steps, and expects it to care for its
 * shortcuts and to end at once. Null for every other start; otherwise settles when the application may end.
 */
export const serveInstaller = (
  { platform, argv, execPath }: Pick<NodeJS.Process, 'platform' | 'argv' | 'execPath'>,
  runTool: ToolRunner,
): Promise<void> | null => {
  const action = platform === 'win32' ? shortcutActions.get(argv[1] ?? '') : undefined
  if (action === undefined) return null
  if (action === null) return Promise.resolve()
  // Each version has a folder of its own, beside the installer's program.
  const installer = join(dirname(execPath), '..', 'Update.exe')
  return runTool(installer, [`${action}=${basename(execPath)}`]).then(
    () => undefined,
    // The installation goes on without shortcuts.
    (error) => logger.error('The shortcuts could not be changed:', error),
  )
}
