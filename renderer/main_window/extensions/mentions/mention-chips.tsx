import { useTranslation } from 'react-i18next'
import { RemovableChip } from '#renderer/design-system/composer'
import type { ContextMention } from './use-context-mention.ts'

/** What goes along with the next text, for a `ChipRow`. */
export const MentionChips = ({ mention: { selected, remove } }: { mention: ContextMention }) => {
  const { t } = useTranslation()
  return selected.map((item) => (
    <RemovableChip
      key={`${item.kind} ${item.id}`}
      icon={item.icon}
      text={item.name}
      title={item.description}
      label={t(item.removeKey)}
      onClick={() => remove(item)}
    />
  ))
}
