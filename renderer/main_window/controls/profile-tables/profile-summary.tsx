import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MacroList } from '#renderer/controls/macros'
import { useEditProfileStore, useProfileCommandFilter } from '#renderer/controls/profile-editor'
import { FieldName } from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { SearchInput } from '#renderer/design-system/search'
import { useVisitState } from '#renderer/navigation'
import type { CommandType } from '#shared/commands'
import { AssociatedProgramsTable, HotkeysTable, KeyBindingsTable, withMacroNames } from './tables.tsx'

const Column = styled.div`
  display: flex;
  flex-direction: column;
`

const kinds = ['all', 'voice', 'expression', 'tilt', 'hotkey'] as const satisfies (CommandType | 'all')[]

/** Everything that a profile does, on one page. */
export const ProfileSummary = () => {
  const { t } = useTranslation()
  const id = useId()
  const [kind, setKind] = useVisitState<(typeof kinds)[number]>('kind', 'all')
  const [text, setText] = useVisitState('search', '')
  const profile = useEditProfileStore()
  const { filteredMacros, filteredKeybinds, filteredHotkeys } = useProfileCommandFilter({
    profile,
    filter: text,
    selectedCommandType: kind === 'all' ? undefined : kind,
  })
  return (
    <Column>
      <FieldName as="span" id={id}>
        {t('common:profileTables.filter.kind')}
      </FieldName>
      <Select
        aria-labelledby={id}
        value={kind}
        onChange={setKind}
        options={kinds.map((value) => ({ value, label: t(`common:profileTables.filter.${value}`) }))}
      />
      <SearchInput
        name="filter"
        label={t('common:profileTables.filter.text')}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onClear={() => setText('')}
      />
      <MacroList macros={filteredMacros ?? []} search={`${kind} ${text}`} startExpanded />
      <KeyBindingsTable commandKeyMappings={filteredKeybinds} showDescription={false} />
      <HotkeysTable hotkeys={withMacroNames(filteredHotkeys, profile.macros, t)} showDescription={false} />
      <AssociatedProgramsTable
        programNames={profile.associatedPrograms}
        profileName={profile.name}
        showDescription={false}
      />
    </Column>
  )
}
