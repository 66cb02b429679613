import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditedMacro } from '#renderer/controls/profile-editor'
import { EmptyContent } from '#renderer/design-system/lists'
import { MacroActionCard } from './macro-action-card.tsx'
import { AttachedMacroCard } from './macro-card.tsx'
import { MacroCards } from './macro-cards.tsx'

interface EntryProps {
  macro: EditedMacro
  startExpanded: boolean
}

const Entry = memo(({ macro, startExpanded }: EntryProps) => (
  <MacroActionCard id={macro.id} macro={macro} startExpanded={startExpanded}>
    <AttachedMacroCard macro={macro} showTitle={false} />
  </MacroActionCard>
))

interface MacroListProps {
  macros: readonly EditedMacro[]
  search?: string
  startExpanded?: boolean
}

/** Macros to read. */
export const MacroList = ({ macros, search, startExpanded = false }: MacroListProps) => {
  const { t } = useTranslation()
  if (macros.length === 0) return <EmptyContent>{t('common:macros.empty')}</EmptyContent>
  return (
    <MacroCards macros={macros} search={search}>
      {(macro) => <Entry key={macro.id} macro={macro} startExpanded={startExpanded} />}
    </MacroCards>
  )
}
