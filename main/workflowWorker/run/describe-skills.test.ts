import { expect, test } from 'vitest'
import type { RunSkill } from '#shared/extensions'
import { blockedControlsOf, describeSkills, toldSkills } from './describe-skills.ts'

const skill = (name: string, more: Partial<RunSkill> = {}): RunSkill => ({
  id: name,
  name,
  description: `For ${name}`,
  dirPath: `/data/${name}`,
  isChosen: false,
  isForGoal: true,
  isOwn: true,
  body: `How to do ${name}.`,
  version: '1',
  files: [],
  blockedControls: [],
  ...more,
})
const file = (relPath: string, text?: string): RunSkill['files'][number] => ({
  relPath,
  name: relPath,
  size: 1,
  kind: relPath.startsWith('scripts') ? 'script' : 'reference',
  ...(text !== undefined && { text }),
})
const room = { free: 60_000, told: {}, isTrimmed: false, allowsScripts: true }

test('the model learns what a skill says and has, and nothing twice', () => {
  const report = skill('report', {
    isChosen: true,
    files: [file('references/tone.md', 'Be kind.'), file('references/big.csv'), file('scripts/count.py')],
  })
  const told = describeSkills([report], room)
  expect(told).toContain('### Skill: report (chosen by the user)\n\nHow to do report.')
  expect(told).toContain('Files: /skills/report/references/tone.md, /skills/report/references/big.csv\n')
  expect(told).toContain('run_skill_script: scripts/count.py')
  expect(told).toContain('Be kind.')
  expect(describeSkills([report], { ...room, allowsScripts: false })).not.toContain('count.py')
  const again = { ...room, told: toldSkills([report], true) }
  expect(describeSkills([report], again)).toBe('')
  expect(describeSkills([{ ...report, version: '2' }], again)).toContain('How to do report.')
  expect(describeSkills([report], { ...again, allowsScripts: false })).toContain('may not run')
  expect(describeSkills([], room)).toBe('')
  expect(describeSkills([report], { ...again, isTrimmed: true })).toContain('How to do report.')
})

test('the model learns once that a skill was switched off, and reads it again when it is back', () => {
  const [report, mail] = [skill('report'), skill('mail')]
  const told = toldSkills([report, mail], true)
  const news = describeSkills([mail], { ...room, told })
  expect(news).toMatch(/no longer .+: report\.$/)
  const after = { ...room, told: toldSkills([mail], true, told) }
  expect(describeSkills([mail], after)).toBe('')
  expect(describeSkills([mail, report], after)).toContain('How to do report.')
})

test.each([60_000, 25_000, 4000])('of %d free characters skills leave most to the conversation', (free) => {
  const long = (name: string) =>
    skill(name, { body: 'word '.repeat(3000), files: [file('references/a.md', 'text '.repeat(600))] })
  const told = describeSkills([long('one'), long('two'), long('three'), long('four')], { ...room, free })
  // Each keeps its name and the way to the rest.
  expect(told.length).toBeLessThan(Math.min(16_000, 0.25 * free) + 2000)
  for (const name of ['one', 'two', 'three', 'four']) expect(told).toContain(`/skills/${name}/SKILL.md`)
})

test('buttons stay untouched that all skills with such a list keep from the assistant', () => {
  const lists = [['Send', 'Delete'], [], ['Delete']]
  expect(blockedControlsOf(lists.map((blockedControls) => skill('a', { blockedControls })))).toEqual([
    'Delete',
  ])
})

test('a skill of an earlier goal frees no button that one for this goal keeps from the assistant', () => {
  const photos = skill('photos', { blockedControls: ['Delete'] })
  const mail = skill('mail', { blockedControls: ['Send'], isForGoal: false })
  expect(blockedControlsOf([photos, mail])).toEqual(['Delete'])
  expect(blockedControlsOf([skill('notes'), mail])).toEqual(['Send'])
})
