/** Fields for finding things: in a list on the screen, or among suggestions. */
export { SearchAutocomplete } from './search-autocomplete.tsx'
export { SearchInput } from './search-input.tsx'
