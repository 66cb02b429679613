import { useState } from 'react'
import { styled } from 'styled-components'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import {
  Breadcrumbs,
  LanguageDialogContext,
  PageFooter,
  PageToolbarWithBack,
  PanelTabs,
} from '#renderer/design-system/navigation'
import { BodyMedium } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Page = styled.div`
  position: relative;
  width: 100%;
  border: 1px solid ${({ theme }) => theme.color.border};
`

const onClick = () => {}

export const Toolbars = () => {
  const { title, action, name, sentence } = useSampleTexts()
  return (
    <>
      <Page>
        <PageToolbarWithBack
          title={title}
          withBackButton
          onBack={() => false}
          items={[{ title: action, icon: 'save', onClick }]}
        />
      </Page>
      <Page>
        <PageToolbarWithBack items={[{ title: name, href: '#' }]}>
          <BodyMedium>{sentence}</BodyMedium>
        </PageToolbarWithBack>
      </Page>
    </>
  )
}

export const Trails = () => {
  const { name, title } = useSampleTexts()
  return (
    <>
      <Breadcrumbs
        items={[
          { href: '/', label: name },
          { href: '/', label: title },
          { href: '/', label: name },
        ]}
      />
      <Breadcrumbs items={[{ href: '/', label: name }]} />
    </>
  )
}

const useTabs = () => {
  const { name, action, title, sentence, paragraph } = useSampleTexts()
  return [
    { label: name, icon: 'voiceControl', content: <BodyMedium>{sentence}</BodyMedium> },
    { label: action, icon: 'edit', content: <BodyMedium>{paragraph}</BodyMedium> },
    { label: title, icon: 'automation', content: <BodyMedium>{title}</BodyMedium> },
  ] as const
}

export const Tabs = () => {
  const [value, setValue] = useState<number | false>(1)
  return (
    <Page>
      <PanelTabs tabs={useTabs()} value={value} onTabChange={setValue} allowDeselect />
    </Page>
  )
}

const LanguageDialog = ({ open, onClose }: { open: boolean; onClose(): void }) => (
  <ConfirmDialog open={open} onClose={onClose} onConfirm={onClose} title="English, Deutsch, 日本語" />
)

export const Footers = () => {
  const { name } = useSampleTexts()
  const items = [{ title: name, href: '#' }]
  return (
    <LanguageDialogContext value={LanguageDialog}>
      <Page>
        <PageFooter items={items} />
      </Page>
      <PageFooter variant="transparent" />
    </LanguageDialogContext>
  )
}
