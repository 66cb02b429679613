/** The assistant's tools for the web, which work in the in-app browser. */
import { draftGmail } from './draft-gmail.ts'
import { googleTools } from './google.ts'
import { openingTools } from './pages.ts'
import { searchTools } from './search.ts'

export const webTools = [...searchTools, ...openingTools, ...googleTools, draftGmail]
