import { useState } from 'react'
import type { TinyVariant } from '../theme/tiny-variants.ts'
import { TinyIconButton } from '../tiny/index.ts'

interface StarToggleButtonProps {
  isFavorite: boolean
  onToggle(): void
  addLabel: string
  removeLabel: string
  variant?: TinyVariant
  className?: string
}

/** A favourite's star. Pointed at or focused, it shows what a press would make of it. */
const StarToggleButton = ({
  isFavorite,
  onToggle,
  addLabel,
  removeLabel,
  variant = 'diminished',
  className,
}: StarToggleButtonProps) => {
  const [isTouched, setIsTouched] = useState(false)
  const label = isFavorite ? removeLabel : addLabel
  return (
    <TinyIconButton
      variant={variant}
      className={className}
      icon="star"
      iconWeight={isFavorite === isTouched ? 'bold' : 'fill'}
      label={label}
      tooltip={label}
      aria-pressed={isFavorite}
      onPointerEnter={() => setIsTouched(true)}
      onPointerLeave={() => setIsTouched(false)}
      onFocus={({ target }) => setIsTouched(target.matches(':focus-visible'))}
      onBlur={() => setIsTouched(false)}
      onClick={(event) => {
        // The row around it may be pressed too.
        event.stopPropagation()
        onToggle()
      }}
    />
  )
}
export default StarToggleButton
