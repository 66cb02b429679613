import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { removeFolder } from '#shared/lib/testing'
import { SkillsService } from '../../main/extensions/skills/skills-service.ts'
import { type Measurement, medianTimes } from './measurement.ts'

const RUNS = 20
const FEW = 5
const MANY = 200

const libraryOf = async (folder: string, count: number): Promise<() => Promise<void>> => {
  const skills = new SkillsService(folder)
  for (let index = 0; index < count; index++)
    await skills.create({
      name: `skill-${index}`,
      description: 'Writes the weekly report',
      body: '1. Do it.',
    })
  let enabled = true
  return async () => {
    enabled = !enabled
    await skills.update({ id: 'skill-0', enabled })
  }
}

export const skillSwitch: Measurement = {
  name: 'skill-switch',
  about: `Switch one skill among ${MANY}, beside one among ${FEW}`,
  unit: 'times as long',
  goal: 2,
  async run() {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-skills-'))
    try {
      const many = await libraryOf(join(folder, 'many'), MANY)
      const few = await libraryOf(join(folder, 'few'), FEW)
      const [long, short] = await medianTimes(RUNS, many, few)
      return { value: long / short, baseline: `${long.toFixed(1)} ms beside ${short.toFixed(1)} ms` }
    } finally {
      await removeFolder(folder)
    }
  },
}
