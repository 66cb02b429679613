import { createContext } from 'react'

/** What people search the dialog for, for settings that show only a part of themselves then. */
export const SearchQueryContext = createContext('')
