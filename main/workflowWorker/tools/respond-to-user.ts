import { z } from 'zod'
import { defineTool } from './tool.ts'

/** Ends the run: what it returns is the answer that the person reads. */
export const respondToUser = defineTool({
  name: 'respond_to_user',
  input: z.object({
    message: z.string().describe('The final answer, written for the user.'),
  }),
  run: async ({ message }) => message,
})
