import { type ReactNode, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { StyledTextField } from '../fields/index.ts'
import { ToolButton } from '../tiny/index.ts'
import { type Format, formats, formatText } from './format-text.ts'

const Tools = styled.div`
  display: flex;
  margin-bottom: 0.25rem;
`

const Source = styled(StyledTextField)`
  textarea {
    font-size: 0.875rem;
  }
`

interface MarkdownBodyEditorProps {
  label: string
  value: string
  placeholder?: string
  error?: boolean
  helperText?: ReactNode
  onChange(text: string): void
}

/** A text in Markdown, as they are written, with buttons for those who don't know its signs. */
export const MarkdownBodyEditor = ({ label, value, onChange, ...rest }: MarkdownBodyEditorProps) => {
  const { t } = useTranslation()
  const field = useRef<HTMLInputElement>(null)
  const apply = (format: Format) => {
    const element = field.current
    if (!element) return
    const next = formatText(
      format,
      value,
      element.selectionStart ?? value.length,
      element.selectionEnd ?? value.length,
    )
    onChange(next.text)
    element.focus()
    requestAnimationFrame(() => element.setSelectionRange(next.start, next.end))
  }
  return (
    <div>
      <Source
        {...rest}
        ref={field}
        fullWidth
        multiline
        minRows={8}
        maxRows={16}
        label={label}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      <Tools role="group" aria-label={label}>
        {formats.map(({ id, icon }) => (
          <ToolButton
            key={id}
            icon={icon}
            label={t(`common:skills.editor.format.${id}`)}
            tooltip={t(`common:skills.editor.format.${id}`)}
            variant="diminished"
            onClick={() => apply(id)}
          />
        ))}
      </Tools>
    </div>
  )
}
