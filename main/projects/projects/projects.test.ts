import { mkdtempSync, readdirSync, renameSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, test } from 'vitest'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import type { Project, ProjectCreateInput } from '#shared/projects'
import { ProjectsService } from './index.ts'
import { buildProjectPrompt } from './project-prompt.ts'
import { resolveProjectWorkspaceScope } from './workspace-scope.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-projects-'))
})
afterEach(() => removeFolder(folder))

const encryption = new FakeEncryption()
const start = (userId: string | null = 'anna') => {
  const service = new ProjectsService({ baseDir: folder, encryption })
  service.setUser(userId)
  return service
}

describe('projects', () => {
  it('are listed by their last use, or their last change before the first', async () => {
    const projects = start()
    const [old, used, changed] = await Promise.all(
      ['Old', 'Used', 'Changed'].map((name) => projects.create({ name }, 1000)),
    )
    await projects.markUsed(used?.id ?? '', 5000)
    await projects.markUsed(old?.id ?? '', 2000)
    await projects.update({ id: old?.id ?? '', description: 'A later change' }, 9000)
    await projects.update({ id: changed?.id ?? '', description: 'Never used' }, 7000)
    expect((await start().list()).map(({ name }) => name)).toEqual(['Changed', 'Used', 'Old'])
  })

  it('are as they were when a change can’t be stored', async () => {
    const projects = start()
    const { id } = await projects.create({ name: 'Thesis' })
    renameSync(folder, `${folder}-aside`)
    writeFileSync(folder, '')
    await expect(projects.create({ name: 'Garden' })).rejects.toThrow()
    // To Windows nothing can lie below a file, so that it takes the project's own for one that is gone.
    if (process.platform !== 'win32') await expect(projects.remove(id)).rejects.toThrow()
    rmSync(folder)
    renameSync(`${folder}-aside`, folder)
    expect((await projects.list()).map(({ name }) => name)).toEqual(['Thesis'])
  })

  it('are there but for the one whose file is damaged', async () => {
    for (const name of ['Garden', 'Thesis', 'House']) await start().create({ name })
    const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((path) =>
      path.endsWith('.enc'),
    )
    truncateSync(join(folder, files[0] ?? ''), 100)
    expect(await start().list()).toHaveLength(2)
  })

  it('are stored within their limits', async () => {
    const file = { kind: 'file', name: ' ', path: '/notes/plan.md ' } as const
    const project = await start().create({
      name: ` ${'n'.repeat(85)}`,
      starterPrompts: [' a ', '', 'a', 'b', 'c', 'd', 'e', 'f', 'g'],
      contextFiles: [file, { ...file, path: '/notes/plan.md', name: 'Again' }],
      restrictToWorkingDirectory: true,
      workingDirectory: '  ',
    })
    expect(project).toMatchObject({
      name: 'n'.repeat(80),
      userId: 'anna',
      starterPrompts: ['a', 'b', 'c', 'd', 'e', 'f'],
      contextFiles: [{ kind: 'file', name: 'plan.md', path: '/notes/plan.md' }],
      workingDirectory: null,
      restrictToWorkingDirectory: false,
    })
  })

  it('have a name, also after a change', async () => {
    const projects = start()
    await expect(projects.create({ name: '  ' })).rejects.toThrow('A project needs a name.')
    const { id } = await projects.create({ name: 'Thesis', workingDirectory: '/work' })
    await expect(projects.update({ id, name: '' })).rejects.toThrow('A project needs a name.')
    expect(await projects.update({ id: 'gone', name: 'Other' })).toBeNull()
    expect(await projects.update({ id, restrictToWorkingDirectory: true })).toMatchObject({
      name: 'Thesis',
      restrictToWorkingDirectory: true,
    })
    expect(await projects.update({ id, workingDirectory: null })).toMatchObject({
      restrictToWorkingDirectory: false,
    })
  })
})

