const NAMELESS = 'ai-history'

const slugOf = (title: string): string =>
  title
    .toLowerCase()
    .replace(/[^a-z\d]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, 60)

/** What a session of the AI's history is called when somebody saves it. */
export const exportFileName = ({
  title,
  createdAt,
}: {
  title?: string | null
  createdAt?: string | null
}): string => {
  const [date] = (createdAt ?? '').split('T')
  return `norvanta-${slugOf(title || NAMELESS) || NAMELESS}-${date || 'undated'}.jsonl`
}
