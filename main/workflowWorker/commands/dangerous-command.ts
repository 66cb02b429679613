import vm from 'node:vm'
import { inOneLine } from '#shared/lib'

const everything = 'recursive force delete of a root/home/all path'

/** For lines in small letters with single blanks. */
const patterns: readonly (readonly [pattern: RegExp, reason: string])[] = [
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

/** Some lines are made so that a pattern takes minutes. */
const LIMIT_MS = 500

const script = new vm.Script('patterns.findIndex((pattern) => pattern.test(line))')

/** Why a command line is never run, not even when the person allows it. */
export const isDangerousCommand = (
  command: string,
): { readonly dangerous: false } | { readonly dangerous: true; readonly reason: string } => {
  const line = inOneLine(command).toLowerCase()
  try {
    const world = { patterns: patterns.map(([pattern]) => pattern), line }
    const [, reason] = patterns[script.runInNewContext(world, { timeout: LIMIT_MS })] ?? []
    return reason === undefined ? { dangerous: false } : { dangerous: true, reason }
  } catch {
    return { dangerous: true, reason: 'too long to be checked' }
  }
}
