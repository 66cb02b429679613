const begin = performance.now()

const pad = (value: number, length: number) => String(Math.floor(value)).padStart(length, '0')

/** Writes a line as the real server does, with the time since its start. */
export const log = (text: string, level: 'I' | 'W' | 'E' = 'I'): void => {
  const elapsed = performance.now() - begin
  const time = [
    Math.floor(elapsed / 60_000),
    pad((elapsed / 1000) % 60, 2),
    pad(elapsed % 1000, 3),
    pad((elapsed * 1000) % 1000, 3),
  ]
  process.stderr.write(`${time.join('.')} ${level} ${text}\n`)
}
