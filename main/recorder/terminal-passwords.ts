import { isTerminal } from '#shared/app-names'
import type { RecordedEvent, RecordedKey, RecordedText } from '#shared/recorder'
import { commonEnds } from './common-ends.ts'

type TypedEvent = RecordedKey | RecordedText

/** Commands that ask for a password in the next line. */
const asking =
  /(?:^|[\s|&;(`])(?:sudo|su|doas|runas|ssh|ssh-(?:add|copy-id|keygen)|scp|sftp|ftp|rsync|passwd|kinit|gpg|openssl|cryptsetup|mysql|mysqldump|psql|smbclient|telnet|login)(?:\s|$)/i

/** Whoever has mistyped a password writes nearly the same again. */
const isLike = (one: string, other: string): boolean => {
  const { start, end } = commonEnds(one, other)
  return 2 * (start + end) >= Math.max(one.length, other.length)
}

/** Together with Alt, many keyboards type signs. */
const isShortcut = ({ modifiers = [] }: RecordedKey): boolean =>
  modifiers.includes('Meta') || (modifiers.includes('Control') && !modifiers.includes('Alt'))

/** Terminals have no password fields: only what stands in the line before tells that one was asked for. */
export const findTerminalPasswords = (events: readonly RecordedEvent[]): readonly TypedEvent[] => {
  const found: TypedEvent[] = []
  let line = ''
  let typed: TypedEvent[] = []
  let isAsked = false
  let password: string | null = null
  const endLine = () => {
    const isCommand = asking.test(line)
    if (line && !isCommand && (isAsked || (password !== null && isLike(line, password)))) {
      found.push(...typed)
      password = line
    } else if (line) password = null
    isAsked = isCommand
    line = ''
    typed = []
  }
  for (const event of events) {
    if (event.type !== 'key' && event.type !== 'text') continue
    if (!isTerminal({ appName: event.element?.appName ?? '', title: event.element?.name ?? '' })) continue
    if (event.type === 'text') {
      line += event.text ?? ''
      typed.push(event)
    } else if (event.keyName === 'Enter') endLine()
    else if (event.keyName === 'Backspace') line = line.slice(0, -1)
    else if (event.char && !isShortcut(event)) {
      line += event.char
      typed.push(event)
    }
  }
  // The recording may end in the middle of one.
  endLine()
  return found
}
