/** What people add to a request by a word that begins with "/" or "@". */
export { MentionChips } from './mention-chips.tsx'
export { type ChosenMentions, mentionKinds } from './mention-kinds.ts'
export { ComposerMentionMenu } from './mention-menu.tsx'
export { type ContextMention, useContextMention } from './use-context-mention.ts'
