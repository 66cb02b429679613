import { useId } from 'react'

export const Field = ({
  label,
  hint,
  value,
  isLong = false,
  isNamedByTitle = false,
  onChange,
}: {
  readonly label: string
  readonly hint?: string
  readonly value: string
  readonly isLong?: boolean
  /** The title above says the same, so the label is for screen readers only. */
  readonly isNamedByTitle?: boolean
  readonly onChange: (value: string) => void
}) => {
  const id = useId()
  const common = {
    id,
    value,
    autoComplete: 'off',
    'aria-describedby': hint && `${id}-hint`,
    onChange: ({ target }: { readonly target: { readonly value: string } }) => onChange(target.value),
  }
  return (
    <div className="field">
      <label htmlFor={id} className={isNamedByTitle ? 'unseen' : undefined}>
        {label}
      </label>
      {isLong ? <textarea rows={3} {...common} /> : <input {...common} />}
      {hint && (
        <p className="hint" id={`${id}-hint`}>
          {hint}
        </p>
      )}
    </div>
  )
}
