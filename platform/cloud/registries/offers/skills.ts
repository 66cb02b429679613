/// <reference types="vite/types/importMeta.d.ts" />
import { packFolder } from '../pack-folder.ts'
import { type Drawing, iconsOf } from './icons.ts'

interface Offer {
  readonly displayName: string
  readonly shortDescription: string
  readonly categories: readonly string[]
  readonly drawing: Drawing
  readonly isFeatured?: boolean
  /** Of somebody else than Norvanta. */
  readonly isForeign?: boolean
}

/** Skills that everybody finds from the start, by the names of their folders. */
const offers: Readonly<Record<string, Offer>> = {
  'answer-email': {
    displayName: 'Answer an email',
    shortDescription: 'Writes a short, complete reply that only waits to be sent.',
    categories: ['Writing', 'Email'],
    drawing: 'envelope',
    isFeatured: true,
  },
  'meeting-notes': {
    displayName: 'Meeting notes',
    shortDescription: 'Decisions, tasks and open questions from a recording or rough notes.',
    categories: ['Writing', 'Meetings'],
    drawing: 'people',
    isFeatured: true,
  },
  'fill-in-form': {
    displayName: 'Fill in a form',
    shortDescription: 'Fills in the form on the screen and leaves sending it to you.',
    categories: ['Everyday'],
    drawing: 'form',
    isFeatured: true,
  },
  'what-is-here': {
    displayName: 'What is here?',
    shortDescription: 'Explains the program in front of you, with words to say for each step.',
    categories: ['Everyday'],
    drawing: 'question',
    isFeatured: true,
  },
  'clean-up-table': {
    displayName: 'Clean up a table',
    shortDescription: 'Repairs double rows, dates and spellings in a copy of your table.',
    categories: ['Files', 'Tables'],
    drawing: 'table',
  },
  'plan-my-day': {
    displayName: 'Plan my day',
    shortDescription: 'A plan that holds, with pauses and few changes between programs.',
    categories: ['Planning'],
    drawing: 'calendar',
  },
  'summarize-papers': {
    displayName: 'Summarize papers',
    shortDescription: 'Question, method, results and limits of papers and reports, side by side.',
    categories: ['Research', 'Files'],
    drawing: 'book',
  },
  'sort-folder': {
    displayName: 'Sort a folder',
    shortDescription: 'Brings order into a full folder, deletes nothing and can be undone.',
    categories: ['Files'],
    drawing: 'folder',
  },
  'plain-language': {
    displayName: 'Plain language',
    shortDescription: 'Says in simple words what a letter wants from you, and until when.',
    categories: ['Reading'],
    drawing: 'speech',
    isForeign: true,
  },
  'compare-offers': {
    displayName: 'Compare offers',
    shortDescription: 'Puts quotes or products side by side, with prices for the same amount.',
    categories: ['Everyday', 'Tables'],
    drawing: 'scales',
    isForeign: true,
  },
}

const files = import.meta.glob<string>('./skills/**/*.md', { eager: true, query: '?raw', import: 'default' })

const descriptionIn = (folder: string): string =>
  /^description: (.*)$/m.exec(files[`./skills/${folder}/SKILL.md`] ?? '')?.[1] ?? ''

/** Each with its files. */
export const offeredSkills = () =>
  Object.entries(offers).map(([name, { drawing, isForeign, isFeatured = false, ...presentation }]) => ({
    details: {
      ...presentation,
      ...iconsOf(drawing),
      name,
      description: descriptionIn(name),
      categories: [...presentation.categories],
    },
    isOfficial: !isForeign,
    isFeatured,
    archive: packFolder(files, `./skills/${name}/`),
  }))
