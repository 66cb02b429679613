/** Elements that other screens, links and tours lead to. */

/** The element that scrolls, that the skip link leads to, and that begins at its top on every route. */
export const MAIN_CONTENT_ID = 'main-content'
export const PROFILE_SWAP_ID = 'swap-profile'
export const PROFILE_NAME_INPUT_ID = 'profile-name-input'
export const PANEL_COMPOSER_INPUT_ID = 'panel-composer-input'
export const PANEL_SUBMIT_ID = 'panel-submit'
export const PANEL_PROFILE_SELECTOR_ID = 'panel-profile-selector'
export const PANEL_SETTINGS_SECTION_ID = 'panel-quick-settings'
/** Around the card of what the assistant needs from the person. */
export const WORKFLOW_ATTENTION_ID = 'workflow-attention'
export const WORKFLOW_CONTINUATION_INPUT_ID = 'workflow-continuation-textarea'
