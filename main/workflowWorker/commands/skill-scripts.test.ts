import { symlinkSync } from 'node:fs'
import { expect, test } from 'vitest'
import { lacksUnix } from '#shared/lib/testing'
import { readUserFile } from '../files/read/read-user-file.ts'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { runSkillScript } from './run-skill-script.ts'
import { ScriptRuntimes } from './script-runtime.ts'

const home = homeForTests()

const withSkill = () => {
  home.write('data/letters/SKILL.md', '---\nname: letters\n---\nWrite them.')
  home.write('data/letters/references/tone.md', 'Be kind.')
  home.write('data/letters/scripts/show.sh', 'echo "$1 in $PWD"; ls')
  home.write(
    'data/letters/scripts/show.js',
    'console.log(process.argv[2], Object.keys(process.env).filter((n) => /norvanta/i.test(n)).length)',
  )
  home.write('data/secret.txt', 'secret')
  if (!lacksUnix()) symlinkSync(home.at('data/secret.txt'), home.at('data/letters/references/link.txt'))
  const caller = new ToolCaller({ dataFolder: home.at('data') })
  const scripts = ['scripts/show.sh', 'scripts/show.js', 'scripts/gone.py']
  caller.skills = [{ name: 'letters', dirPath: home.at('data/letters'), scripts }]
  return caller
}

test.skipIf(lacksUnix())(
  'a script runs in its skill’s folder, each time only with the person’s consent',
  async () => {
    const caller = withSkill()
    const args = { skill: 'letters', script: '/skills/letters/scripts/show.sh', args: 'a b' }
    expect(await runSkillScript.acts({ ...args, args: ['a b'] }, caller.context())).toEqual([
      { does: 'script', target: 'letters/scripts/show.sh' },
    ])
    expect(await caller.text(runSkillScript, args)).toMatch(
      /Ran with: bash\nExit code: 0\n--- stdout ---\na b in .*\/letters\nSKILL.md/,
    )
    process.env.NORVANTA_TEST = '1'
    const script = { skill: 'letters', script: 'scripts/show.js', args: ['x'] }
    expect(await caller.text(runSkillScript, script)).toContain('x 0')
    delete process.env.NORVANTA_TEST
    for (const wanted of [
      { skill: 'letters', script: '../secret.txt' },
      { skill: 'letters', script: 'scripts/gone.py' },
      { skill: 'others', script: 'scripts/show.sh' },
      { skill: '.', script: 'letters/scripts/show.sh' },
    ])
      expect(await caller.text(runSkillScript, wanted)).toMatch(/^Error: /)
    expect(runSkillScript.isOffered?.({ words: '', skills: caller.skills })).toBe(true)
    expect(runSkillScript.isOffered?.({ words: '', skills: [] })).toBe(false)
  },
)

test.skipIf(lacksUnix())(
  'a build that brings Node runs scripts with that, and with nothing of its own',
  async () => {
    const caller = withSkill()
    const nodeProgram = home.at('node')
    symlinkSync(process.execPath, nodeProgram)
    caller.settings = { ...caller.settings, nodeProgram }
    home.write(
      'data/letters/scripts/show.js',
      `const further = require('node:child_process').execFileSync(process.execPath, ['-p', '6 * 7'])
    console.log(process.argv0, Number(further), Object.keys(process.env).filter((n) => /electron/i.test(n)).length)`,
    )
    const answer = await caller.text(runSkillScript, { skill: 'letters', script: 'scripts/show.js' })
    expect(answer).toContain(`${nodeProgram} 42 0`)
  },
)

test('the files of a skill can be read, and nothing around them', async () => {
  const caller = withSkill()
  const read = (filePath: string) => caller.text(readUserFile, { filePath })
  expect(await read('/skills/letters/references/tone.md')).toContain('Be kind.')
  expect(await read('/skills/letters/SKILL.md')).toContain('Write them.')
  for (const path of [
    '/skills/letters/references/link.txt',
    '/skills/letters/../secret.txt',
    home.at('data/letters/references/tone.md'),
  ])
    expect(await read(path)).not.toMatch(/secret$|Be kind/)
  caller.skills = []
  expect(await read('/skills/letters/references/tone.md')).not.toContain('Be kind.')
})

test.each<[NodeJS.Platform, string, string | RegExp]>([
  ['linux', 'a.ps1', 'PowerShell scripts (.ps1) only run on Windows.'],
  ['win32', 'a.ps1', 'powershell.exe'],
  ['linux', 'a.ts', /compiled \.js/],
  ['linux', 'a.rb', /"a.rb" — that file type/],
  ['linux', 'a.SH', 'bash'],
])('on %s the script %s is run by %s', async (platform, path, expected) => {
  const shell = { getPowerShellExecutable: async () => 'powershell.exe' }
  const runtime = await new ScriptRuntimes(platform, shell).resolve(path, [])
  expect(typeof runtime === 'string' ? runtime : runtime.label).toMatch(expected)
})
