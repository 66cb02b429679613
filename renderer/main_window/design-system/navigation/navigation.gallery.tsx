import { useState } from 'react'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import {
  Breadcrumbs,
  LanguageDialogContext,
  PageFooter,
  PageToolbarWithBack,
  PanelTabs,
} from '#renderer/design-system/navigation'
import { BodyMedium } from '#renderer/design-system/type'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

const onClick = () => {}

export const Toolbars = () => {
  const { title, action, name, sentence } = useSampleTexts()
  return (
    <>
      <SmallWindow $fitsContent>
        <PageToolbarWithBack
          title={title}
          withBackButton
          onBack={() => false}
          items={[{ title: action, icon: 'save', onClick }]}
        />
      </SmallWindow>
      <SmallWindow $fitsContent>
        <PageToolbarWithBack items={[{ title: name, href: '#' }]}>
          <BodyMedium>{sentence}</BodyMedium>
        </PageToolbarWithBack>
      </SmallWindow>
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
  const { topics, paragraph } = useSampleTexts()
  return topics.slice(0, 3).map(({ icon, title, text }) => ({
    id: icon,
    label: title,
    icon,
    content: (
      <BodyMedium>
        {text} {paragraph}
      </BodyMedium>
    ),
  }))
}

export const Tabs = () => {
  const tabs = useTabs()
  const [value, setValue] = useState<string | false>(tabs[1]?.id ?? false)
  return (
    <SmallWindow $fitsContent style={{ padding: '1rem' }}>
      <PanelTabs tabs={tabs} value={value} onTabChange={setValue} allowDeselect />
    </SmallWindow>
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
      <SmallWindow $fitsContent>
        <PageFooter items={items} />
      </SmallWindow>
      <PageFooter variant="transparent" />
    </LanguageDialogContext>
  )
}
