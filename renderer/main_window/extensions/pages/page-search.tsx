import { styled } from 'styled-components'
import { SearchInput } from '#renderer/design-system/search'

const Place = styled.div`
  margin-bottom: 1rem;
`

interface PageSearchProps {
  label: string
  search: string
  onSearch(text: string): void
}

/** Finds some of what stands below it. */
export const PageSearch = ({ label, search, onSearch }: PageSearchProps) => (
  <Place>
    <SearchInput
      label={label}
      value={search}
      onChange={({ target }) => onSearch(target.value)}
      onClear={() => onSearch('')}
    />
  </Place>
)
