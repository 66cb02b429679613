import { type SkillDraftReference, slugifySkillName } from '#shared/extensions'
import { type CandidateReferenceFile, kindOfFile } from './candidate-files.ts'

const MOST_KEYWORDS = 20
/** Some models write the labels in bold. */
const bodyLine = /^[\s*]*body[\s*]*:[\s*]*(.*)$/i
const labelledLine = /^[\s*]*([a-z]+)[\s*]*:[\s*]*(.*)$/i

interface ParsedDraft {
  readonly name: string
  readonly description: string
  readonly keywords: readonly string[]
  readonly body: string
}

const firstSentence = (text: string): string => {
  const [line = ''] = text.replace(/^#+ */gm, '').trim().split('\n')
  return (/^.*?[.!?](?=\s|$)/.exec(line)?.[0] ?? line).trim()
}

/** Reads a skill out of the model's answer. Whatever is missing there comes from the rest of it, or the title. */
export const parseDraft = (answer: string, title: string): ParsedDraft => {
  const lines = answer.split(/\r?\n/)
  const bodyAt = lines.findIndex((line) => bodyLine.test(line))
  const head = new Map(
    lines.slice(0, bodyAt === -1 ? undefined : bodyAt).flatMap((line) => {
      const [, label, value = ''] = labelledLine.exec(line) ?? []
      return label ? [[label.toLowerCase(), value.trim()]] : []
    }),
  )
  const [, opening = ''] = bodyLine.exec(lines[bodyAt] ?? '') ?? []
  const body = (bodyAt === -1 ? answer : [opening, ...lines.slice(bodyAt + 1)].join('\n')).trim()
  const keywords = (head.get('keywords') ?? '').split(',').map((word) => word.trim().toLowerCase())
  return {
    name: slugifySkillName(head.get('name')) || slugifySkillName(title) || 'new-skill',
    description: head.get('description') || firstSentence(body) || title,
    keywords: keywords.filter((word) => word !== '').slice(0, MOST_KEYWORDS),
    body: body || `# ${title}\n\nInstructions for this skill.`,
  }
}

export const defaultReference = ({
  id,
  sourcePath,
  name,
  label,
  origin,
}: CandidateReferenceFile): SkillDraftReference => ({
  id,
  sourcePath,
  name,
  label,
  origin,
  kind: kindOfFile(name),
  rationale: '',
  recommendedInclude: false,
})

/** Reads which files the model would take along. Those that it doesn't speak of stay out. */
export const parseReferenceSelection = (
  answer: string,
  candidates: readonly CandidateReferenceFile[],
): readonly SkillDraftReference[] => {
  const lines = new Map(
    answer.split('\n').map((line) => {
      const [id = '', ...columns] = line.split('|').map((column) => column.trim())
      return [id.replace(/[^a-z0-9]/gi, ''), columns]
    }),
  )
  return candidates.map((candidate) => {
    const reference = defaultReference(candidate)
    const [choice = '', kind = '', ...rationale] = lines.get(candidate.id) ?? []
    const named = (['script', 'asset', 'reference'] as const).find((one) => kind.toLowerCase().includes(one))
    return {
      ...reference,
      kind: named ?? reference.kind,
      rationale: rationale.join(' | ').trim(),
      recommendedInclude: /include/i.test(choice),
    }
  })
}
