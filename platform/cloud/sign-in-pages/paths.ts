/** Where people read what Norvanta writes to them, since no mail leaves this computer. */
export const MAILBOX_PATH = '/mailbox'
/** Where organizations are made, since Norvanta itself has no page for that. */
export const NEW_ORGANIZATION_PATH = '/organizations/new'
/** Where Norvanta's own people decide what everybody finds in the marketplace. */
export const REVIEW_PATH = '/review'
/** Where somebody gets an invitation to the organization that is there from the start. */
export const JOIN_ORGANIZATION_PATH = '/organizations/join'
/** Where an admin sets what Norvanta itself has no page for: what members may use, and what the assistant may not touch. */
export const ORGANIZATION_RULES_PATH = '/organizations/rules'
