/** Links in answers and articles that lead to something to do in Norvanta. */
export * from './help-links.ts'
