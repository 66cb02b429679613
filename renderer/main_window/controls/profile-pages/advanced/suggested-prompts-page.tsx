import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { SuggestedPromptField } from '#renderer/controls/inputs'
import { UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { SimpleTab, SimpleTabContainer } from '#renderer/design-system/actions'
import { Button } from '#renderer/design-system/buttons'
import { SaveFooter } from '../frame/save-footer.tsx'
import { SectionPage } from './section-page.tsx'
import { TextRow } from './text-row.tsx'

const Add = styled(Button).attrs({ $color: 'text', startIcon: 'plus' })`
  align-self: flex-start;
  min-height: 2.75rem;
`

/** What people can ask of the model without writing it, offered in the panel. */
const SuggestedPromptsEditor = () => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:profileEditor.prompts.${name}`)
  const editor = useEditProfileStore()
  const { isPreview } = editor
  const [tab, setTab] = useState<'generate' | 'rewrite'>('generate')
  /** Where a prompt was added, which gets the focus. */
  const [added, setAdded] = useState<number | null>(null)
  const add = useRef<HTMLButtonElement>(null)
  const prompts = tab === 'generate' ? editor.suggestedGeneratePrompts : editor.suggestedRewritePrompts

  const change = (next: readonly string[]) => {
    if (tab === 'generate') editor.updateSuggestedGeneratePrompts(next)
    else editor.updateSuggestedRewritePrompts(next)
    editor.setHasChanges(true)
  }
  return (
    <>
      <SimpleTabContainer role="group" aria-label={text('tabs')}>
        {(['generate', 'rewrite'] as const).map((name) => (
          <SimpleTab
            key={name}
            isActive={name === tab}
            onClick={() => {
              setAdded(null)
              setTab(name)
            }}
          >
            {text(`${name}.title`)}
          </SimpleTab>
        ))}
      </SimpleTabContainer>
      {prompts.map((prompt, position) => (
        <TextRow
          // biome-ignore lint/suspicious/noArrayIndexKey: two prompts may be the same
          key={`${tab} ${position}`}
          removeLabel={text('remove')}
          disabled={isPreview}
          onRemove={() => {
            add.current?.focus()
            setAdded(null)
            change(prompts.toSpliced(position, 1))
          }}
        >
          <SuggestedPromptField
            autoFocus={position === added}
            placeholder={text(`${tab}.placeholder`)}
            value={prompt}
            disabled={isPreview}
            onChange={(prompt) => change(prompts.with(position, prompt))}
          />
        </TextRow>
      ))}
      <Add
        ref={add}
        disabled={isPreview}
        onClick={() => {
          setAdded(prompts.length)
          change([...prompts, ''])
        }}
      >
        {text(`${tab}.add`)}
      </Add>
      <UnsavedProfileDialog />
      <SaveFooter />
    </>
  )
}

export const SuggestedPromptsPage = () => {
  const { t } = useTranslation()
  return (
    <SectionPage
      title={t('common:profileEditor.prompts.edit')}
      description={t('common:profileEditor.prompts.description')}
    >
      <SuggestedPromptsEditor />
    </SectionPage>
  )
}
