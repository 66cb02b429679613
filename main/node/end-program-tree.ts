import { spawn } from 'node:child_process'

/** Ends a program with everything that it has started. Outside of Windows it must have begun a process group. */
export const endProgramTree = (pid: number, platform: NodeJS.Platform = process.platform): void => {
  const endAlone = () => {
    try {
      process.kill(pid, 'SIGKILL')
    } catch {
      // It has ended by itself.
    }
  }
  if (platform === 'win32') {
    const ending = spawn('taskkill', ['/pid', String(pid), '/t', '/f'], {
      windowsHide: true,
      stdio: 'ignore',
    })
    ending.on('error', endAlone)
    ending.on('exit', (code) => {
      if (code !== 0) endAlone()
    })
    return
  }
  try {
    process.kill(-pid, 'SIGKILL')
  } catch {
    endAlone()
  }
}
