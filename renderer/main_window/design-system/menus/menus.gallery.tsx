import { useState } from 'react'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import {
  MENU_ICON_SIZE,
  MenuActiveBar,
  MenuLabelText,
  MixinMenuItemLabel,
  MixinMenuItemRow,
  MixinMenuSubItemLabel,
  MixinMenuSubItemRow,
  MixinPopoverSurface,
} from '#renderer/design-system/menus'
import { useSampleTexts } from '#renderer/testing'

const Surface = styled.div`
  ${MixinPopoverSurface}
  width: 16rem;
`

const Row = styled.button`
  ${MixinMenuItemRow}
  gap: 0.5rem;
`
const Label = styled(MenuLabelText)`
  ${MixinMenuItemLabel}
`

const SubRow = styled.button`
  ${MixinMenuSubItemRow}
  gap: 2rem;
`
const SubLabel = styled(MenuLabelText)`
  ${MixinMenuSubItemLabel}
`

export const InAPopover = () => {
  const { name, action, title, longAction } = useSampleTexts()
  const [current, setCurrent] = useState(name)
  return (
    <Surface>
      {[name, longAction].map((text) => (
        <Row key={text} type="button" onClick={() => setCurrent(text)}>
          <MenuActiveBar $active={text === current} />
          <Icon name="settings" size={MENU_ICON_SIZE} />
          <Label className={text === current ? 'active' : ''}>{text}</Label>
        </Row>
      ))}
      {[action, title].map((text) => (
        <SubRow key={text} type="button" onClick={() => setCurrent(text)}>
          <MenuActiveBar $active={text === current} />
          <SubLabel className={text === current ? 'active' : ''}>{text}</SubLabel>
        </SubRow>
      ))}
    </Surface>
  )
}
