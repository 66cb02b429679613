import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { type EditedMacro, macroNameOf } from '#renderer/controls/profile-editor'
import { PagedList, RowGroups } from '#renderer/design-system/lists'

/** Cards fold their columns by the room that they have, so large letters count as a narrow window does. */
const Room = styled.div`
  display: flex;
  flex-direction: column;
  container-type: inline-size;
  width: 100%;
`

/** Drawn only near the visible area. */
const Group = styled.div`
  content-visibility: auto;
  /* Rings of the focus and shadows stand around the cards, where the group would cut them off. */
  margin: -0.25rem;
  padding: 0.25rem;

  & > * + *,
  & + & > * {
    margin-top: 0.5rem;
  }
`

interface MacroCardsProps {
  macros: readonly EditedMacro[]
  /** By which they were found. */
  search?: string
  /** Gives the `MacroActionCard` of a macro. */
  children(macro: EditedMacro): ReactNode
}

/** The cards of many macros, one below the other. */
export const MacroCards = ({ macros, search, children }: MacroCardsProps) => {
  const { t } = useTranslation()
  const [groups] = useState(() => new RowGroups())
  return (
    <Room>
      <PagedList
        entries={macros}
        search={search}
        nameOf={(macro) => macroNameOf(macro, t)}
        idOf={({ id }) => id}
      >
        {(shown) =>
          groups.arrange(shown).map(({ key, rows }) => (
            <Group key={key} style={{ containIntrinsicHeight: `auto ${rows.length * 4.5}rem` }}>
              {rows.map(children)}
            </Group>
          ))
        }
      </PagedList>
    </Room>
  )
}
