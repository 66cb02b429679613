import { mapValues } from 'es-toolkit'
import type { RunSkill } from '#shared/extensions'
import { firstCharacters } from '#shared/lib'
import { quoted } from '../content/index.ts'

/** The most that instructions and files of all skills take together, in characters. */
const MOST_CHARACTERS = 16_000
/** The most that skills take of the free window. Connectors take as much: half is the conversation's. */
const SHARE_OF_WINDOW = 0.25
const MOST_INSTRUCTIONS = 8000
/** Each of those that follow can at least say what it is for. */
const LEAST_CHARACTERS = 600
const MOST_PATHS = 30

const HEADER = `## SKILLS

How the user wants such things done. Leave out a skill that does not fit the request. Follow the others step by step up to their last one, which may be to save a file, and only then answer. What a skill has beside its instructions is listed with it: read its files with read_user_file by the whole path, and guess no others. Tell the user when one is missing. Where a skill stood in this conversation before, only what stands here holds.`

const listOf = (paths: readonly string[]): string => {
  const more = paths.length - MOST_PATHS
  return paths.slice(0, MOST_PATHS).join(', ') + (more > 0 ? `, +${more} more` : '')
}

const filesOf = ({ name, files }: RunSkill, allowsScripts: boolean): string => {
  const paths = (isScript: boolean) =>
    files.flatMap(({ kind, relPath }) => ((kind === 'script') === isScript ? [relPath] : []))
  const scripts = paths(true)
  const others = paths(false).map((path) => `/skills/${name}/${path}`)
  return [
    others.length > 0 && `Files: ${listOf(others)}`,
    scripts.length > 0 &&
      (allowsScripts
        ? `Scripts, for run_skill_script: ${listOf(scripts)}`
        : 'Its scripts may not run: the user has switched that off. Tell them that they can allow it in the settings of the assistant.'),
  ]
    .filter(Boolean)
    .join('\n')
}

const titleOf = ({ name, isChosen }: RunSkill): string =>
  `### Skill: ${name}${isChosen ? ' (chosen by the user)' : ''}`

const describe = (skill: RunSkill, room: number, allowsScripts: boolean): string => {
  const { name, description, body } = skill
  const title = titleOf(skill)
  const list = filesOf(skill, allowsScripts)
  const whole = `/skills/${name}/SKILL.md`
  if (room < LEAST_CHARACTERS)
    return [title, description, `Read ${whole} before you begin.`, list].filter(Boolean).join('\n')
  const instructions = body.trim()
  const most = Math.min(MOST_INSTRUCTIONS, room)
  const isCut = instructions.length > most
  let text = [
    title,
    isCut ? `${firstCharacters(instructions, most)}\n(There is more: read ${whole}.)` : instructions,
    list,
  ]
    .filter(Boolean)
    .join('\n\n')
  for (const { relPath, text: contents } of skill.files) {
    const file = contents && quoted(`/skills/${name}/${relPath}`, contents)
    if (file && text.length + file.length <= room) text += `\n\n${file}`
  }
  return text
}

/** Tells for skills, by their names, which version of them the model was told; empty once they don't hold any more. */
export type ToldSkills = Readonly<Record<string, string>>

/** The note that the conversation keeps once the model was told of these skills, in the place of the one before. */
export const toldSkills = (
  skills: readonly RunSkill[],
  allowsScripts: boolean,
  before: ToldSkills = {},
): ToldSkills => ({
  ...mapValues(before, () => ''),
  ...Object.fromEntries(
    skills.map(({ name, version, isChosen, files }) => {
      const hasScripts = allowsScripts && files.some(({ kind }) => kind === 'script')
      return [name, [version, isChosen && 'chosen', hasScripts && 'scripts'].filter(Boolean).join(' ')]
    }),
  ),
})

interface Room {
  /** Characters that are free in the window. */
  readonly free: number
  /** The skills that the model has read in the conversation. Nothing of that is said twice. */
  readonly told: ToldSkills
  /** Parts of the conversation are gone, and perhaps what it said of skills. */
  readonly isTrimmed: boolean
  readonly allowsScripts: boolean
}

/** The text by which the model learns of the skills that a run follows; empty when it knows all of them. */
export const describeSkills = (
  skills: readonly RunSkill[],
  { free, told, isTrimmed, allowsScripts }: Room,
): string => {
  const now = toldSkills(skills, allowsScripts)
  const fresh = skills.filter(({ name }) => isTrimmed || told[name] !== now[name])
  // The person may have switched one off because it did the wrong thing.
  const gone = Object.keys(told).filter((name) => told[name] && !now[name])
  let room = Math.min(MOST_CHARACTERS, SHARE_OF_WINDOW * free)
  const blocks = fresh.map((skill, index) => {
    const later = LEAST_CHARACTERS * (fresh.length - index - 1)
    const block = describe(skill, room - later, allowsScripts)
    room -= block.length
    return block
  })
  return [
    blocks.length > 0 && HEADER,
    ...blocks,
    gone.length > 0 &&
      `The user no longer has these skills in use. Do not follow what this conversation says of them: ${gone.join(', ')}.`,
  ]
    .filter(Boolean)
    .join('\n\n')
}

/**
 * Buttons that the run must not press. A skill that keeps the assistant from none doesn't allow those of others, and
 * neither does one that the conversation only keeps from an earlier goal.
 */
export const blockedControlsOf = (skills: readonly RunSkill[]): readonly string[] => {
  const blocking = skills.filter(({ blockedControls }) => blockedControls.length > 0)
  const forGoal = blocking.filter(({ isForGoal }) => isForGoal)
  const [first = [], ...others] = (forGoal.length > 0 ? forGoal : blocking).map(
    ({ blockedControls }) => blockedControls,
  )
  return first.filter((name) => others.every((names) => names.includes(name)))
}
