import { execFileSync } from 'node:child_process'
import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest'
import { lacksUnix, workedMs } from '#shared/lib/testing'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { isDangerousCommand } from './dangerous-command.ts'
import { runCommandTool } from './run-command.ts'
import { type ProcessResult, runProcess } from './run-process.ts'
import { Shell } from './shell.ts'

const home = homeForTests()

test.each<[command: string, reason: string | null]>([
  ['rm -rf /', 'recursive force delete of a root/home/all path'],
  ['RM  -RF\n ~', 'recursive force delete of a root/home/all path'],
  ['sudo rm -v -fr *', 'recursive force delete of a root/home/all path'],
  ['rm -rf /tmp/x', 'rm -rf /'],
  ['rm -rf ./build', null],
  ['ls; shutdown -h now', 'system shutdown'],
  ['sudo reboot', 'system reboot'],
  ['echo shutdown', null],
  ['format c:', 'drive format'],
  ['rd /s /q c:\\', 'recursive directory removal of a drive'],
  ['Remove-Item C:\\ -Recurse -Force', null],
  ['Remove-Item -Recurse -Force C:\\', 'recursive force remove of a drive root'],
  [':(){ :|:& };:', 'fork bomb'],
])('whether "%s" is dangerous: %s', (command, reason) => {
  expect(isDangerousCommand(command)).toEqual(reason ? { dangerous: true, reason } : { dangerous: false })
})

it('checks a line that is made to keep it busy', () => {
  const start = workedMs()
  const busy = `rm -${'rf'.repeat(20_000)}`
  expect([busy, `${busy}; reboot`].map((line) => isDangerousCommand(line).dangerous)).toEqual([false, true])
  expect(workedMs() - start).toBeLessThan(5000)
})

/** Lets the time of a program be over once it has made this file, however long a busy machine took for that. */
const timedOut = async (file: string, run: () => Promise<ProcessResult>): Promise<ProcessResult> => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    const result = run()
    await vi.waitUntil(() => existsSync(file), 30_000)
    vi.runOnlyPendingTimers()
    return await result
  } finally {
    vi.useRealTimers()
  }
}

const isRunning = (pid: number): boolean => {
  try {
    // A process that has ended stays in the list until its parent has looked at it.
    return !/^State:\s+Z/m.test(readFileSync(`/proc/${pid}/status`, 'utf8'))
  } catch {
    return false
  }
}

describe.skipIf(lacksUnix()).each<NodeJS.Platform>(['linux', 'win32'])('a command on %s', (platform) => {
  const shell = new Shell(platform)
  beforeEach(() => {
    const programs = join(import.meta.dirname, '../../../platform/bin')
    vi.stubEnv('PATH', [programs, process.env.PATH].join(delimiter))
  })
  afterEach(() => void vi.unstubAllEnvs())

  it('is run as it is written', async () => {
    const command = `printf '%s|' "a b" 'c"d' "\${HOME:+x}" "grün"; exit 3`
    const result = await shell.runShellCommand(command, {})
    expect(result).toMatchObject({ stdout: 'a b|c"d|x|grün|', stderr: '', exitCode: 3, timedOut: false })
  })

  it('ends with everything that it has started, at its time or with its run', async () => {
    const pidFile = home.at('pid')
    const command = `(sleep 1000 & echo $! > ${pidFile}; wait); sleep 1000`
    const sleeping = async () => {
      await vi.waitUntil(() => existsSync(pidFile) && readFileSync(pidFile, 'utf8').endsWith('\n'), 20_000)
      return Number(readFileSync(pidFile, 'utf8'))
    }
    const control = new AbortController()
    const running = shell.runShellCommand(command, { signal: control.signal })
    const pid = await sleeping()
    control.abort()
    expect(await running).toMatchObject({ exitCode: null, timedOut: false })
    await vi.waitUntil(() => !isRunning(pid), 20_000)

    const begun = home.at('begun')
    const limited = await timedOut(begun, () =>
      shell.runShellCommand(`echo begun; touch ${begun}; sleep 1000`, {}),
    )
    expect(limited).toMatchObject({ stdout: 'begun\n', timedOut: true })
  })
})

it.skipIf(lacksUnix())('runs in the PowerShell of Windows, however slowly that starts', async () => {
  // Plays the program: it tells how it was started, and fails when somebody only tries it.
  const program = home.write(
    'System32/WindowsPowerShell/v1.0/powershell.exe',
    '#!/bin/sh\n[ "$4" != "Write-Output \'test\'" ] && printf "%s\\n" "$@"',
  )
  chmodSync(program, 0o755)
  vi.stubEnv('SystemRoot', home.at('.'))
  const { stdout } = await new Shell('win32').runShellCommand('Get-ChildItem "C:\\a b"', {})
  vi.unstubAllEnvs()
  expect(stdout.split('\n')).toEqual([
    '-NoProfile',
    '-NonInteractive',
    '-Command',
    expect.stringMatching(/UTF8Encoding.*; Get-ChildItem "C:\\a b"$/),
    '',
  ])
})

