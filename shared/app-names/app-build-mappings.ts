/** Programs whose process is called otherwise than they are, by the name of the process. */
export const APP_BUILD_MAPPINGS: Readonly<Record<string, string>> = {
  winword: 'Word',
  'ms-teams': 'Teams',
  olk: 'Microsoft Outlook',
  devenv: 'Visual Studio',
  code: 'Visual Studio Code',
  ciscocollabhost: 'Webex',
}
