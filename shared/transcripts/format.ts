import type { MediaTranscript, TranscriptSegment } from './records.ts'

export const transcriptFormats = ['timestamped', 'plain', 'srt', 'vtt'] as const

const HOUR = 3600
/** A longer pause begins a new paragraph. */
const PARAGRAPH_PAUSE_SECONDS = 2

const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** "01:02:03", or "62:03" without hours. Before the fraction of a second stands the given separator. */
const timeOf = (seconds: number, hasHours: boolean, separator?: ',' | '.'): string => {
  const all = Math.max(0, Math.round(1000 * seconds))
  const minutes = Math.floor(all / 60_000)
  const parts = [...(hasHours ? [Math.floor(minutes / 60), minutes % 60] : [minutes])]
  const time = [...parts, Math.floor(all / 1000) % 60].map(twoDigits).join(':')
  return separator ? `${time}${separator}${String(all % 1000).padStart(3, '0')}` : time
}

/** "0:05", "10:00", "1:02:05" */
export const formatDuration = (seconds: number): string =>
  timeOf(seconds, seconds >= HOUR).replace(/^0(?=\d)/, '')

const nameOf = ({ speaker }: TranscriptSegment): string => (speaker === undefined ? '' : `Speaker ${speaker}`)

const withName = (segment: TranscriptSegment): string =>
  [nameOf(segment), segment.text].filter(Boolean).join(': ')

const span = ({ start, end }: TranscriptSegment, separator: ',' | '.'): string =>
  `${timeOf(start, true, separator)} --> ${timeOf(end, true, separator)}`

const paragraphsOf = (segments: readonly TranscriptSegment[]): string[] => {
  const paragraphs: string[][] = []
  let last: TranscriptSegment | undefined
  for (const segment of segments) {
    const isSame =
      last && segment.speaker === last.speaker && segment.start - last.end < PARAGRAPH_PAUSE_SECONDS
    const name = nameOf(segment)
    if (isSame) paragraphs.at(-1)?.push(segment.text)
    else paragraphs.push([...(name ? [`${name}:`] : []), segment.text])
    last = segment
  }
  return paragraphs.map((texts) => texts.join(' '))
}

/** Any other format than these gives a line with its time for each segment. */
export const formatTranscript = (
  { segments, durationSeconds }: Pick<MediaTranscript, 'segments' | 'durationSeconds'>,
  format: string,
): string => {
  switch (format) {
    case 'srt':
      return segments
        .map((segment, index) => `${index + 1}\n${span(segment, ',')}\n${withName(segment)}`)
        .join('\n\n')
    case 'vtt': {
      const voice = (segment: TranscriptSegment) => (nameOf(segment) ? `<v ${nameOf(segment)}>` : '')
      return ['WEBVTT', ...segments.map((each) => `${span(each, '.')}\n${voice(each)}${each.text}`)].join(
        '\n\n',
      )
    }
    case 'plain':
      return paragraphsOf(segments).join('\n\n')
    default:
      return segments
        .map((segment) => `[${timeOf(segment.start, durationSeconds >= HOUR)}] ${withName(segment)}`)
        .join('\n')
  }
}
