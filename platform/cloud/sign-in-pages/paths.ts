/** Where people read what Norvanta writes to them, since no mail leaves this computer. */
export const MAILBOX_PATH = '/mailbox'
/** Where organizations are made, since Norvanta itself has no page for that. */
export const NEW_ORGANIZATION_PATH = '/organizations/new'
