import { randomBytes } from 'node:crypto'
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { zipSync } from 'fflate'
import { ProjectPackageIo } from '#main/projects/packages'
import { removeFolder } from '#shared/lib/testing'
import type { Project } from '#shared/projects'
import type { Measurement } from './measurement.ts'
import { longestStandstill } from './standstill.ts'

const FILES = 20
const FILE_SIZE = 10_000_000

/** Half of it can be made smaller, as with most documents. */
const contents = Buffer.concat([
  randomBytes(FILE_SIZE / 2),
  Buffer.from('All sums in words. '.repeat(FILE_SIZE / 38)),
])

export const projectExport: Measurement = {
  name: 'project-export',
  about: 'Export a project with 200 MB of files: the longest standstill, beside zipping them in memory',
  unit: 'times',
  goal: 0.1,
  async run() {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-export-'))
    try {
      const references = join(folder, 'references')
      mkdirSync(references)
      const names = Array.from({ length: FILES }, (_, index) => `${index}.txt`)
      for (const name of names) writeFileSync(join(references, name), contents)
      const project: Project = {
        id: 'thesis',
        name: 'Thesis',
        description: '',
        instructions: '',
        workingDirectory: null,
        restrictToWorkingDirectory: false,
        contextFiles: [{ kind: 'folder', name: 'references', path: references }],
        skillIds: [],
        mcpServerIds: [],
        starterPrompts: [],
        createdAt: 0,
        updatedAt: 0,
      }
      const io = new ProjectPackageIo({
        projects: { userId: null, get: async () => project, create: async () => project },
        skills: {
          list: async () => [],
          import: () => {
            throw new Error('Nothing is imported here')
          },
        },
        connectors: { list: async () => [] },
      })
      const streamed = await longestStandstill(() =>
        io.exportToFile(project.id, { includeReferences: true }, join(folder, 'streamed.zip')),
      )
      const inMemory = await longestStandstill(async () => {
        const files = names.map((name) => [name, readFileSync(join(references, name))] as const)
        writeFileSync(join(folder, 'in-memory.zip'), zipSync(Object.fromEntries(files)))
      })
      return {
        value: streamed / inMemory,
        baseline: `${streamed.toFixed(1)} ms, in memory: ${inMemory.toFixed(1)} ms`,
      }
    } finally {
      removeFolder(folder)
    }
  },
}
