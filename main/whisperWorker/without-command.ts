import { matchesCommandTrigger, restAfterPhrase } from '#shared/commands'

const rest = (text: string, command: string): string | null => {
  const after = restAfterPhrase(text, command)
  if (after !== null) return after
  // Whisper may have heard it a little differently.
  const words = text.split(/\s+/)
  const count = command.trim().split(/\s+/).length
  return matchesCommandTrigger(words.slice(0, count).join(' '), [command])
    ? words.slice(count).join(' ')
    : null
}

/** What is dictated by "Type hello there.": "Hello there." */
export const withoutCommand = (text: string, commands: readonly string[]): string => {
  for (const command of commands) {
    const dictated = rest(text.trim(), command)
    if (dictated !== null) return dictated.charAt(0).toUpperCase() + dictated.slice(1)
  }
  return text
}
