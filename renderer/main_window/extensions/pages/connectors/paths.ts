export const CONNECTORS_PATH = '/extensions/connectors'
export const NEW_CONNECTOR_PATH = `${CONNECTORS_PATH}/new`

export const connectorPath = (id: string): string => `${CONNECTORS_PATH}/open/${encodeURIComponent(id)}`
export const connectorEditorPath = (id: string): string => `${CONNECTORS_PATH}/edit/${encodeURIComponent(id)}`
export const shareConnectorPath = (id: string): string => `${CONNECTORS_PATH}/share/${encodeURIComponent(id)}`
