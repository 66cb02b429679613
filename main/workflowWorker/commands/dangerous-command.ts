import { RE2JS } from 're2js'
import { inOneLine } from '#shared/lib'

const everything = 'recursive force delete of a root/home/all path'

/** For lines in small letters with single blanks. */
const dangers: readonly (readonly [pattern: RegExp, reason: string])[] = [
  [/\brm\s+(-[a-z]*\s+)*-[a-z]*r[a-z]*f[a-z]*\s+(\/|~|\$home|\.|\*)(\s|$)/, everything],
  [/\brm\s+(-[a-z]*\s+)*-[a-z]*f[a-z]*r[a-z]*\s+(\/|~|\$home|\.|\*)(\s|$)/, everything],
  [/\brm\s+-rf\s+\//, 'rm -rf /'],
  [/\bmkfs(\.|\b)/, 'filesystem format (mkfs)'],
  [/\bdd\s+if=/, 'raw disk write (dd)'],
  [/>\s*\/dev\/(sd|nvme|disk|hd)/, 'write to a raw block device'],
  [/:\(\)\s*\{\s*:\s*\|\s*:\s*&\s*\}\s*;\s*:/, 'fork bomb'],
  [/\bformat\s+[a-z]:/, 'drive format'],
  [/\bdel\s+\/[a-z]\s+.*[a-z]:\\?(\s|$)/, 'recursive force delete of a drive'],
  [/\brd\s+\/s\s+\/q\s+[a-z]:\\?(\s|$)/, 'recursive directory removal of a drive'],
  [
    /remove-item\s+.*-recurse\s+.*-force\s+.*(\\$|[a-z]:\\?(\s|$|'|"))/,
    'recursive force remove of a drive root',
  ],
  [/(^|[;&|]|\bsudo\s+|\bdoas\s+)\s*shutdown\b/, 'system shutdown'],
  [/(^|[;&|]|\bsudo\s+|\bdoas\s+)\s*reboot\b/, 'system reboot'],
  [/(^|[;&|]|\bsudo\s+|\bdoas\s+)\s*halt\b/, 'system halt'],
]

/** JavaScript's own expressions can take minutes for lines that are made for that. These grow only with the line. */
const patterns = dangers.map(([pattern, reason]) => ({ pattern: RE2JS.compile(pattern.source), reason }))

/** Why a command line is never run, not even when the person allows it. */
export const isDangerousCommand = (
  command: string,
): { readonly dangerous: false } | { readonly dangerous: true; readonly reason: string } => {
  const line = inOneLine(command).toLowerCase()
  const found = patterns.find(({ pattern }) => pattern.test(line))
  return found ? { dangerous: true, reason: found.reason } : { dangerous: false }
}
