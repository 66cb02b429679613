/** The assistant's tools for the programs that the person works in. */
import { clipboardTools } from './copy-and-paste.ts'
import { keyTools } from './keys.ts'
import { appTools } from './programs.ts'
import { typingTools } from './typing.ts'

export const programTools = [...appTools, ...keyTools, ...clipboardTools, ...typingTools]
