import { styled } from 'styled-components'
import { displayNameOf } from '#renderer/controls'
import { SplitButton } from '#renderer/design-system/actions'
import { MixinTypographyBodyXSmall } from '#renderer/design-system/type'
import type { UserDevice } from '#shared/devices'

/** A button without a frame: people mostly read here which device the panel controls, and rarely change it. */
const Flat = styled(SplitButton<UserDevice>)`
  width: fit-content;
  max-width: 100%;
  margin: 0;

  .split-button-primary,
  .split-button-secondary {
    ${MixinTypographyBodyXSmall}
    min-height: 1.75rem;
    padding: 0 0.375rem;
    border: 0;
    background: transparent;
    box-shadow: none;
    color: ${({ theme }) => theme.color.textBody};
  }
`

interface DeviceSwapSelectProps {
  options: readonly UserDevice[]
  selectedIndex: number
  groupLabel: string
  onSelect(index: number): void
}

/** Chooses the device that commands go to. */
export const DeviceSwapSelect = ({ options, onSelect, ...rest }: DeviceSwapSelectProps) => (
  <Flat
    {...rest}
    menuContainer={document.body}
    options={options}
    initialSelectedIndex={rest.selectedIndex}
    renderOptionLabel={displayNameOf}
    onSelect={(_device, index) => onSelect(index)}
  />
)
