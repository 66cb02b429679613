import { styled } from 'styled-components'

/** Makes the buttons at the end of settings equally wide. */
export const SettingsButtonContainer = styled.div`
  display: flex;
  min-width: 150px;

  & > .core-button {
    flex: 1;
  }
`
