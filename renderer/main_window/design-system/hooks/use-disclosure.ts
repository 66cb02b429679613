import { type Dispatch, useId, useState } from 'react'
import { useVisitState } from '#renderer/navigation'

const disclosure = (id: string, [isOpen, setIsOpen]: readonly [boolean, Dispatch<boolean>]) =>
  ({
    isOpen,
    /** Belongs to what is shown. */
    id,
    /** Belongs to the button. */
    toggle: {
      'aria-expanded': isOpen,
      'aria-controls': isOpen ? id : undefined,
      onClick: () => setIsOpen(!isOpen),
    },
    caret: isOpen ? 'collapseArrow' : 'expandArrow',
  }) as const

/** For something that a button shows and hides again. Screen readers hear of it from the button. */
export const useDisclosure = (startsOpen = false) => disclosure(useId(), useState(startsOpen))

/** The same for a part of a page, which is still open when somebody comes back to the page. */
export const usePageDisclosure = (name: string) => disclosure(useId(), useVisitState(name, false))