const project = (fields: ProjectCreateInput): Project => ({
  id: 'thesis',
  createdAt: 0,
  updatedAt: 0,
  description: '',
  workingDirectory: null,
  restrictToWorkingDirectory: false,
  instructions: '',
  contextFiles: [],
  skillIds: [],
  mcpServerIds: [],
  starterPrompts: [],
  ...fields,
})

describe('what the assistant is told of a project', () => {
  const opening =
    'You are working in the user\'s project "Thesis". Every request in this conversation belongs to this project: follow its instructions and use its reference material.'
  const file = (name: string, length: number) => {
    const path = join(folder, name)
    writeFileSync(path, 'x'.repeat(length))
    return { kind: 'file', name, path } as const
  }

  it('is one sentence when it has only a name', async () => {
    const thesis = project({ name: 'Thesis', workingDirectory: '/work' })
    expect(await buildProjectPrompt(thesis, { workspaceApplied: false })).toBe(opening)
  })

  it('has short texts whole, as long as there is room, and names the others', async () => {
    const files = [file('one.md', 5000), file('two.md', 5000), file('three.md', 3000), file('four.pdf', 10)]
    const texts = { kind: 'folder', name: 'texts', path: '/texts' } as const
    const thesis = project({
      name: 'Thesis',
      description: ' A book ',
      workingDirectory: '/work',
      instructions: 'Be short.\n',
      contextFiles: [...files, texts],
    })
    const paths = files.map(({ path }) => path)
    const loaded = (index: number) => [
      `--- ${files[index]?.name} (${paths[index]}) ---`,
      'x'.repeat(5000),
      `--- end of ${files[index]?.name} ---`,
    ]
    expect((await buildProjectPrompt(thesis, { workspaceApplied: true })).split('\n')).toEqual([
      opening,
      'Purpose: A book',
      'Project folder: /work — relative paths resolve here and new files are saved here unless the user names another location.',
      '',
      '### Project instructions',
      'Be short.',
      '',
      '### Project reference files',
      'Already loaded below — use them directly, do not read them again:',
      ...loaded(0),
      ...loaded(1),
      'Read these with read_user_file when the task needs them:',
      `- ${paths[2]}`,
      `- ${paths[3]}`,
      'Project folders — explore with list_directory or search_in_files when relevant:',
      '- /texts',
    ])
    const short = await buildProjectPrompt(thesis, { workspaceApplied: true, contextSize: 16_384 })
    expect(short).toContain(`- ${paths[0]}`)
    expect(short).not.toContain('x'.repeat(3001))
  })

  it('leaves room for the conversation, however many files there are', async () => {
    const files = Array.from({ length: 1000 }, (_, index) => ({
      kind: 'file' as const,
      name: '',
      path: `/texts/${'n'.repeat(50)}/${index}.pdf`,
    }))
    const prompt = await buildProjectPrompt(project({ name: 'Thesis', contextFiles: files }), {
      workspaceApplied: true,
    })
    expect(prompt.length).toBeLessThan(5000)
    expect(prompt).toMatch(/\n- and 9\d\d more, which list_directory shows in \/texts\/n+$/)
  })
})

test.each([
  ['no folder', null, false, null, false, null],
  ['a folder of its own', '/work', false, null, false, false],
  ['a folder that it stays in', '/work', true, null, false, true],
  [
    'a folder in the one that the assistant never leaves',
    `${homedir()}/ai/work`,
    false,
    `${homedir()}/ai`,
    true,
    true,
  ],
  ['a folder outside of that', '/work', true, `${homedir()}/ai`, true, null],
])(
  'where a chat of a project works that has %s',
  (_name, workingDirectory, stays, aiWorkspaceFolder, restrictAiToFolder, restrictToFolder) => {
    const scope = resolveProjectWorkspaceScope(
      { workingDirectory, restrictToWorkingDirectory: stays },
      { aiWorkspaceFolder, restrictAiToFolder },
    )
    const expected = {
      workspaceFolderPath: workingDirectory,
      restrictToFolder,
      newFileFolderPath: workingDirectory,
    }
    expect(scope).toEqual(restrictToFolder === null ? null : expected)
  },
)
