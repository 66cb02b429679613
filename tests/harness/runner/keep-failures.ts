/** Keeps what explains a failed journey: the picture of its screen and what the application printed. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { beforeEach } from 'vitest'
import { Norvanta } from '../norvanta.ts'

const root = join(import.meta.dirname, '../../..')
const folder = join(root, '.cache/failures')

beforeEach(({ onTestFailed }) => {
  const began = Date.now()
  onTestFailed(async ({ task }) => {
    mkdirSync(folder, { recursive: true })
    const title = task.name.replace(/\W+/g, '-').slice(0, 80)
    const machines = Norvanta.all.filter(({ removedAt }) => removedAt >= began)
    for (const [index, machine] of machines.entries()) {
      const file = join(folder, index === 0 ? title : `${title}-${index + 1}`)
      const picture = await machine.picture()
      if (picture) writeFileSync(`${file}.png`, picture)
      writeFileSync(`${file}.log`, machine.output)
      const end = machine.output.trimEnd().split('\n').slice(-20).join('\n')
      console.error(
        `The screen and all output are in ${relative(root, file)}.{png,log}. The last lines:\n${end}`,
      )
    }
  })
})
