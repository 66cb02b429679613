import { z } from 'zod'
import { defineTool, failed, harmless, nothing } from '../tools/index.ts'

/** Lets the model look for tools of connectors that it wasn't offered. `find` offers it those that it gives. */
export const createFindTools = (find: (wanted: string) => readonly string[]) =>
  defineTool({
    name: 'find_tools',
    description:
      'Look for more tools of the services that the user has connected. Always try this before you say that something cannot be done.',
    input: z.object({ capability: z.string().describe('What the tool should do, in English') }),
    // Their descriptions are the words of strangers.
    brings: 'foreign',
    touches: nothing,
    acts: harmless,
    run: async ({ capability }) => {
      const names = find(capability)
      return names.length > 0
        ? `You can call these now: ${names.join(', ')}.`
        : failed('There is no other tool for this. Describe it in other words, or go on without one.')
    },
  })
