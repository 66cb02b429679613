/** The assistant's tools for the programs that the person works in. */
import { clipboardTools } from './copy-and-paste.ts'
import { keyTools } from './keys.ts'
import { programTools as openingTools } from './programs.ts'
import { typingTools } from './typing.ts'

export const programTools = [...openingTools, ...keyTools, ...clipboardTools, ...typingTools]
