/** How the assistant sees and presses what is in the program in front. */
import { clickingTools } from './click.ts'
import { lookingTools } from './look.ts'
import { planTools } from './plans/index.ts'
import { documentTextTools } from './texts.ts'

export { guardTypingTarget } from './disabled-buttons.ts'
export { findField, focusField } from './focus-field.ts'
export { questionInFront } from './question.ts'
export { screenRefsOf } from './screen-refs.ts'
export const screenTools = [...lookingTools, ...clickingTools, ...documentTextTools, ...planTools]
