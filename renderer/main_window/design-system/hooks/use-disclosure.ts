import { useId, useState } from 'react'

/** For something that a button shows and hides again. Screen readers hear of it from the button. */
export const useDisclosure = (startsOpen = false) => {
  const id = useId()
  const [isOpen, setIsOpen] = useState(startsOpen)
  return {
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
  } as const
}