describe.skipIf(lacksUnix())('a program', () => {
  it('may print without end', async () => {
    const printed = home.at('printed')
    const program = `yes grün | head -c 300000; touch ${printed}; exec yes grün`
    const result = await timedOut(printed, () => runProcess('bash', ['-c', program]))
    expect(result.truncated).toBe(true)
    expect(result.stdout.length).toBeLessThan(20_100)
    expect(result.stdout).toMatch(/grün\n\n\n\[\.\.\.output truncated, \d+ chars total\.\.\.\]\n\n/)
    expect(result.stdout).not.toContain('\ufffd')
  })

  it('is heard to its last words', async () => {
    const { stdout } = await runProcess('bash', ['-c', 'echo begun; seq 100000; echo failed'])
    expect(stdout).toMatch(
      /^begun\n1\n.*\[\.\.\.output truncated, 588908 chars total\.\.\.\].*\n100000\nfailed\n$/s,
    )
    expect((await runProcess('seq', ['3000'])).stdout).toMatch(/^1\n.*\n3000\n$/s)
  })

  it('is heard to its last words also when nobody could listen for a while', async () => {
    const [ended, printed] = [home.at('ended'), home.at('printed')]
    const left = `until [ -e ${ended} ]; do sleep 0.01; done; echo last; touch ${printed}`
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    try {
      const result = runProcess('bash', ['-c', `(${left}) &`])
      // The program has ended once its output has a time limit of its own.
      await vi.waitUntil(() => vi.getTimerCount() === 2, 30_000)
      writeFileSync(ended, '')
      while (!existsSync(printed)) execFileSync('sleep', ['0.01'])
      vi.advanceTimersByTime(2000)
      expect((await result).stdout).toBe('last\n')
    } finally {
      vi.useRealTimers()
    }
  })

  it('is over when it ends, also when what it started goes on', async () => {
    const result = await runProcess('bash', ['-c', 'sleep 1000 & echo $!'], {})
    expect(result).toMatchObject({ stdout: expect.stringMatching(/^\d+\n$/), exitCode: 0 })
    // Fails when it doesn't go on.
    process.kill(Number(result.stdout))
  })

  it('says why it can not be started', async () => {
    const result = await runProcess('no-such-program', [])
    expect(result).toMatchObject({ exitCode: null, stderr: expect.stringContaining('ENOENT') })
  })
})

describe.skipIf(lacksUnix())('the tool', () => {
  const runCommand = runCommandTool(new Shell('linux'))

  it('tells what came of a command, and keeps it', async () => {
    vi.stubEnv('NORVANTA_KEY', 'secret')
    home.write('folder/x')
    const caller = new ToolCaller({})
    const command = 'pwd; echo "[$NORVANTA_KEY]" >&2; exit 2'
    expect(await caller.text(runCommand, { command, cwd: 'Folder' })).toBe(
      [
        `Command: ${command}`,
        `Working directory: ${home.at('folder')}`,
        'Exit code: 2',
        `--- stdout ---\n${home.at('folder')}\n`,
        '--- stderr ---\n[]\n',
      ].join('\n'),
    )
    expect(caller.notes[0]?.hasGoneWrong).toBe(true)
    expect(caller.notes[0]?.saved).toMatchObject([
      { id: 's1', label: 'Command output: pwd; echo "[$NORVANTA_KEY]" >&2; exit 2' },
    ])
    vi.unstubAllEnvs()
  })

  it('runs nothing that it refuses', async () => {
    const folders = { workspaceFolderPath: home.path, restrictToFolder: true, newFileFolderPath: null }
    const caller = new ToolCaller({ folders })
    expect(await caller.text(runCommand, { command: ' ' })).toBe('Error: A command is required.')
    expect(await caller.call(runCommand, { command: 'ls; reboot' })).toMatchObject({
      text: expect.stringContaining('(system reboot)'),
      status: 'executing-destructive-block',
    })
    const outside = await caller.text(runCommand, { command: `touch ${home.at('made')}`, cwd: '/tmp' })
    expect(outside).toContain('outside the allowed workspace folder')
    expect(existsSync(home.at('made'))).toBe(false)
    const kept = home.write('Invoices 2025/x')
    expect(
      await new ToolCaller({}).text(runCommand, { command: 'rm *', cwd: home.at('Invoices') }),
    ).toContain('Did you mean one of these?')
    expect(existsSync(kept)).toBe(true)
  })

  it('tells what it writes over', async () => {
    home.write('old.txt')
    const losing = async (command: string) => {
      const acts = await runCommand.acts(
        runCommand.input.parse({ command, cwd: '~' }),
        new ToolCaller({}).context(),
      )
      return JSON.stringify(acts).includes('"lose"')
    }
    expect(await Promise.all(['ls > old.txt', 'ls > ~/old.txt', 'cd a && ls > new.txt'].map(losing))).toEqual(
      [true, true, true],
    )
    expect(await losing('ls > new.txt')).toBe(false)
  })

  it('ends at once with its run', async () => {
    const caller = new ToolCaller({})
    const call = caller.call(runCommand, { command: `touch ${home.at('begun')}; sleep 1000` })
    const failed = expect(call).rejects.toThrow('Workflow stopped by user')
    await vi.waitUntil(() => existsSync(home.at('begun')), 20_000)
    expect(caller.programs.size).toBe(1)
    caller.control.abort(new Error('Workflow stopped by user'))
    await failed
    expect(caller.programs.size).toBe(0)
  })
})
