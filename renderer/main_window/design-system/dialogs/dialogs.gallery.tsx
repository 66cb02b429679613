import { type ReactNode, useState } from 'react'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog, DetailsSection, RichDialog } from '#renderer/design-system/dialogs'
import { Icon } from '#renderer/design-system/icons'
import { TinyIconButton, TinyLabel } from '#renderer/design-system/tiny'
import { BodyMedium } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

/** A button that shows what it's named after. */
const Opener = ({
  name,
  children,
}: {
  name: string
  children: (open: boolean, close: () => void) => ReactNode
}) => {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button $color="secondary" aria-haspopup="dialog" onClick={() => setIsOpen(true)}>
        {name}
      </Button>
      {children(isOpen, () => setIsOpen(false))}
    </>
  )
}

export const Confirmations = () => {
  const { title, sentence, paragraph, action, longAction, name } = useSampleTexts()
  return (
    <>
      <Opener name="Question">
        {(open, close) => (
          <ConfirmDialog
            open={open}
            title={title}
            description={sentence}
            confirmButtonText={action}
            onConfirm={close}
            onCancel={close}
            onClose={close}
          />
        )}
      </Opener>
      <Opener name="News">
        {(open, close) => (
          <ConfirmDialog open={open} title={title} onConfirm={close} confirmButtonText="OK" />
        )}
      </Opener>
      <Opener name="Long">
        {(open, close) => (
          <ConfirmDialog
            open={open}
            title={`${title}, ${longAction}`}
            dialogTag={name}
            description={paragraph}
            confirmButtonText={longAction}
            confirmIcon="save"
            cancelIcon="delete"
            cancelButtonText={longAction}
            onConfirm={close}
            onCancel={close}
            onClose={close}
            disabled
          >
            {Array.from({ length: 12 }, (_, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: always the same paragraphs
              <BodyMedium key={index}>{paragraph}</BodyMedium>
            ))}
          </ConfirmDialog>
        )}
      </Opener>
    </>
  )
}

export const Rich = () => {
  const { title, sentence, paragraph, name, action } = useSampleTexts()
  return (
    <>
      <Opener name="Full">
        {(open, close) => (
          <RichDialog
            open={open}
            fullWidth
            image={<Icon name="mail" size={2} />}
            title={name}
            titleAdornment={<TinyLabel title={action} variant="accent" />}
            subtitle={sentence}
            headerActions={<TinyIconButton icon="star" label={action} />}
            headerActionsLabel={name}
            description={paragraph}
            error={title}
            confirmButtonText={action}
            onConfirm={close}
            onCancel={close}
            onClose={close}
          />
        )}
      </Opener>
      <Opener name="Wide">
        {(open, close) => (
          <RichDialog open={open} fullWidth maxWidth="md" title={title} onClose={close}>
            <BodyMedium>{paragraph}</BodyMedium>
          </RichDialog>
        )}
      </Opener>
    </>
  )
}

export const Sections = () => {
  const { title, name, paragraph, sentence } = useSampleTexts()
  return (
    <>
      <DetailsSection icon="settings" title={name} subtitle={sentence}>
        <p>{paragraph}</p>
      </DetailsSection>
      <DetailsSection title={title}>
        <p>
          <Icon name="check" /> {sentence}
        </p>
      </DetailsSection>
    </>
  )
}
